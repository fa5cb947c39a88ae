/*
 * Turns buttons and stick into the player's actions, one step at a time. Unless input is paused,
 * act tries the roll first, then the light attacks, the heavy one and last the walk, so that each
 * sees what the earlier ones have begun. Dash, weapon, plunge and movement components carry the
 * actions out; this class decides which of them is due. In each frame it also compares the pauses
 * with the state last passed on, and hides the controls or stops the enemies when that has
 * changed. Cutscenes steer him through the methods at the end.
 */
#include "game/actors/player/player_input_control.h"

#include "game/actors/damageable_character.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/movement/ice_controller.h"
#include "game/actors/player/damageable_player.h"
#include "game/actors/player/dash_power.h"
#include "game/actors/player/input_lock.h"
#include "game/actors/player/ladder_climber.h"
#include "game/actors/player/player_animation.h"
#include "game/actors/player/player_movement_control.h"
#include "game/actors/player/plunging_attack.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/swap_control_scheme.h"
#include "game/platform/cloud_save_conflict_resolution_menu.h"
#include "game/ui/hud/ui_energy_bar.h"
#include "game/weapons/melee/weapon_control.h"
#include "game/weapons/powers/weapon_offhand_control.h"

COMPONENT(PlayerInputControl, Component)

void PlayerInputControl::onStart() {
    need(*this, controller, inputLock, weaponControl, plungeControl, dashPower, arrowPower,
         damageable, groundSensor, playerAnimation, iceControl, climber);
    damageable->healthBar = UIHealthEnergyBar::instance;
}

void PlayerInputControl::onStep() {
    // Done before act, so that a stick turned away from the closed direction lets him walk in this
    // very step.
    if (!leadsClosedWay(Buttons::LocalAxis3())) closedWay = Vec3(0);
    if (PlayerGlobal::instance->InputPaused())
        mobileChargeAttack = 0;
    else
        act();
    // Runs during a pause as well; else a slash that ended meanwhile would leave him turned to the
    // mouse.
    letGoOfMouse();
}

void PlayerInputControl::onFrame() {
    countDown(unpauseTalkTimer, Clock::frameTime());
    // Asked in every frame: whoever held a pause may be gone.
    const bool hidden = hidesControls();
    if (std::exchange(controlsHidden, hidden) != hidden && SwapControlScheme::instance)
        SwapControlScheme::instance->SetNonMenuControlsVisible(!hidden);
    const bool busy = cutscenePauses || IsPausedForTalk();
    // Passed on at a change alone, so each Pause gets one Resume, here or in onDestroy.
    if (std::exchange(enemiesPaused, busy) != busy) busy ? AI_Brain::Pause() : AI_Brain::Resume();
}

/// The next player doesn't know that the enemies stand still.
void PlayerInputControl::onDestroy() {
    if (enemiesPaused) AI_Brain::Resume();
}

/// A question about the saves comes up at any time, before any player.
bool PlayerInputControl::IsInMenu() const {
    return menuPauses || CloudSaveConflictResolutionMenu::IsOpen();
}

void PlayerInputControl::act() {
    // A forced roll needs no button and asks neither for ground nor for mayAct.
    if (forceDash || (Buttons::Tapped("Dodge") && mayAct() && groundSensor->IsOnGround())) roll();
    if (Buttons::Tapped("Attack") && mayAct()) lightAttack();
    if (Buttons::Tapped("MouseSlash") && mayAct()) mouseSlash();
    heavyAttack();
    walk();
}

/// Neither slowed by a spell nor on a ladder.
bool PlayerInputControl::mayAct() const {
    constexpr float fastEnough = 0.8f;
    return PlayerGlobal::instance->speedMultiplier > fastEnough && !climber->IsClimbing();
}

void PlayerInputControl::cancelAim() {
    if (arrowPower->IsCharging()) arrowPower->Cancel();
}

void PlayerInputControl::roll() {
    // The request is good for one roll.
    forceDash = false;
    cancelAim();
    controller->mouseControlled = false;
    // Set before the dash: he rolls the way he faces, not where the stick last pointed.
    if (const auto* hurt = object().get<DamageablePlayer>(); hurt && hurt->FacesBlow())
        controller->SetLastInput(object().forward());
    iceControl->DoRoll();
    // A roll breaks off the charging of a heavy attack. The lock that came with it is lifted
    // before the dash.
    if (weaponControl->IsChargingHeavy()) {
        logInfo("TRY HEAVY CANCEL");
        weaponControl->Cancel();
        inputLock->Unlock();
        dashPower->Dash();
    }
    // In the middle of a slash the roll is put by for later instead of cutting the slash short.
    if (playerAnimation->IsSlashing() || weaponControl->IsRollingAttackActiveFrames())
        dashPower->TryBuffer();
    else if (!dashPower->IsOnCooldown())
        dashPower->Dash();
}

void PlayerInputControl::lightAttack() {
    cancelAim();
    controller->mouseControlled = false;
    strike();
}

void PlayerInputControl::mouseSlash() {
    cancelAim();
    controller->SetLastInput(towardsMouse());
    // Turns him to the mouse at once, but a roll in progress keeps its direction.
    if (!dashPower->IsDashing()) controller->UpdateRotation(1, controller->GetLastInput(), 180);
    controller->mouseControlled = true;
    strike();
}

void PlayerInputControl::strike() {
    constexpr float lastChance = 0.8f;  // of the roll, for the attack out of it
    // In the air an attack is a plunge. On the ground, half way through a roll (0.5) it is the
    // attack out of the roll; at 0.9 the roll is as good as over and a light attack follows,
    // unless a rolling attack is still active.
    if (!groundSensor->IsOnGround()) {
        plungeControl->Plunge();
    } else if (dashPower->IsDashing() && dashPower->GetDashPercent() < lastChance) {
        weaponControl->RollAttack();
    } else if (!weaponControl->IsRollingAttackActive()) {
        weaponControl->LightAttack();
    }
    dashPower->ResetCooldown();
}

/// Holding "Attack" or "MouseSlash" begins with a light one and goes over into the heavy one.
void PlayerInputControl::heavyAttack() {
    constexpr float holdTime = 0.2f;
    const bool byMouse = Buttons::Held("MouseSlash") || Buttons::Held("MouseSlashHeavy");
    // Adds up while either button is down and falls to 0 on release. Beyond 0.2 seconds the hold
    // counts as heavy; the buttons meant for heavy attacks count from the first step.
    mobileChargeAttack = Buttons::Held("Attack") || Buttons::Held("MouseSlash")
                             ? mobileChargeAttack + Clock::stepTime
                             : 0;
    const bool isHeld = mobileChargeAttack > holdTime || Buttons::Held("MouseSlashHeavy") ||
                        Buttons::Held("AttackHeavy");
    // Updated before the returns below, so that a hold begun while he may not act isn't taken for
    // a new one later.
    const bool wasHeld = std::exchange(heavyChargeHeldLastFrame, isHeld);
    if (!mayAct() || weaponControl->IsRollingAttackActive()) return;
    // After the release this goes on for as long as the weapon control still needs charge.
    if (!isHeld && !weaponControl->NeedToChargeHeavy()) return;

    cancelAim();
    if (!groundSensor->IsOnGround()) {
        plungeControl->Plunge();
        return;
    }
    if (byMouse) {
        controller->SetLastInput(towardsMouse());
        controller->SetMouseHeavySlash(true);
        weaponControl->SetMouseHeavySlash(true);
    }
    // Out of a roll, one hold gives one rolling attack, at its first step. If it lasts beyond the
    // roll, the charging begins then and is repeated at each step.
    if (!dashPower->IsDashing()) {
        weaponControl->DebufferRollingAttack();
        weaponControl->HeavyAttackCharge();
        weaponControl->ClearBuffers();
    } else if (!wasHeld) {
        weaponControl->RollAttack();
    }
}

namespace {
constexpr float meant = 0.1f;  // less than that is no wish to walk
}

bool PlayerInputControl::leadsClosedWay(Vec3 stick) const {
    constexpr float alongIt = 0.5f;  // the cosine of 60 degrees
    // With a closedWay of length 1, a stick 45 degrees off gives 0.71 and still leads there, while
    // 70 degrees gives 0.34 and doesn't. A zero closedWay gives 0 and so closes nothing.
    return glm::length(stick) > meant && glm::dot(unit(stick), closedWay) > alongIt;
}

void PlayerInputControl::walk() {
    // The exchange stands first so that it happens whatever the other conditions say: a
    // canTakeInput set to false costs him one step of walking and is then true again.
    const bool isFree = std::exchange(canTakeInput, true) && controller->CanLimitVelocity() &&
                        !inputLock->IsLocked() && !weaponControl->IsRollingAttackActive() &&
                        !weaponControl->IsChargingHeavy();
    const Vec3 stick = Buttons::LocalAxis3();
    if (isFree && glm::length(stick) > meant && closedWay == Vec3(0))
        controller->TakeMovementInput(stick, 1);
}

Vec3 PlayerInputControl::towardsMouse() const {
    return Buttons::GetMouseAxisFromPoint(object().position());
}

void PlayerInputControl::letGoOfMouse() {
    if (!controller->IsDoingMouseHeavySlash()) return;
    // The aim by mouse lasts until the charge is over and none is wanted any more; both components
    // are then told together, as they were when it began.
    if (weaponControl->IsChargingHeavy() || weaponControl->NeedToChargeHeavy()) return;
    controller->SetMouseHeavySlash(false);
    weaponControl->SetMouseHeavySlash(false);
}

// --- What others ask for

bool PlayerInputControl::IsDashing() const { return dashPower->IsDashing(); }

void PlayerInputControl::EndRollAnim() { dashPower->ForceEndRoll(); }

void PlayerInputControl::ClearBuffers() {
    constexpr float rollCooldown = 1;
    logInfo("BUFFER Clear all");
    dashPower->ClearBuffer();
    // Without a cooldown, a roll pressed right after the clearing would start at once.
    dashPower->SetOnCoolDown(rollCooldown);
    weaponControl->ClearBuffers();
}

void PlayerInputControl::Cutscene_MoveTo(Vec3 pos, Vec3 lookAt, float speed) {
    constexpr float there = 0.7f;
    // Height is left out, so a target above or below him counts as reached when he is within 0.7
    // of it on the floor plan.
    const Vec3 diff = flat(pos - object().position());
    if (climber->IsClimbing()) {
        logInfo("diff: ", diff);
        // LadderClimber reads this as a stick held down and lets go at the foot; later calls then
        // walk him on. Each call does one part of the way, so it has to be repeated until he is
        // there.
        Buttons::OverrideAxis({0, -1});  // down first
    } else if (glm::length(diff) > there) {
        controller->TakeMovementInput_Cutscene(unit(diff) * speed, 1);
    } else {
        Cutscene_RotateToward(lookAt);
    }
}

void PlayerInputControl::Cutscene_RotateToward(Vec3 lookAt) {
    constexpr float turn = 4;  // share a second
    const Vec3 way = unit(lookAt - object().position());
    // There is no direction to turn to if lookAt is his own position, so he stays as he is.
    if (way != Vec3(0)) controller->UpdateRotation(Clock::stepTime * turn, way, 180);
}
