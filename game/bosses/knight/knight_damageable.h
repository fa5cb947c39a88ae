#pragma once
#include "game/actors/damageable_character.h"

class Animator;
class ParticleSystem;

/// The giant knight's health: the less is left, the more his armour glows and drips.
class KnightDamageable : public DamageableCharacter {
public:
    std::vector<Ref<Drawable>> flashMaterial;  // a skin of light over his armour
    Curve curve;                               // of the light after a hit
    Curve pulseCurve;
    Ref<ParticleSystem> particleDripper;

    float overrideGlow = 0;  // set by his brain

    bool ReceiveDamage(const Hit& hit) override;
    void Die() override;
    void updateDead() override { object().setPosition(position); }

    void onStart() override;
    void onFrame() override;

private:
    Ref<Animator> anim;
    Vec3 position{0};      // where he died
    float flashTween = 0;  // left of the light after hits
    float pulseTime = 0;
};
