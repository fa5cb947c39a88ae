#pragma once
#include "game/world/signals/base_lock.h"

class Light;
class ParticleSystem;

/// Weather that draws up while its keys are unlocked, and away again: what falls grows thicker, and
/// the lights above its clouds fade.
class PassingWeather : public BaseLock {
public:
    Ref<SceneObject> weather;         // is on as long as any of it is left
    std::vector<Ref<Light>> darkens;  // what shines from above the clouds
    float changeTime = 2;             // seconds until it is there, or gone

    float strength = 0;  // 0 to 1

    void onStart() override;
    void onFrame() override;

private:
    void show();

    struct Rain {
        Ref<ParticleSystem> drops;
        float rate = 0;
    };
    std::vector<Rain> rains;
    std::vector<float> brightness;  // of each light without it
};
