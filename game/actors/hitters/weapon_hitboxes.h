#pragma once
#include "game/actors/damageable.h"

// What an enemy's attack hurts with. The attack's clip says when.

/// A sphere that hurts everybody in front of it while it is armed.
class SphereHitbox : public Component {
public:
    Ref<SceneObject> offset;  // its centre; none: the own object
    float radius = 0;
    float arc = 360;  // degrees
    Damageable::DamageType damageType = Damageable::DamageType::Standard;

    float hitCheckTimer = 0;  // seconds

    /// Arms it for `t` seconds.
    void Check(float t) { hitCheckTimer = t; }

    void onStep() override;
};

/// A box that hurts the player when it is asked to.
class WeaponBox : public Component {
public:
    Vec3 size{0};
    LayerMask layers;

    /// Whether anything is in it.
    bool CheckHit() const;
    /// `origin` is where the blow comes from.
    void TryDamagePlayer(Vec3 origin);
};

/// A small sphere that hurts the player when it is asked to. Answers how many hits it dealt.
class WeaponHitbox : public Component {
public:
    float radius = 0.5f;

    int CheckHitPlayer();
    int CheckHitPlayer(Vec3 origin);

private:
    int strike(Vec3 origin, bool hitsOwnPlace);
};

/// Hurts the player who touches a moving limb while its owner attacks.
class MovingHitbox : public Component {
public:
    bool fixedCheck = false;  // also who stands in it, once in `maxCooldown` seconds
    float maxCooldown = 2;
    float radius = 1;  // that of its sphere collider when it has one

    bool canDamage = false;
    float cooldown = 0;

    void onStart() override;
    void onStep() override;
    void onDisable() override { cooldown = 0; }
    void onTriggerEnter(Collider& other) override { touch(other); }
    void onCollisionEnter(const Collision& collision) override;

private:
    void touch(const Collider& other);
    void hurt(Damageable& player);
};
