/*
 * Gives the rest of the game one place to command the player and to ask about him. Most calls go
 * straight on to the components beside it, such as movement, ground sensor, weapons and input,
 * which onCreate() looks up before anybody may call. Its own work is mainly placing and turning
 * him, where position, camera, speed and last input have to change together. A spawn place stored
 * beforehand is used up in onStart().
 */
#include "game/actors/player_global.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/particle_system.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/movement/moving_platform.h"
#include "game/actors/player/damageable_player.h"
#include "game/actors/player/dash_power.h"
#include "game/actors/player/input_lock.h"
#include "game/actors/player/ladder_climber.h"
#include "game/actors/player/player_input_control.h"
#include "game/actors/player/player_movement_control.h"
#include "game/core/arrival.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/core/ui_control.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/input_camera/camera/player_camera_focus.h"
#include "game/rooms/game_room.h"
#include "game/weapons/inventory.h"
#include "game/weapons/melee/weapon_control.h"
#include "game/weapons/player_equipment.h"
#include "game/weapons/powers/weapon_offhand_control.h"
#include "game/weapons/weapon_switcher.h"

COMPONENT(PlayerGlobal, Component,
          FIELDS(playerVisuals) CALLS(ToggleGodMode, ToggleBigDmgMode, HealToFull))

// --- Life

void PlayerGlobal::onCreate() {
    instance = this;  // and is asked before its start
    SoundEngine::player = &object();
    need(*this, input, moveControl, dmg, groundSensor, inputLock, climber, anim, rider,
         weaponControl, weaponOffhandControl, body, dashPower);
}

void PlayerGlobal::onDestroy() {
    if (didHideUI) UI_Control::ShowUI();  // he has died in a cutscene: the next one needs it
    logInfo("Destroy Player instance");
}

void PlayerGlobal::onStart() {
    need(*this, playerVisuals);
    SetAnimFloat("fear", 0);
    speedMultiplier = 1;
    // A stored spawn wins over the place where the scene has put him. SetPosition() clears
    // hasSpawnPos, so it serves for one start, but it leaves spawnRotation for the next line.
    if (hasSpawnPos) {
        SetPosition(spawnPos);
        SetRotation(spawnRotation);
    }
    UseSilhouette(true);
    if (PlayerEquipment::instance) PlayerEquipment::instance->LoadWeaponChoices();
    // Has to follow the move above, or a fall would lead back to where he stood before it.
    SetSafePos(object().position());
    mainCam = Camera::main();
}

void PlayerGlobal::SetSpawnPos(Vec3 position, Quat rotation) {
    logInfo("Set Spawn POSITIONS");
    spawnPos = position;
    spawnRotation = rotation;
    hasSpawnPos = true;
}

void PlayerGlobal::ResetStaticVars() {
    spawnPos = Vec3(0);
    hasSpawnPos = injuredFall = carriesCompanion = false;
    Arrival::next.skipSavedDoor = false;
}

Camera* PlayerGlobal::GetCamera() {
    if (!instance) return Camera::main();
    // Looked up on demand too, for callers that come before onStart() has stored it.
    if (!instance->mainCam) instance->mainCam = Camera::main();
    return instance->mainCam.get();
}

void PlayerGlobal::WakeInNewLevel() {
    SetJustArrived();
    speedMultiplier = 1;  // nobody is left who would end his spell
    // Only a player who was switched off is switched on and unlocked; one who is already on keeps
    // a lock that somebody has set.
    if (object().isOn()) return;
    object().setOn(true);
    inputLock->Unlock();
}

// --- Place

void PlayerGlobal::SetPosition(Vec3 pos, bool forceCam, bool forceNoCam) {
    constexpr float lowestGround = 200;
    logInfo("Setting player to position: ", pos,
            " GameRoom: ", GameRoom::currentRoom ? GameRoom::currentRoom->object().name : "");
    object().setPosition(pos);
    hasSpawnPos = false;  // whatever was asked for before
    CameraMovementControl* rig = CameraMovementControl::instance.get();
    if (PlayerCameraFocus::instance) PlayerCameraFocus::instance->object().setPosition(pos);
    if (rig && !forceNoCam) {
        // Somebody placed in the air gets the camera on the ground below: with pos at height 10
        // over a floor at 0, the rig goes to 0. If it is forced, or no ground lies within reach,
        // the rig goes to pos itself.
        const auto ground = forceCam || !Globals::instance
                                ? std::nullopt
                                : physics::ray(pos + axis::up, -axis::up, lowestGround,
                                               Globals::instance->solidLayers);
        rig->SetPosition(ground ? ground->point : pos, !ground);
    }
    // With a rig, the focus ends up where the rig now stands; without one it stays at pos, where
    // it was put above.
    if (rig && PlayerCameraFocus::instance)
        PlayerCameraFocus::instance->object().setPosition(rig->object().position());
    body->setVelocity(Vec3(0));
}

void PlayerGlobal::SetRotation(Quat rot) {
    object().setRotation(rot);
    moveControl->SetVelocity(Vec3(0), true);
    // Reads the object's forward axis, so it has to come after the turn.
    moveControl->TakeFacingAsInput();
}

void PlayerGlobal::SetForward(Vec3 f) {
    // The object's forward axis points out of his back, so he ends up looking against f, and his
    // last input becomes -f as well.
    object().setRotation(lookAlong(f));
    moveControl->SetVelocity(Vec3(0));
    moveControl->TakeFacingAsInput();
}

void PlayerGlobal::LookAt(Vec3 p, float seconds) {
    // Points from p to him, not the other way round, because he looks against his forward axis.
    // Flattened, so that a point above or below doesn't tilt him.
    const Vec3 away = flat(object().position() - p);
    // Straight above or below p there is no direction to turn to, and he stays as he is.
    if (away == Vec3(0)) return;
    lookStart = object().rotation();
    lookEnd = lookAlong(away);
    lookAtTime = seconds;
    lookAtTween = 1;
}

void PlayerGlobal::updateLookAt() {
    if (lookAtTween <= 0) return;
    // Runs from 1 down to 0: with half a second and steps of 0.02 it loses 0.04 each time and
    // needs 25 steps. A time of 0 makes the whole turn in one step, without a division by zero.
    lookAtTween -= lookAtTime > 0 ? Clock::stepTime / lookAtTime : 1;
    object().setRotation(blend(lookStart, lookEnd, 1 - lookAtTween));
    // Follows each part of the turn, so that the movement takes up the angle just set.
    moveControl->AbsorbCurrentAngle();
}

void PlayerGlobal::SetLastInput(Vec3 direction) {
    // Sets him moving as well: a direction of length 1 gives full speed, half that length gives
    // half of it.
    moveControl->SetVelocity(direction * moveControl->getMaxSpeed());
    moveControl->SetLastInput(direction);
    moveControl->AbsorbCurrentAngle();
}

void PlayerGlobal::KeepFrom(Vec3 way) { input->KeepFrom(way); }

Vec3 PlayerGlobal::GetLastInput() const { return moveControl->GetLastInput(); }

void PlayerGlobal::SetVelocity(Vec3 v) {
    body->setVelocity(v);
    moveControl->SetVelocity(v);
    moveControl->SetVerticalSpeed(v.y);
}

Vec3 PlayerGlobal::GetVelocity() const { return body->velocity(); }

// Takes the sideways speed from the body, which is what he really does at this moment, and drops
// the vertical part.
void PlayerGlobal::StopYMovement() { moveControl->SetVelocity(flat(body->velocity()), true); }

void PlayerGlobal::ClearSpeed() {
    logInfo("Clear Speed");
    SetAnimFloat("speed", 0);
    // Stops the body only. The movement's own speed and the last input stay, unlike in
    // SetRotation().
    body->setVelocity(Vec3(0));
}

void PlayerGlobal::SetKinematic(bool value) { body->isKinematic = value; }

void PlayerGlobal::SetImmovable(bool value) {
    constexpr float heavy = 99999;
    // Writes the mass outright instead of restoring an earlier one. TightCorner::makeHeavy() sets
    // the same value, so the later call decides.
    body->mass = value ? heavy : 1;
}

void PlayerGlobal::SetCoyoteTime(float seconds) { groundSensor->SetCoyoteTime(seconds); }

void PlayerGlobal::ForceOnGround(bool value) { groundSensor->SetIsOnGround(value); }

void PlayerGlobal::SlowDown(float strength) { moveControl->SlowDown(strength); }

// Switches the ground sensor, not his colliders; CanCollide() reads the same switch.
void PlayerGlobal::SetCanCollide(bool canCollide) { groundSensor->setEnabled(canCollide); }

bool PlayerGlobal::CanCollide() const { return groundSensor->isEnabled(); }

// --- Where a fall leads back to

Vec3 PlayerGlobal::GetSafePos() const { return groundSensor->GetLastSafePos(); }

Vec3 PlayerGlobal::GetLastOnGroundPosition() const {
    return groundSensor->GetLastOnGroundPosition();
}

bool PlayerGlobal::IsSafe() const { return groundSensor->IsSafe(); }

void PlayerGlobal::SetSafePos(Vec3 pos) { groundSensor->SetSafePos(pos); }

void PlayerGlobal::OverrideSafePos(Vec3 pos) { groundSensor->OverrideSafePos(pos); }

// --- How he is

bool PlayerGlobal::IsAlive() const { return dmg->IsAlive(); }
// The fraction is cut off: 2.7 reads as 2 and 0.5 as 0. Whether he lives is for IsAlive() to say.
int PlayerGlobal::GetHealth() const { return int(dmg->GetCurrentHealth()); }
bool PlayerGlobal::JustGotHit() const { return dmg->JustGotHit(); }

bool PlayerGlobal::IsDamageablePlayer(const Damageable* target) const {
    // Null is nobody, and so never the player.
    return target && target == dmg.get();
}

bool PlayerGlobal::IsOnGround() const { return groundSensor->IsOnGround(); }
bool PlayerGlobal::IsOnLadder() const { return climber->IsClimbing(); }
bool PlayerGlobal::IsOnMovingPlatform() const { return rider->IsOnMovingPlatform(); }
bool PlayerGlobal::IsDashing() const { return dashPower->IsDashing(); }
bool PlayerGlobal::IsSlashing() const { return weaponControl->IsSlashing(); }

bool PlayerGlobal::IsChargingArrow() const { return weaponOffhandControl->IsCharging(); }

bool PlayerGlobal::IsHookshotPullingPlayer() const {
    return weaponOffhandControl->IsPullingPlayer();
}

bool PlayerGlobal::IsCurrentWeaponHeavy() const { return weaponControl->IsWeaponHeavy(); }

SceneObject* PlayerGlobal::GetWeaponBone() const { return weaponControl->weaponBone.get(); }

float PlayerGlobal::GetPlungingDamage() const { return weaponControl->GetPlungingDamage(); }

bool PlayerGlobal::PressedAction() const {
    return Buttons::Tapped("Action") && !inputLock->IsLocked();
}

// --- What he does

void PlayerGlobal::CancelRoll() { dashPower->CancelRoll(); }
void PlayerGlobal::InvokeRollCooldown() { dashPower->InvokeCooldown(); }
// Only leaves a wish that the input control takes up in its next step; he isn't rolling yet when
// this returns.
void PlayerGlobal::ForceRoll() { input->ForceDash(); }
void PlayerGlobal::EndRollAnim() { dashPower->ForceEndRoll(); }

void PlayerGlobal::DashSlash(Vec3 dir) {
    // Set before the choice below, so that both kinds of blow go the same way. Without the
    // upgrade, or without a switcher to ask, it is a light attack.
    weaponControl->SetDirectionVector(dir);
    if (WeaponSwitcher::instance && WeaponSwitcher::instance->IsUpgraded("hookshot"))
        weaponControl->DashSlash();
    else
        weaponControl->LightAttack();
}

void PlayerGlobal::KnockDown() { dmg->Stun(object().position()); }
void PlayerGlobal::HealToFull() { dmg->HealToFull(); }
void PlayerGlobal::SetMaxHP(int hp) { dmg->SetMaxHP(float(hp)); }
void PlayerGlobal::SetInvul(float seconds) { dmg->SetInvul(seconds); }
void PlayerGlobal::SetGodMode(bool value) { dmg->SetGodMode(value); }
void PlayerGlobal::ToggleGodMode() { dmg->ToggleGodMode(); }
void PlayerGlobal::ToggleBigDmgMode() { weaponControl->GodModeBigDmg(); }

void PlayerGlobal::CheckUpgrades() {
    // Without an inventory nothing is looked at, not even the offhand and the dash, which do their
    // own checking.
    if (!Inventory::instance) return;
    if (Inventory::instance->GetItemCount("upgrade_sword") > 0) weaponControl->SetUpgraded();
    weaponOffhandControl->CheckUpgrades();
    dashPower->CheckUpgrade();
}

void PlayerGlobal::HeavyEnchantEffect(Vec3 point, float damage, float range) {
    weaponControl->HeavyEnchantEffect(point, damage, range);
}

void PlayerGlobal::ForceWeaponPosUpdate() { weaponControl->ForceLateUpdate(); }

bool PlayerGlobal::CheckLadderSpawn() { return climber->CheckSpawnOnLadder(); }

void PlayerGlobal::Cutscene_MoveTo(Vec3 pos, Vec3 lookAt, float speed) {
    // A dead player isn't walked any further; the turn below makes no such test.
    if (IsAlive()) input->Cutscene_MoveTo(pos, lookAt, speed);
}

void PlayerGlobal::Cutscene_RotateToward(Vec3 lookAt) { input->Cutscene_RotateToward(lookAt); }

// --- How he looks

void PlayerGlobal::PlayAnim(std::string_view state) { anim->play(state); }
void PlayerGlobal::PlayAnimTrigger(std::string_view parameter) { anim->setTrigger(parameter); }
void PlayerGlobal::SetAnimBool(std::string_view parameter, bool value) {
    anim->setBool(parameter, value);
}
void PlayerGlobal::SetAnimFloat(std::string_view parameter, float value) {
    anim->setFloat(parameter, value);
}

void PlayerGlobal::ResetAnimationRotation() {
    // Half a turn is how the model rests on its object. That is why LookAt() and
    // TakeFacingAsInput() reckon with the opposite of the forward axis.
    anim->object().setLocalRotation(turnAbout(axis::up, 180));
}

void PlayerGlobal::ShowMesh(bool show) {
    // Hides the drawables, particles included, and leaves the objects on, so their components go
    // on working.
    for (Drawable* mesh : playerVisuals->getAllInChildren<Drawable>()) mesh->setEnabled(show);
}

void PlayerGlobal::UseSilhouette(bool show) {
    for (Drawable* mesh : playerVisuals->getAllInChildren<Drawable>()) {
        // Particle systems are drawables too, but get no silhouette.
        if (mesh->type().isA(typeOf<ParticleSystem>())) continue;
        logInfo("MESH: ", mesh->object().name);
        mesh->properties.set("_ShowSilhouette", show ? 1.0f : -1.0f);
    }
}

void PlayerGlobal::SetPlayerActive(bool value) {
    object().setOn(value);
    // The visuals have a switch of their own: WakeInNewLevel(), which turns on only the player's
    // object, doesn't touch it.
    playerVisuals->setOn(value);
}
