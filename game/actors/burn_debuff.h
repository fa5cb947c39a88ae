#pragma once
#include "engine/engine.h"

class Damageable;
class ParticleSystem;

/// Fire on somebody: hurts him again and again, then smokes. Stands on an effect that hangs on him.
class BurnDebuff : public Component {
public:
    // Set by the template.
    float damage = 0;     // each time
    float tickTime = 0;   // seconds between them
    float totalTime = 5;  // the last one of it only smokes
    Ref<ParticleSystem> particles, smokeParticles;
    bool ignoreRotation = false;  // else the flames stay upright on whoever turns

    float timer = 0;
    float lifeTimer = 0;  // since it was lit
    float failSafe = 1;   // seconds without a target after which it burns down by itself
    bool doOverride = false;
    bool stopped = true;
    Ref<Damageable> dmg;

    /// Lights the fire that hangs on somebody already, or else a copy of this one.
    static void SetOnFire(Damageable& victim, SceneObject* flames);
    /// Lights it, again, too.
    void Init(Damageable& damageable);
    /// Burns out soon.
    void EndBurn();

    void onStep() override;
    void onLateFrame() override;
    void onDestroy() override { stop(); }

private:
    void tick();
    void stop();
};
