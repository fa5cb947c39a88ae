#pragma once
#include "game/actors/damageable.h"

/// Lets an enemy's shot be struck back, once: from then on it is the player's and does twice the
/// damage of the blow.
class HitBackProjectile : public Damageable {
public:
    // Set by the scene.
    Ref<Bullet> bullet;  // none: the one on the own object
    float speedMultiplier = 2;
    SoundName hitSound{"ProjectileReturn"};

    float invulTime = 0;  // seconds

    bool ReceiveDamage(const Hit& hit) override;
    virtual void setHomingTarget(Damageable* /*target*/) {}

    void onStart() override;
    void onStep() override;
};

/// Flies after somebody.
class HitBackProjectileHoming : public HitBackProjectile {
public:
    Ref<Damageable> damageTarget;

    void setHomingTarget(Damageable* target) override { damageTarget = target; }
    void onStep() override;
};
