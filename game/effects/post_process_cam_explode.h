#pragma once
#include "engine/engine.h"

/// The flash over the whole picture when something big explodes. It runs in real time.
class PostProcessCam_Explode : public Component {
public:
    static inline Ref<PostProcessCam_Explode> instance;

    float timer = 0, maxTime = 0;  // seconds

    /// Nothing when the player's settings forbid it.
    static void Explode(float t);
    static bool IsActive() { return instance && instance->timer > 0; }

    void onCreate() override { instance = this; }
    void onFrame() override { countDown(timer, Clock::unscaledFrameTime()); }
};
