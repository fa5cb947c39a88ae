#pragma once
#include "game/actors/damageable_character.h"

class Animator;

/// What breaks; blades count hits on it apart.
class DamageSingle : public DamageableCharacter {};

class DamageableStiltman : public DamageableCharacter {};

/// Falls to dust.
class DamageableDust : public DamageableCharacter {
public:
    Ref<ParticleSystem> dustGenerator;

    bool FeelsElements() const override { return false; }
    void Die() override;
    void onStart() override;
    void onFrame() override;

private:
    Ref<Animator> anim;
    float deadTimer = 0, deadTimerFinal = 0;  // until nobody sees him, until he is gone
};

/// A part of somebody: hits on it are his.
class DamageDiversion : public Damageable {
public:
    Ref<Damageable> target;

    bool ReceiveDamage(const Hit& hit) override;
    bool IsInvul() const override { return !target || target->IsInvul(); }
    bool FeelsElements() const override { return target && target->FeelsElements(); }

    void onStart() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;
    void onCollisionEnter(const Collision& collision) override;
};

/// The same with an effect of its own instead of sparks.
class DamageableLimb : public DamageDiversion {
public:
    Ref<SceneObject> impactEffectPrefab;

    bool ReceiveDamage(const Hit& hit) override;
    void onStart() override;
};

/// Is only pushed.
class DamageableBump : public Damageable {
public:
    float bumpPower = 0;
    float bumpTime = 0;  // seconds

    bool ReceiveDamage(const Hit& hit) override;
    void onStart() override;

private:
    Ref<CharacterKnockBack> knockBack;
};
