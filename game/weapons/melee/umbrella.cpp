#include "game/weapons/melee/umbrella.h"

#include "engine/animation/animator.h"

COMPONENT(Weapon_Umbrella, _Weapon)

void Weapon_Umbrella::SetOpen(Animator* umbrella, bool op) {
    if (umbrella && open != op) umbrella->setTrigger(op ? "open" : "close");
    open = op;
}

void Weapon_Umbrella::Initialise(WeaponControl& wc) {
    _Weapon::Initialise(wc);
    open = true;
    anim = object().getInChildren<Animator>();
}

bool Weapon_Umbrella::Attack(bool bypassInputLock, bool) {
    const bool hasBegun = _Weapon::Attack(bypassInputLock, false);
    if (hasBegun) SetUmbrellaOpen(false);
    return hasBegun;
}

void Weapon_Umbrella::finishSlash(bool forceFinish) {
    _Weapon::finishSlash(forceFinish);
    SetUmbrellaOpen(true);
}

void Weapon_Umbrella::SetHolstered(bool on) {
    _Weapon::SetHolstered(on);
    SetUmbrellaOpen(!on);
}
