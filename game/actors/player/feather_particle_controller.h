#pragma once
#include "engine/engine.h"

class ParticleSystem;

/// The feathers that the player loses while rolling, diving and flying.
class FeatherParticleController : public Component {
public:
    /// For `seconds`, between `lowVal` and `highVal` of them on each unit of the way.
    void Emit(float lowVal, float highVal, float seconds);
    void Stop();

    void onStart() override;
    void onFrame() override;

private:
    Ref<ParticleSystem> feathers;
    float maxTime = 0;
};
