/*
 * Melee attacks that differ from the base weapon in how a blow starts, ends or what goes with it,
 * while the swing itself stays with the base class. The two blows out of a roll replace the slash
 * animation with the animator value "roll_slash", raised when the animation starts and lowered
 * when the slash finishes or the buffer is cleared. Their hit check runs the base's first and then
 * spawns particles at the weapon. The reloader turns a swing into arrow charge.
 */
#include "game/weapons/melee/weapon_variants.h"

#include "engine/animation/animator.h"
#include "engine/render/particle_system.h"
#include "game/actors/player/input_lock.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/ui/hud/ui_energy_bar.h"
#include "game/weapons/enchants/enchant.h"

COMPONENT(Weapon_Sword, _Weapon)
COMPONENT(Weapon_Daggers, _Weapon)
COMPONENT(Weapon_SwordOverhead, Weapon_Sword, FIELDS(particles))
COMPONENT(Weapon_HammerOverhead, Weapon_Sword, FIELDS(particles))
COMPONENT(Weapon_HammerSwing, _Weapon)
COMPONENT(Weapon_Reloader, _Weapon)

// --- The blow out of a roll, with a blade

void Weapon_SwordOverhead::onStart() { attackName = SoundName("RollAttack"); }

bool Weapon_SwordOverhead::Attack(bool bypassInputLock, bool) {
    // A refused attack leaves here, so neither the sound nor the lock comes without a swing. The
    // base gets false for its own sound, whatever the caller passed.
    if (!Weapon_Sword::Attack(bypassInputLock, false)) return false;
    SoundEngine::Event("RollAttackCharge", &object());
    inputLock->Lock(slashTime);
    return true;
}

void Weapon_SwordOverhead::startPlayerAnimation() {  // instead of _Weapon's: it is no slash
    setFloat("roll_slash", 1);
    setBool("full_charge", false);
    ScreenShake::ShakeXY(2, 4, 6, 0);
    rumble(0.5f, 0.1f);
    rollingActive = true;
}

void Weapon_SwordOverhead::finishSlash(bool forceFinish) {
    Weapon_Sword::finishSlash(forceFinish);
    setFloat("roll_slash", 0);
    rollingActive = false;
}

// Lowers the value and the flag as finishSlash does; otherwise a blow that is cleared before it
// finishes would leave IsActive true.
void Weapon_SwordOverhead::ClearBuffer() {
    Weapon_Sword::ClearBuffer();
    setFloat("roll_slash", 0);
    rollingActive = false;
}

void Weapon_SwordOverhead::checkCollisions() {
    constexpr float glow = 2;
    Weapon_Sword::checkCollisions();
    if (!particles) return;
    const Ref<SceneObject> made = spawn(particles, object().position(), object().rotation());
    // Only the systems named "GlowBits" take on the weapon's colour, at double strength.
    for (ParticleSystem* system : made->getAllInChildren<ParticleSystem>())
        if (system->object().name == "GlowBits")
            system->ownMaterial().set("_EmissionColor", color * glow);
}

// --- The blow out of a roll, with something heavy

void Weapon_HammerOverhead::onStart() { attackName = SoundName("RollAttack"); }

bool Weapon_HammerOverhead::Attack(bool bypassInputLock, bool) {
    if (!Weapon_Sword::Attack(bypassInputLock, false)) return false;
    SoundEngine::Event("RollAttackCharge", &object());
    return true;
}

void Weapon_HammerOverhead::startPlayerAnimation() {  // instead of _Weapon's: it is no slash
    setFloat("roll_slash", 1);
    setBool("full_charge", false);
    ScreenShake::ShakeXY(4, 12, 8, 0);
    rumble(0.5f, 0.1f);
}

void Weapon_HammerOverhead::finishSlash(bool forceFinish) {
    Weapon_Sword::finishSlash(forceFinish);
    setFloat("roll_slash", 0);
}

void Weapon_HammerOverhead::ClearBuffer() {
    Weapon_Sword::ClearBuffer();
    setFloat("roll_slash", 0);
}

void Weapon_HammerOverhead::checkCollisions() {
    Weapon_Sword::checkCollisions();
    spawn(particles, object().position(), object().rotation());
}

// --- The others

void Weapon_HammerSwing::HeavyEnchantEffect(Vec3 point, float damage, float range) {
    if (weaponEnchant) weaponEnchant->ActiveHeavyAbility(point, damage, range);
}

bool Weapon_Reloader::Attack(bool bypassInputLock, bool) {
    constexpr int stepsUntilOff = 2;
    const UIArrowEnergyBar* bar = UIArrowEnergyBar::instance.get();
    // The full bar is asked about before the base attack, since that call already starts the
    // swing; the charge is added only once the swing has been accepted.
    if (!bar || bar->HasMaxCharge() || !_Weapon::Attack(bypassInputLock, false)) return false;
    addArrowCharge(1);
    disabletimer = stepsUntilOff;
    return true;
}

void Weapon_Reloader::onStep() {
    _Weapon::onStep();
    // Counts only steps in which the animator has "slash" set: the first takes the timer from 2 to
    // 1, the second to 0, and then the slash is switched off.
    if (disabletimer > 0 && animRoot->getBool("slash") && --disabletimer == 0)
        setBool("slash", false);
}
