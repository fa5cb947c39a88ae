#pragma once
#include "game/actors/damageable.h"

class GrandmaBoss;
class ParticleSystem;

/// The opening of the grandmother's pot. A fireball that flies into it sets her on fire; nothing
/// else harms her there.
class GrandmaFireDetector : public Damageable {
public:
    Vec3 normal = axis::up;  // out of the opening, seen from this object
    Ref<GrandmaBoss> grandmaReference;

    /// In the world.
    Vec3 GetNormal() const { return object().rotation() * normal; }
    void FireInTheHole();
    void FireOff();
    /// Only fire is accepted. It costs no health.
    bool ReceiveDamage(const Hit& hit) override;

    /// Only what flies into it, not past it.
    bool Swallow(DamageType type, Vec3 way) override;

    void onStart() override;

private:
    Ref<ParticleSystem> pSys;
};
