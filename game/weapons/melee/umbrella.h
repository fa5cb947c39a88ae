#pragma once
#include "game/weapons/melee/charge_weapon.h"

/// The umbrella: open in the hand, shut on the back and while the player strikes or charges.
class Weapon_Umbrella : public _Weapon {
public:
    static inline bool open = true;  // outlives the weapon

    void Initialise(WeaponControl& wc) override;
    void SetHolstered(bool on) override;
    void SetUmbrellaOpen(bool op);

private:
    Ref<Animator> anim;  // of its model
};

/// Its charged blow.
class ChargeWeapon_Umbrella : public _ChargeWeapon {};
