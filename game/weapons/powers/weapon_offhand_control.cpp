/*
 * Turns the buttons into calls to the ranged power in the player's other hand, and spawns that
 * power from the chosen item. Each step first updates the ground timer and reads the buttons, then
 * either aims or stops aiming. While he aims he stands still and turns to the stick or the mouse;
 * a held shoot button draws, and without one the power gets a release. The flags from the last
 * step make a shot possible in the very step in which the buttons come up. He can also aim without
 * a power, and then only the crosshair and his stance change.
 */
#include "game/weapons/powers/weapon_offhand_control.h"

#include "engine/input/touch_controls.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player/input_lock.h"
#include "game/actors/player/player_animation.h"
#include "game/actors/player/player_input_control.h"
#include "game/actors/player/player_movement_control.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/player_camera_focus.h"
#include "game/weapons/inventory_item.h"
#include "game/weapons/melee/weapon_control.h"

COMPONENT(WeaponOffhandControl, Component,
          FIELDS(crosshair, weaponBoneOffhand, animationControl, cameraCurve))

void WeaponOffhandControl::onStart() {
    need(*this, groundSensor, inputControl, inputLock, dmg, mainWeaponControl, moveControl,
         animationControl, crosshair);
}

// --- Which power

void WeaponOffhandControl::SetWeapon(InventoryItem& item) {
    if (item.itemType == InventoryItem::Type::EquipLeftHand) switchWeapon(item);
}

void WeaponOffhandControl::switchWeapon(InventoryItem& item) {
    // The old power stays in hand when there is nothing to spawn in its place.
    if (!item.prefab) return;
    // An item that is already in hand is not skipped, so equipping it again gives a freshly
    // spawned power.
    currentWeaponitem = &item;
    if (arrowPower) arrowPower->object().destroy();
    spawnWeapon(item.prefab);
}

void WeaponOffhandControl::spawnWeapon(const Ref<SceneObject>& weaponPrefab) {
    const Ref<SceneObject> made =
        spawn(weaponPrefab, object().position(), noTurn, &animationControl->object());
    made->setLocalPosition(Vec3(0));
    made->setLocalRotation(turnAbout(axis::up, 180));
    arrowPower = made->get<_ArrowPower>();
    if (arrowPower)
        arrowPower->Init(object(), cameraCurve, PlayerCameraFocus::instance.get(),
                         weaponBoneOffhand.get());
}

void WeaponOffhandControl::CheckUpgrades() {
    if (arrowPower) arrowPower->CheckUpgrades();
}

void WeaponOffhandControl::Cancel() {
    if (arrowPower) arrowPower->Cancel();
}

void WeaponOffhandControl::SetColor(Colour c) {
    logInfo("ARR COL: ", c);
    if (arrowPower) arrowPower->SetColor(c);
}

Colour WeaponOffhandControl::GetCurrentWeaponColor() const {
    return arrowPower ? arrowPower->GetColor() : Colour::black;
}

// --- Aiming

namespace {

/// There no finger is left for "LockMoveAim": "Shoot" aims by itself.
bool isOnTouchScreen() {
    return TouchManager::areControlsAlive() &&
           Buttons::GetDeviceClass() == int(DeviceClass::unknown);
}

}  // namespace

void WeaponOffhandControl::onStep() {
    constexpr float longEnough = 0.25f;
    const bool isOnGround = groundSensor->IsOnGround();
    // Time on the ground is saved up and then used up in the air, so a short drop doesn't break
    // the aim: after 0.1 seconds on the ground it lasts about 0.1 in the air, and 0.25 at most.
    onGroundTester = std::clamp(onGroundTester + (isOnGround ? Clock::stepTime : -Clock::stepTime),
                                0.0f, longEnough);
    lockAimHeld = Buttons::Held("LockMoveAim") || (Buttons::Held("Shoot") && isOnTouchScreen());
    mouseShootHeld = Buttons::Held("MouseShoot");
    // The second question is asked only when he may aim, because wantsToAim changes
    // lockAimHeldBuffer and may call HeldNotAiming.
    if (mayAim() && wantsToAim())
        aim();
    else
        stopAiming();
    // Comes after aim(): in the step in which the button is let go, letGo still has to ask about
    // the charge.
    if (arrowPower && !Buttons::Held("Shoot") && !mouseShootHeld) arrowPower->NotCharging();
}

bool WeaponOffhandControl::mayAim() const {
    return (!arrowPower || arrowPower->CanAim()) && !inputControl->IsPaused() &&
           !inputLock->Locked() && onGroundTester > 0 && dmg->IsAlive() &&
           !mainWeaponControl->RollAttackActiveOrBuffered() && !animationControl->IsSlashing();
}

/// Also for one step after "LockMoveAim" was let go, so that who lets go of everything at once
/// still shoots.
bool WeaponOffhandControl::wantsToAim() {
    if (lockAimHeld || lockAimHeldBuffer) {
        // Held in step 1 and let go in step 2: step 2 still finds the buffer true and clears it,
        // step 3 finds both false.
        lockAimHeldBuffer = lockAimHeld;
        return true;
    }
    // mouseShootWasHeld keeps him aiming in the step in which the button comes up, so that letGo
    // can shoot and clear it.
    if (mouseShootHeld || mouseShootWasHeld) return true;
    if (arrowPower && Buttons::Held("Shoot")) arrowPower->HeldNotAiming();
    return false;
}

void WeaponOffhandControl::stopAiming() {
    constexpr float shrinking = 0.3f;  // a step
    // An interrupted mouse draw must not go off once he may aim again.
    mouseShootWasHeld = false;
    showCrosshair(crosshairScale - shrinking);
    if (!arrowPower) return;
    arrowPower->StopAim();
    if (arrowPower->IsCharging()) arrowPower->Cancel();
    if (!lockAimHeld) arrowPower->NotHoldingAim();
}

void WeaponOffhandControl::aim() {
    constexpr float growing = 0.6f;  // of the rest, a step
    // From 0 the scale goes to 0.6, 0.84 and 0.936: quick at first, and never beyond 1.
    showCrosshair(crosshairScale + (1 - crosshairScale) * growing);
    inputControl->SetCanTakeInput(false);
    moveControl->SetVelocity(Vec3(0));
    mainWeaponControl->Anim_SlashRecover();
    turnToAim();
    if (!arrowPower) return;
    if (Buttons::Held("Shoot") || mouseShootHeld)
        arrowPower->Held();
    else
        letGo();
    if (!lockAimHeld) arrowPower->NotHoldingAim();
}

void WeaponOffhandControl::turnToAim() {
    constexpr float meant = 0.1f;  // the stick rests when it is nearer to its middle
    if (mouseShootHeld) mouseShootWasHeld = true;
    Vec3 way = mouseShootWasHeld ? towardsMouse() : Buttons::LocalAxis3();
    // With the stick at rest he keeps his last direction instead of turning to an empty one.
    if (glm::length(way) <= meant) way = moveControl->GetLastInput();
    moveControl->SetLastInput(way);
    moveControl->UpdateRotation(1, way, moveControl->GetRotationOffset());
}

/// At the height of his shots, so that they fly through the place under the mouse.
Vec3 WeaponOffhandControl::towardsMouse() const {
    constexpr float flightHeight = 1;
    return Buttons::GetMouseAxisFromPoint(object().position() + axis::up * flightHeight);
}

// Runs in each aiming step without a shoot button, not only at the end of a draw, so Release is
// also called when nothing is charged.
void WeaponOffhandControl::letGo() {
    arrowPower->Aiming();
    // Asked before Release, which may change the answer.
    if (arrowPower->IsCharging()) moveControl->ReleasedArrow();
    if (std::exchange(mouseShootWasHeld, false))
        arrowPower->Release(towardsMouse());
    else
        arrowPower->Release();
    // With the buffer cleared too, no extra aiming step follows the shot. aim() now also calls
    // NotHoldingAim, even if "LockMoveAim" is still down; the next step reads the button anew.
    clearAiming();
}

void WeaponOffhandControl::showCrosshair(float scale) {
    crosshairScale = std::max(scale, 0.0f);
    crosshair->setOn(crosshairScale > 0);
    crosshair->setLocalScale(Vec3(crosshairScale));
}
