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
    instance = this;
    SoundEngine::player = &object();
    input = object().get<PlayerInputControl>();
    if (!input) input = &object().add<PlayerInputControl>();
}

void PlayerGlobal::onDestroy() { logInfo("Destroy Player instance"); }

void PlayerGlobal::onStart() {
    need(*this, input);
    findParts();
    SetAnimFloat("fear", 0);
    speedMultiplier = 1;
    if (hasSpawnPos) {
        SetPosition(spawnPos);
        SetRotation(spawnRotation);
    }
    UseSilhouette(true);
    if (PlayerEquipment::instance) PlayerEquipment::instance->LoadWeaponChoices();
    SetSafePos(object().position());
    mainCam = Camera::main();
}

void PlayerGlobal::findParts() {
    moveControl = object().get<PlayerMovementControl>();
    dmg = object().get<DamageablePlayer>();
    groundSensor = object().get<GroundSensor>();
    inputLock = object().get<InputLock>();
    climber = object().get<LadderClimber>();
    rider = object().get<MovingPlatformRider>();
    weaponOffhandControl = object().get<WeaponOffhandControl>();
    body = object().get<Body>();
    dashPower = object().get<DashPower>();
    GetAnimator();
}

WeaponControl* PlayerGlobal::weapon() {
    if (!weaponControl) weaponControl = object().get<WeaponControl>();
    return weaponControl.get();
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
    if (!instance->mainCam) instance->mainCam = Camera::main();
    return instance->mainCam.get();
}

void PlayerGlobal::WakeInNewLevel() {
    SetJustArrived();
    if (object().isOn()) return;
    object().setOn(true);
    if (inputLock) inputLock->Unlock();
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
        const auto ground = forceCam || !Globals::instance
                                ? std::nullopt
                                : physics::ray(pos + axis::up, -axis::up, lowestGround,
                                               Globals::instance->solidLayers);
        rig->SetPosition(ground ? ground->point : pos, !ground);
    }
    if (rig && PlayerCameraFocus::instance)
        PlayerCameraFocus::instance->object().setPosition(rig->object().position());
    if (body) body->setVelocity(Vec3(0));
}

void PlayerGlobal::SetRotation(Quat rot) {
    object().setRotation(rot);
    if (!moveControl) return;
    moveControl->SetVelocity(Vec3(0), true);
    moveControl->TakeFacingAsInput();
}

void PlayerGlobal::SetForward(Vec3 f) {
    object().setRotation(lookAlong(f));
    if (!moveControl) return;
    moveControl->SetVelocity(Vec3(0));
    moveControl->TakeFacingAsInput();
}

void PlayerGlobal::LookAt(Vec3 p, float seconds) {
    const Vec3 away = flat(object().position() - p);
    if (away == Vec3(0)) return;
    lookStart = object().rotation();
    lookEnd = lookAlong(away);
    lookAtTime = seconds;
    lookAtTween = 1;
}

void PlayerGlobal::updateLookAt() {
    if (lookAtTween <= 0) return;
    lookAtTween -= lookAtTime > 0 ? Clock::stepTime / lookAtTime : 1;
    object().setRotation(blend(lookStart, lookEnd, 1 - lookAtTween));
    if (moveControl) moveControl->AbsorbCurrentAngle();
}

void PlayerGlobal::SetLastInput(Vec3 direction) {
    if (!moveControl) return;
    moveControl->SetVelocity(direction * moveControl->getMaxSpeed());
    moveControl->SetLastInput(direction);
    moveControl->AbsorbCurrentAngle();
}

void PlayerGlobal::KeepFrom(Vec3 way) { input->KeepFrom(way); }

Vec3 PlayerGlobal::GetLastInput() const {
    return moveControl ? moveControl->GetLastInput() : Vec3(0);
}

void PlayerGlobal::SetVelocity(Vec3 v) {
    if (body) body->setVelocity(v);
    if (!moveControl) return;
    moveControl->SetVelocity(v);
    moveControl->SetVerticalSpeed(v.y);
}

Vec3 PlayerGlobal::GetVelocity() const { return body ? body->velocity() : Vec3(0); }

void PlayerGlobal::StopYMovement() {
    if (body && moveControl) moveControl->SetVelocity(flat(body->velocity()), true);
}

void PlayerGlobal::ClearSpeed() {
    logInfo("Clear Speed");
    SetAnimFloat("speed", 0);
    if (body) body->setVelocity(Vec3(0));
}

void PlayerGlobal::SetKinematic(bool value) {
    if (body) body->isKinematic = value;
}

void PlayerGlobal::SetImmovable(bool value) {
    constexpr float heavy = 99999;
    if (body) body->mass = value ? heavy : 1;
}

void PlayerGlobal::SetCoyoteTime(float seconds) {
    if (groundSensor) groundSensor->SetCoyoteTime(seconds);
}

void PlayerGlobal::ForceOnGround(bool value) {
    if (groundSensor) groundSensor->SetIsOnGround(value);
}

void PlayerGlobal::SlowDown(float strength) {
    if (moveControl) moveControl->SlowDown(strength);
}

void PlayerGlobal::SetCanCollide(bool canCollide) {
    if (groundSensor) groundSensor->setEnabled(canCollide);
}

bool PlayerGlobal::CanCollide() const { return groundSensor && groundSensor->isEnabled(); }

// --- Where a fall leads back to

Vec3 PlayerGlobal::GetSafePos() const {
    return groundSensor ? groundSensor->GetLastSafePos() : object().position();
}

Vec3 PlayerGlobal::GetLastOnGroundPosition() const {
    return groundSensor ? groundSensor->GetLastOnGroundPosition() : object().position();
}

bool PlayerGlobal::IsSafe() const { return groundSensor && groundSensor->IsSafe(); }

void PlayerGlobal::SetSafePos(Vec3 pos) {
    if (groundSensor) groundSensor->SetSafePos(pos);
}

void PlayerGlobal::OverrideSafePos(Vec3 pos) {
    if (groundSensor) groundSensor->OverrideSafePos(pos);
}

// --- How he is

bool PlayerGlobal::IsAlive() const { return !dmg || dmg->IsAlive(); }
int PlayerGlobal::GetHealth() const { return dmg ? int(dmg->GetCurrentHealth()) : 0; }
bool PlayerGlobal::JustGotHit() const { return dmg && dmg->JustGotHit(); }

bool PlayerGlobal::IsDamageablePlayer(const Damageable* target) const {
    return target && target == dmg.get();
}

bool PlayerGlobal::IsOnGround() const { return !groundSensor || groundSensor->IsOnGround(); }
bool PlayerGlobal::IsOnLadder() const { return climber && climber->IsClimbing(); }
bool PlayerGlobal::IsOnMovingPlatform() const { return rider && rider->IsOnMovingPlatform(); }
bool PlayerGlobal::IsDashing() const { return dashPower && dashPower->IsDashing(); }
bool PlayerGlobal::IsSlashing() const { return weaponControl && weaponControl->IsSlashing(); }

bool PlayerGlobal::IsChargingArrow() const {
    return weaponOffhandControl && weaponOffhandControl->IsCharging();
}

bool PlayerGlobal::IsHookshotPullingPlayer() const {
    return weaponOffhandControl && weaponOffhandControl->IsPullingPlayer();
}

bool PlayerGlobal::IsCurrentWeaponHeavy() const {
    return weaponControl && weaponControl->IsWeaponHeavy();
}

SceneObject* PlayerGlobal::GetWeaponBone() const {
    return weaponControl ? weaponControl->weaponBone.get() : nullptr;
}

float PlayerGlobal::GetPlungingDamage() const {
    return weaponControl ? weaponControl->GetPlungingDamage() : 1;
}

bool PlayerGlobal::PressedAction() const {
    return Buttons::Tapped("Action") && !(inputLock && inputLock->IsLocked());
}

// --- What he does

void PlayerGlobal::CancelRoll() {
    if (dashPower) dashPower->CancelRoll();
}
void PlayerGlobal::InvokeRollCooldown() {
    if (dashPower) dashPower->InvokeCooldown();
}
void PlayerGlobal::ForceRoll() { input->ForceDash(); }
void PlayerGlobal::EndRollAnim() {
    if (dashPower) dashPower->ForceEndRoll();
}

void PlayerGlobal::DashSlash(Vec3 dir) {
    if (!weapon()) return;
    weaponControl->SetDirectionVector(dir);
    if (WeaponSwitcher::instance && WeaponSwitcher::instance->IsUpgraded("hookshot"))
        weaponControl->DashSlash();
    else
        weaponControl->LightAttack();
}

void PlayerGlobal::KnockDown() {
    if (dmg) dmg->Stun(object().position());
}
void PlayerGlobal::HealToFull() {
    if (dmg) dmg->HealToFull();
}
void PlayerGlobal::SetMaxHP(int hp) {
    if (dmg) dmg->SetMaxHP(float(hp));
}
void PlayerGlobal::SetInvul(float seconds) {
    if (dmg) dmg->SetInvul(seconds);
}
void PlayerGlobal::SetGodMode(bool value) {
    if (dmg) dmg->SetGodMode(value);
}
void PlayerGlobal::ToggleGodMode() {
    if (dmg) dmg->ToggleGodMode();
}
void PlayerGlobal::ToggleBigDmgMode() {
    if (weapon()) weaponControl->GodModeBigDmg();
}

void PlayerGlobal::CheckUpgrades() {
    if (!Inventory::instance) return;
    if (Inventory::instance->GetItemCount("upgrade_sword") > 0 && weapon())
        weaponControl->SetUpgraded();
    if (weaponOffhandControl) weaponOffhandControl->CheckUpgrades();
    if (dashPower) dashPower->CheckUpgrade();
}

void PlayerGlobal::HeavyEnchantEffect(Vec3 point, float damage, float range) {
    if (weapon()) weaponControl->HeavyEnchantEffect(point, damage, range);
}

void PlayerGlobal::ForceWeaponPosUpdate() {
    if (weapon()) weaponControl->ForceLateUpdate();
}

bool PlayerGlobal::CheckLadderSpawn() { return climber && climber->CheckSpawnOnLadder(); }

void PlayerGlobal::Cutscene_MoveTo(Vec3 pos, Vec3 lookAt, float speed) {
    input->Cutscene_MoveTo(pos, lookAt, speed);
}

void PlayerGlobal::Cutscene_RotateToward(Vec3 lookAt) { input->Cutscene_RotateToward(lookAt); }

// --- How he looks

Animator* PlayerGlobal::GetAnimator() {
    if (!anim) anim = object().getInChildren<Animator>();
    if (!anim && playerVisuals) anim = playerVisuals->getInChildren<Animator>(true);
    return anim.get();
}

void PlayerGlobal::PlayAnim(std::string_view state) {
    if (GetAnimator()) anim->play(state);
}
void PlayerGlobal::PlayAnimTrigger(std::string_view parameter) {
    if (GetAnimator()) anim->setTrigger(parameter);
}
void PlayerGlobal::SetAnimBool(std::string_view parameter, bool value) {
    if (GetAnimator()) anim->setBool(parameter, value);
}
void PlayerGlobal::SetAnimFloat(std::string_view parameter, float value) {
    if (GetAnimator()) anim->setFloat(parameter, value);
}

void PlayerGlobal::ResetAnimationRotation() {
    if (GetAnimator()) anim->object().setLocalRotation(turnAbout(axis::up, 180));
}

void PlayerGlobal::ShowMesh(bool show) {
    if (!playerVisuals) return;
    for (Drawable* mesh : playerVisuals->getAllInChildren<Drawable>()) mesh->setEnabled(show);
}

void PlayerGlobal::UseSilhouette(bool show) {
    if (!playerVisuals) return;
    for (Drawable* mesh : playerVisuals->getAllInChildren<Drawable>()) {
        if (mesh->type().isA(typeOf<ParticleSystem>())) continue;
        logInfo("MESH: ", mesh->object().name);
        mesh->properties.set("_ShowSilhouette", show ? 1.0f : -1.0f);
    }
}

void PlayerGlobal::SetPlayerActive(bool value) {
    object().setOn(value);
    if (playerVisuals) playerVisuals->setOn(value);
}
