/*
 * Builds up a charge while Charge() is called step after step, and turns it into a swing of the
 * base class in the first step without that call. The charge runs from 0 to 1; it scales the lunge
 * and the impact, and a full one raises the damage of one hit. Release() stores it before clearing
 * it, because the hit test comes later than the swing's start. The overhead variant adds a slam in
 * the late frame, and the thrust variant replaces the wide hit test by one at its tip.
 */
#include "game/weapons/melee/charge_weapon.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/hitters/slam_impact.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player/input_lock.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory.h"
#include "game/weapons/melee/slash_ring.h"
#include "game/weapons/melee/weapon_control.h"

COMPONENT(_ChargeWeapon, _Weapon,
          FIELDS(weaponModel, chargeLight, chargeTime, minimumChargePower,
                 chargePhysicsPullInfluence))
COMPONENT(_ChargeWeaponOverhead, _ChargeWeapon, FIELDS(slamImpactPrefab, slamImpactPoint))
COMPONENT(_ChargeWeaponThrust, _ChargeWeapon, FIELDS(spearTip))

namespace {

constexpr float restingGlow = 5;

}  // namespace

void _ChargeWeapon::Initialise(WeaponControl& wc) {
    _Weapon::Initialise(wc);
    lookIk = wc.playerVisuals->getInChildren<AILookAtIK>();
}

void _ChargeWeapon::onStart() {
    need(*this, chargeLight, weaponModel);
    // Replaces the scene's value, so the ring of an exhausted player's last swing is no larger
    // than the others.
    biggerScale = 1;
    if (rollSlash) attackName = SoundName("RollAttack");
    if (isHookshotAttack()) attackName = SoundName();
}

void _ChargeWeapon::onDestroy() {
    // A charge above 0 means that the weapon goes while it is held. No release will follow to end
    // the pose, so the animator is sent back to idle.
    if (chargedPower <= 0) return;
    logInfo("Weapon removed, reset charged anim");
    if (PlayerGlobal::instance) PlayerGlobal::instance->PlayAnimTrigger("forceidle");
}

// --- Held

void _ChargeWeapon::Charge() {
    constexpr float aimsUntil = 0.2f;  // the stick turns him so long, for a charge of a second
    constexpr float chargeGlow = 15, fullGlow = 2.5f;
    // The input lock is asked only at the start of a hold. Later steps must skip that question,
    // since the charge itself locks the input below.
    if (!chargeHeld2 && !beginCharge()) return;
    setSlashActive();
    // The limit is a charge, not a time: with a chargeTime of 2 it is 0.4, which takes 0.8 seconds
    // to reach.
    if (chargedPower < aimsUntil * chargeTime && !mouseHeavySlash) control->RotateToDirection();
    chargeHeld = chargeHeld2 = true;
    chargedPower = std::min(1.0f, chargedPower + Clock::stepTime / chargeTime);
    lookAhead(chargedPower);
    inputLock->Lock(slashTime);
    // The exchange lets the sound play once per charge, though this line runs in every step of the
    // hold.
    if (chargedPower >= 1 && !std::exchange(fullyCharged, true))
        SoundEngine::Event("HeavyAttackFullyCharged", &object());
    // Half a charge glows with 12.5 and an almost full one with nearly 20; then it jumps to 42.5,
    // which shows the player that it is full.
    glow((fullyCharged ? fullGlow : chargedPower) * chargeGlow + restingGlow);
}

bool _ChargeWeapon::beginCharge() {
    for (Light& light : living(lightSource)) light.colour = color;
    if (inputLock->IsLocked()) return false;
    chargeLight->setEnabled(true);
    animRoot->setInt("weapon_type", int(weaponType));
    chargedPower = 0;
    fullyCharged = false;
    startChargeAnim();
    setBool("chargeattack", true);
    setBool("slash", false);
    setBool("full_charge", true);
    if (!isHookshotAttack()) SoundEngine::Event("HeavyAttackCharge", &object());
    return true;
}

void _ChargeWeapon::startChargeAnim() { animRoot->setTrigger("charge_attack"); }

void _ChargeWeapon::glow(float amount) {
    for (MeshRenderer* mesh : weaponModel->getAllInChildren<MeshRenderer>())
        mesh->properties.set("_Glow", amount);
}

void _ChargeWeapon::lookAhead(float weight) {
    constexpr float meant = 0.1f, far = 4;
    const Vec3 input = playerControl->GetInputVector();
    // With the stick at rest no new target is set, and the weight isn't raised either.
    if (glm::length(input) > meant)
        lookIk->LookAt(object().position() + axis::up + unit(input) * far, weight);
}

// Covers just the first part of a hold: one second with a chargeTime of 2 and a minimum of 0.5.
// After that IsHoldingCharge() still tells of the hold.
bool _ChargeWeapon::IsCharging() const { return chargeHeld2 && chargedPower < minimumChargePower; }

// --- Let go

void _ChargeWeapon::onStep() {
    // The base goes first, so a swing that Release() starts below isn't advanced before the next
    // step.
    _Weapon::onStep();
    // Charge() sets both flags and this line takes back the first. If no Charge() has set it again
    // by the next step, the second flag is still up and causes one release.
    if (std::exchange(chargeHeld, false)) return;
    if (std::exchange(chargeHeld2, false)) Release();
}

void _ChargeWeapon::Release() {
    constexpr float impactPerCharge = 2;
    relax();
    // The charge has locked the input itself, so the attack must bypass the lock. When it fails,
    // no finishSlash() will follow to clear the two animator flags, hence it is done here.
    if (!Attack(true, false)) {  // he is out of breath
        setBool("chargeattack", false);
        setBool("full_charge", false);
    }
    if (!isHookshotAttack()) SoundEngine::Event("HeavyAttackRelease", &object());
    impact(chargedPower * impactPerCharge);
    // Cleared only now, because Attack() reads chargedPower through getSlashPower() for the lunge.
    // The copy waits for applyDamage().
    storedCharge = chargedPower;
    chargedPower = 0;
    fullyCharged = false;
}

void _ChargeWeapon::relax() {
    chargeLight->setEnabled(false);
    glow(restingGlow);
    setBool("charge_attack", false);
    lookIk->LookAt(object().position() + axis::up, 0);
}

float _ChargeWeapon::getSlashPower() const {
    // With an influence of 0.5 an empty charge gives half of slashPower, a half charge three
    // quarters and a full one all of it.
    return slashPower *
           (1 - chargePhysicsPullInfluence + chargePhysicsPullInfluence * chargedPower);
}

void _ChargeWeapon::Cancel(bool) {  // instead of _Weapon's: a swing that runs goes on
    relax();
    // Both hold flags must go, or the next onStep() would take the cancelled hold for a release.
    fullyCharged = chargeHeld = chargeHeld2 = false;
    chargedPower = 0;
}

void _ChargeWeapon::ForceSlashInstant() {
    constexpr float halfCharge = 0.5f;
    // Comes before Release(), whose Attack() uses up the extra power set here.
    _Weapon::ForceSlashInstant();
    Charge();
    chargedPower = halfCharge;
    // Charge() has just raised the flags; left up, they would bring a second release in a later
    // step.
    chargeHeld = chargeHeld2 = false;
    Release();
    logInfo("HOOKSLASH");
}

void _ChargeWeapon::VisualSlash(bool playSound) {
    _Weapon::VisualSlash(playSound);
    if (isHookshotAttack()) SoundEngine::Event("HookShotSlash", &object());
}

/// The first one hit by a full charge is hit harder.
bool _ChargeWeapon::applyDamage(Damageable& target, Vec3 impactPos) {
    constexpr float fullCharge = 1.5f;
    float damage = baseDamage * Inventory::GetMeleeDamageModifier();
    // Taken by the first call even when it isn't full, so one blow can't strengthen several
    // targets. A damage of 10 becomes 15 before the enchants change it.
    if (std::exchange(storedCharge, 0.0f) >= 1) damage *= fullCharge;
    if (EnchantController::instance) damage = EnchantController::instance->DamageModifier(damage);
    return target.ReceiveDamage(
        {.damage = damage, .poise = poiseDamage, .from = object().position(), .at = impactPos});
}

// --- Overhead

void _ChargeWeaponOverhead::startPlayerAnimation() {
    _ChargeWeapon::startPlayerAnimation();
    // The base has just set this flag to false, so the order matters.
    setBool("full_charge", true);
}

void _ChargeWeaponOverhead::ForceSlashInstant() {
    _ChargeWeapon::ForceSlashInstant();
    setBool("slash", false);
    setBool("forceattack", true);
    if (swordSlash) swordSlash->object().setLocalScale(Vec3(1));
}

void _ChargeWeaponOverhead::impact(float power) {
    // Only noted here, in the step; onLateFrame() carries it out once and takes the flag back.
    bufferedImpact = true;
    bufferedImpactPower = power;
}

void _ChargeWeaponOverhead::onLateFrame() {
    constexpr float enchantDamage = 1, enchantRange = 12;
    _ChargeWeapon::onLateFrame();
    if (!std::exchange(bufferedImpact, false)) return;
    // A full charge arrives as a power of 2 and shakes with 40, half a charge with 20. Shake and
    // rumble come even when there is no slam to spawn.
    ScreenShake::ShakeXY(2, bufferedImpactPower * 20, 10, 0);
    rumble(0.5f, 0.1f);
    if (!slamImpactPrefab || !slamImpactPoint) return;
    const Vec3 place = slamImpactPoint->position();
    const Ref<SceneObject> made = spawn(slamImpactPrefab, place, turnAbout(axis::right, -90));
    if (auto* slam = made->get<SlamImpact>()) slam->AoeDamageCast(baseDamage, poiseDamage);
    PlayerGlobal::instance->HeavyEnchantEffect(place, enchantDamage, enchantRange);
    logInfo("Hammer impact slam");
}

// --- Thrust

void _ChargeWeaponThrust::checkCollisions() { checkTip(spearTip.get()); }
