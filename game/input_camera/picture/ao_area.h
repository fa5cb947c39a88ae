#pragma once
#include "engine/render/screen_effects.h"

/// Inside its trigger the dark corners of the picture take on another colour: damp green in a swamp,
/// brown in a cellar.
class AOArea : public Component {
public:
    Colour color;
    float fadeTime = 1;  // seconds

    void onFrame() override;
    void onTriggerEnter(Collider& other) override;
    void onDestroy() override;

private:
    static inline Ref<AOArea> currentArea;
    static inline Colour ownColor;  // of the camera, which outlives the level

    void findCamera();

    Ref<AmbientOcclusion> aoControl;
    Colour startColor;
    float timer = 0;  // 1: the change begins
};
