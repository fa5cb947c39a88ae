#pragma once
#include "engine/render/screen_effects.h"

/// Inside its trigger the dark corners of the picture take on another colour: damp green in a swamp,
/// brown in a cellar.
class AOArea : public Component {
public:
    Colour color;
    float fadeTime = 1;  // seconds

    void onStart() override;
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;

private:
    static inline Ref<AOArea> currentArea;

    Ref<AmbientOcclusion> aoControl;
    Colour startColor;
    float timer = 0;  // 1: the change begins
};
