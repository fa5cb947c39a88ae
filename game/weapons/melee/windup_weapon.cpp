/*
 * Puts a windup before the base class's swing. Attack only arms it; in each step Charge then
 * begins the windup once input is free, fills a timer from 0 to 1 and strikes when it is full.
 * Release strikes at once, and the base's own step rests while the windup is armed.
 */
#include "game/weapons/melee/windup_weapon.h"

#include "engine/animation/animator.h"
#include "game/actors/player/input_lock.h"
#include "game/core/sound_engine.h"
#include "game/weapons/melee/slash_ring.h"
#include "game/weapons/melee/weapon_control.h"

COMPONENT(_Weapon_Windup, _Weapon, FIELDS(weaponModel, windupTime))
COMPONENT(Weapon_Spear, _Weapon_Windup, FIELDS(spearTip))

bool _Weapon_Windup::Attack(bool bypassInputLock, bool) {  // instead of _Weapon's: that comes later
    if (control->stamina <= 0 || doWindup) return false;
    if (!bypassInputLock && inputLock->Locked(this)) return false;
    doWindup = true;
    windupTimer = 0;
    clearBuffer();
    return true;
}

void _Weapon_Windup::onStep() {
    if (!doWindup)
        _Weapon::onStep();
    else if (windupTimer < 1)
        Charge();
    // A strike out of Charge sets the timer to 2 and this line makes it 1 in the same step, so the
    // impact follows one step later.
    if (impactTimer > 0 && --impactTimer == 0) swingImpact();
}

void _Weapon_Windup::Charge() {
    // The lock is asked about only at the beginning; later the windup's own lock, renewed below,
    // would stop it.
    if (!chargeHeld && !beginWindup()) return;
    windupTimer = std::min(1.0f, windupTimer + Clock::stepTime / windupTime);
    if (countDown(activeWeaponTimer, Clock::stepTime) && swordSlash) swordSlash->Hide();
    inputLock->Lock(slashTime);
    if (windupTimer >= 1) strike();
}

bool _Weapon_Windup::beginWindup() {
    constexpr float ringHidesAfter = 0.05f;
    if (inputLock->IsLocked()) return false;
    chargeHeld = true;
    activeWeaponTimer = ringHidesAfter;
    setBool("right", swordSlash && swordSlash->GetDirection() && switchDirectionsOnSwing);
    animRoot->setTrigger("charge_attack");
    setBool("slash", false);
    SoundEngine::Event("HeavyAttackCharge", &object());
    return true;
}

void _Weapon_Windup::Release() {
    windupTimer = 1;
    strike();
}

void _Weapon_Windup::strike() {
    constexpr int stepsToImpact = 2;
    doWindup = chargeHeld = false;
    // Bypasses the input lock, because the windup itself still holds it.
    _Weapon::Attack(true, false);
    impactTimer = stepsToImpact;
}

void _Weapon_Windup::Cancel(bool forceCancel) {
    _Weapon::Cancel(forceCancel);
    chargeHeld = doWindup = false;
    windupTimer = 0;
    clearBuffer();
}
