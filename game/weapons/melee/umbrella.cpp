/*
 * Opens and shuts the umbrella's model to suit what the player does. The wanted state arrives in
 * every frame, and the animator gets a trigger only when it differs from the last.
 */
#include "game/weapons/melee/umbrella.h"

#include "engine/animation/animator.h"
#include "game/weapons/melee/weapon_attack_references.h"
#include "game/weapons/melee/weapon_control.h"

COMPONENT(Weapon_Umbrella, _Weapon)
COMPONENT(ChargeWeapon_Umbrella, _ChargeWeapon)

void Weapon_Umbrella::Initialise(WeaponControl& wc) {
    _Weapon::Initialise(wc);
    // Static, so it may still say shut from the umbrella before.
    open = true;
    anim = attackReference->object().getInChildren<Animator>();
}

void Weapon_Umbrella::SetHolstered(bool on) {  // told in every frame
    _Weapon::SetHolstered(on);
    SetUmbrellaOpen(!on && !control->IsStriking());
}

void Weapon_Umbrella::SetUmbrellaOpen(bool op) {
    if (open != op) anim->setTrigger(op ? "open" : "close");
    open = op;
}
