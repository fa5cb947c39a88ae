/*
 * Moves a character through a roll by setting his velocity in each step. Dash() checks lock,
 * cooldown and direction, then sets the timer, the direction and the layer; updateDash() drives
 * the motion from them until endDash() restores the layer and starts the cooldown. A buffered roll
 * is tried again in each step. The timer rules the motion, while rollFlag is what others see, so
 * the flag may end before the motion does.
 */
#include "game/actors/player/dash_power.h"

#include "game/actors/damageable_character.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/movement/ice_controller.h"
#include "game/actors/player/feather_particle_controller.h"
#include "game/actors/player/input_lock.h"
#include "game/actors/player/player_animation.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/weapons/inventory.h"
#include "game/weapons/melee/weapon_control.h"

COMPONENT(DashPower, BufferableInput,
          FIELDS(maxDashTime, dashSpeed, speedTween, dashLayer, cooldownTime, invulTime))

namespace {

bool owns(std::string_view item) {
    return Inventory::instance && Inventory::instance->GetItemCount(item) > 0;
}

}  // namespace

void DashPower::onStart() {
    need(*this, control);
    groundSensor = object().get<GroundSensor>();
    inputLock = object().get<InputLock>();
    weapon = object().get<WeaponControl>();
    animationControl = object().getInChildren<PlayerAnimation>();
    damageableComponent = object().get<DamageableCharacter>();
    feathers = object().getInChildren<FeatherParticleController>();
    iceControl = object().get<IceController>();
    playerDash = object().get<PlayerGlobal>();
    // Kept for endDash() and CancelRoll(), which put the object back on it.
    defaultLayer = object().layer();
    // Needs playerDash and animationControl, so it comes last.
    CheckUpgrade();
}

void DashPower::CheckUpgrade() {
    constexpr float upgradedTime = 0.35f, upgradedSpeed = 36, upgradedAnimationSpeed = 1.4f;
    if (!playerDash || !owns("upgrade_roll")) return;
    // Fixed values rather than factors, so calling this again changes nothing more.
    maxDashTime = upgradedTime;
    dashSpeed = upgradedSpeed;
    animationControl->SetFloat("rollspeed", upgradedAnimationSpeed);
}

void DashPower::Dash() { Dash(control->GetInputVector()); }

void DashPower::Dash(Vec3 inVec) {
    constexpr float meant = 0.1f;
    constexpr float fewFeathers = 0.2f, manyFeathers = 0.4f;
    // A refusal leaves the buffer alone, so onStep() can try again.
    if ((inputLock && inputLock->Locked(this)) || IsOnCooldown()) return;
    if (glm::length(inVec) <= meant) return;

    cooldownTimer = cooldownTime;
    clearBuffer();
    if (playerDash) {
        SoundEngine::Event("Roll", &object());
        PlayerGlobal::did(PlayerDeed::rolled);
    }
    if (feathers) feathers->Emit(fewFeathers, manyFeathers, maxDashTime);
    if (damageableComponent)  // who rolls right after a hurt stays as safe as he was
        damageableComponent->SetInvul(std::max(invulTime, damageableComponent->invulTimer));
    if (animationControl) animationControl->Dash();
    if (inputLock) inputLock->Lock(maxDashTime);
    if (weapon) weapon->Cancel();
    control->UpdateRotation(1, inVec, 180);

    rollFlag = true;
    dashTimer = maxDashTime;
    dashVector = unit(inVec);
    if (!dashLayer.empty()) object().setLayer(dashLayer);
}

void DashPower::onStep() {
    // Tried before the cooldown counts down, so a cooldown that ends in this step lets the roll
    // start in the next.
    if (buffered) Dash();
    countDown(cooldownTimer, Clock::stepTime);
    updateDash();
}

void DashPower::updateDash() {
    if (dashTimer <= 0) return;
    const float haste = Inventory::GetRollSpeedModifier();
    // Refilled throughout the roll, so it really counts from its end: with 0.4 seconds of roll and
    // 0.3 of cooldown, the next can start about 0.7 seconds after the first.
    cooldownTimer = cooldownTime * haste;
    const bool isOver = countDown(dashTimer, Clock::stepTime);
    // The curve is read by the share of time gone: 0.1 of 0.4 seconds left gives 0.75.
    control->SetVelocity(dashVector * dashSpeed * speedTween(GetDashPercent()) * haste,
                         !followsGround());
    if (isOver) endDash();
}

/// The player rolls down stairs and slopes, but straight over a gap.
bool DashPower::followsGround() const {
    constexpr float deeperThanStairs = 2.2f;  // below the sensor
    constexpr float level = 0.999f;
    // Asks playerDash first, because groundSensor may be null on others that roll.
    if (!playerDash || groundSensor->GetGroundDistance() > deeperThanStairs) return false;
    // Off the ground but this close to it means stairs; on the ground, a tilt of more than about
    // 2.6 degrees means a slope.
    return !groundSensor->IsOnGround() || groundSensor->GetSurfaceNormal().y < level;
}

void DashPower::endDash() {
    // With the flag down, IceController may slide again in its next step, from the speed handed
    // over below. Off ice it ignores that speed.
    rollFlag = false;
    dashTimer = 0;
    object().setLayer(defaultLayer);
    cooldownTimer = cooldownTime;
    clearBuffer();
    // On ice the roll goes over into a slide at walking speed.
    if (iceControl) iceControl->SetVelocity(unit(control->GetVelocity()) * control->getMaxSpeed());
}

void DashPower::TryBuffer() {
    // Leaves just the input lock and a resting stick to hold the buffered roll back.
    ClearCooldown();
    Buffer();
}

void DashPower::CancelRoll() {
    // Unlike endDash(), this hands no speed to the ice and leaves buffer and cooldown as they are.
    if (animationControl) animationControl->SetBool("dash", false);
    rollFlag = false;
    dashTimer = 0;
    object().setLayer(defaultLayer);
}
