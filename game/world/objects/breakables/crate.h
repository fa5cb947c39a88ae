#pragma once
#include "game/actors/damageable_character.h"

class Body;

/// A crate that loses planks with each blow, whoever strikes it and however hard.
class Crate : public DamageableCharacter {
public:
    int removePlanksPerHit = 3;  // set by the scene

    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;
    void onCollisionEnter(const Collision& collision) override;

private:
    std::vector<Ref<Drawable>> planks;
    Ref<ParticleSystem> shrapnel;
};

/// A crate that shows one of its renderers after the other, one blow each, and at last none.
class DamageableCrate : public DamageableCharacter {
public:
    int meshIndex = 0;  // the one that is shown

    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;

private:
    void show(bool on);
    std::vector<Ref<Drawable>> stages;
};
