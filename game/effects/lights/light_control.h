#pragma once
#include "engine/engine.h"

/// Darkens or tints the ambient light of a scene for a while.
class LightControl : public Component {
public:
    static inline Ref<LightControl> instance;

    /// The ambient light without a flash that passes: for whoever brings it back later.
    static Colour steadyAmbient();

    /// There within t1 seconds, and back within t2, to the light that the place has by then.
    void DipAmbience(Colour newColor, float t1, float t2);
    /// To this share of that light.
    void DipAmbience(float percent, float t1, float t2);
    /// The same for clips and timelines: [percent, t1, t2].
    void Dip(Vec3 values) { DipAmbience(values.x, values.y, values.z); }

    void onCreate() override { instance = this; }
    void onFrame() override;

private:
    bool isDipping() const { return timer1 > 0 || timer2 > 0; }

    Colour mainAmbient, targetColor;
    Colour shown;  // what it has made of them
    float timer1 = 0, timer2 = 0, totalTime1 = 0, totalTime2 = 0;
};
