#pragma once
#include "engine/engine.h"

class ParticleSystem;

/// Lets the particle system on its object emit for a while: dust that falls, a scream, a leap.
class TemporaryParticles : public Component {
public:
    float rate = 0;                               // a second, where the curve is 1
    Curve rateOverTime;                           // from the start to the end, whose rate stays
    std::vector<Ref<TemporaryParticles>> linked;  // emit together with it

    void Emit(float t);  // seconds
    void Stop();
    /// The picture shakes with it.
    void Shake(float p);

    void onStart() override;
    void onFrame() override;

private:
    void attract(bool on);

    Ref<ParticleSystem> pSys;
    float attraction = 0;  // of its particles, only while it emits
    float timer = 0, maxTime = 0;
    bool isTelling = false;  // the linked ones
};
