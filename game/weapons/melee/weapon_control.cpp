/*
 * Runs the player's melee weapon, from the chosen item to the blow. A choice is remembered and
 * swapped in once the light, heavy and roll attacks are over; the spawned template then supplies
 * the attacks that the other methods call. Buttons start, charge or buffer an attack, but the
 * player's clips decide when its slash shows and when it hits, and those events are routed to the
 * attack they belong to. Late in the frame the models are set on the hand bones or the holster
 * bones.
 */
#include "game/weapons/melee/weapon_control.h"

#include "engine/core/living.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player/charge_dash_power.h"
#include "game/actors/player/dash_power.h"
#include "game/actors/player/input_lock.h"
#include "game/actors/player/ladder_climber.h"
#include "game/actors/player/player_animation.h"
#include "game/actors/player/plunging_attack.h"
#include "game/actors/player_global.h"
#include "game/input_camera/buttons.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory_item.h"
#include "game/weapons/melee/weapon.h"
#include "game/weapons/melee/weapon_attack_references.h"
#include "game/weapons/player_equipment.h"
#include "game/weapons/powers/weapon_offhand_control.h"

COMPONENT(WeaponControl, Component,
          FIELDS(weaponBone, weaponBoneOffhand, weaponBoneHolster, daggerHolsterL, daggerHolsterR,
                 playerVisuals, animationControl, timeBetweenAttacks, maxStamina))

namespace {

bool runs(const Ref<_Weapon>& attack) { return attack && attack->IsAttacking(); }
bool runsOrWaits(const Ref<_Weapon>& attack) {
    return attack && (attack->IsAttacking() || attack->IsBuffered());
}
/// Also after it has hit: until its end a swing moves the player.
bool swings(const Ref<_Weapon>& attack) { return attack && attack->slashTimer > 0; }

}  // namespace

void WeaponControl::onStart() {
    need(*this, dash, inputLock, moveControl, arrow, climber, chargeDash, plungingAttack,
         animationControl);
    stamina = maxStamina;
    if (heavyAttack) heavyAttack->SetSlashDirection();
}

// --- Which weapon

void WeaponControl::SetWeapon(bool right, InventoryItem& item) {
    if (item.itemType != InventoryItem::Type::EquipRightHand) return;
    (right ? weaponRight : weaponRightAlt) = &item;
    // A refusal here loses nothing: weaponRight keeps the item and takeChosenWeapon tries again in
    // later steps. The alternative is just remembered.
    if (right) switchWeapon(item);
}

void WeaponControl::switchWeapon(InventoryItem& item) {
    const bool isSwinging = swings(lightAttack) || swings(heavyAttack) || swings(rollAttack);
    // canDoAction can be true again once a swing has hit, so slashTimer is asked about too:
    // destroying the weapon then would cut off the rest of the player's movement.
    if (!canDoAction() || isSwinging || !item.prefab) return;
    currentWeaponitem = &item;
    weaponPrefab = item.prefab;
    if (currentWeaponReference) {
        currentWeaponReference->setOn(false);  // a blow that waits mustn't begin before it is gone
        currentWeaponReference->destroy();
    }
    spawnWeapon();
}

void WeaponControl::spawnWeapon() {
    currentWeaponReference =
        spawn(weaponPrefab, object().position(), noTurn, &animationControl->object());
    currentWeaponReference->setLocalPosition(Vec3(0));
    // This half turn is what makes the attacks' forward axis point backwards from the player.
    currentWeaponReference->setLocalRotation(turnAbout(axis::up, 180));
    weaponAttacks = currentWeaponReference->get<WeaponAttackReferences>();
    // The light attack is the one a weapon must have; the other three may be missing, hence the
    // tests for them elsewhere.
    lightAttack = weaponAttacks->lightAttack;
    heavyAttack = weaponAttacks->heavyAttack;
    rollAttack = weaponAttacks->rollAttack;
    hookshotAttack = weaponAttacks->hookshotAttack;
    for (_Weapon& attack : living({lightAttack, heavyAttack, rollAttack, hookshotAttack}))
        attack.Initialise(*this);
    if (!plungingAttack) plungingAttack = object().get<PlungingAttack>();
    plungingAttack->impactOffset = weaponAttacks->plungeOffset;
}

/// What was chosen during an attack comes into the hand after it.
void WeaponControl::takeChosenWeapon() {
    // A refused switch leaves currentWeaponitem alone, so the two stay different and the next step
    // tries again.
    if (weaponRight && weaponRight != currentWeaponitem) switchWeapon(*weaponRight);
}

bool WeaponControl::canDoAction() const {
    return !runs(lightAttack) && !runs(heavyAttack) && !NeedToChargeHeavy() && !runs(rollAttack);
}

// This destroys the weapon's root object, so the attacks that came with it must not be used
// afterwards.
void WeaponControl::DropWeapon(Vec3 dir) { weaponAttacks->BecomeRagdoll(dir); }

void WeaponControl::SetUpgraded() { weaponAttacks->SetUpgraded(); }

void WeaponControl::SetWeaponColor(Colour c) {
    for (_Weapon& attack : living({lightAttack, heavyAttack, rollAttack, hookshotAttack}))
        attack.SetColor(c);
    weaponAttacks->SetModelColor(c);
    plungingAttack->color = c;
}

// --- Attacks

void WeaponControl::LightAttack() {
    constexpr float shortEnough = 0.1f;  // a pause in which a press is kept
    lightAttack->SetSlashDirection();
    // Any stamina above zero is enough, whatever the swing costs. A press refused here is kept
    // only if timeBetweenAttacks lies between 0 and 0.1: 0.08 buffers it, 0.25 drops it.
    if (stamina > 0 && !lightAttack->IsCharging() && weaponAttacks->CanFinishSlash())
        lightAttack->Attack(false, true);
    else if (timeBetweenAttacks > 0 && timeBetweenAttacks < shortEnough)
        lightAttack->Buffer();
}

void WeaponControl::HeavyAttackCharge() {
    if (stamina <= 0 || !heavyAttack) return;
    heavyAttack->SetSlashDirection();
    heavyAttack->Charge();
}

void WeaponControl::LightAttackCharge() {
    if (stamina > 0) lightAttack->Charge();
}

void WeaponControl::RollAttack() {
    // Doesn't begin the swing, just leaves it waiting. That is why runsOrWaits counts a buffered
    // attack as well.
    if (rollAttack) rollAttack->Buffer();
}

void WeaponControl::DebufferRollingAttack() {
    if (rollAttack) rollAttack->ClearBuffer();
}

void WeaponControl::DashSlash() {
    if (!hookshotAttack) return;
    // Set before the attack starts, so that the clip's events go to the hookshot attack until
    // Anim_SlashDamage or Cancel clears it.
    hookSlash = true;
    hookshotAttack->ForceSlashInstant();
}

void WeaponControl::Cancel() {
    hookSlash = false;  // its clip won't come any more
    lightAttack->Cancel(true);
    if (heavyAttack) heavyAttack->Cancel(false);
}

void WeaponControl::ClearBuffers() {
    for (_Weapon& attack : living({lightAttack, heavyAttack, rollAttack})) {
        attack.ClearBuffer();
        attack.StopBulletDeflection();
    }
    dash->ClearBuffer();
    inputLock->ClearBuffer();
    if (plungingAttack->IsPlunging()) plungingAttack->Stop();
}

void WeaponControl::SetDirectionVector(Vec3 dir) {
    moveControl->SetLastInput(dir);
    moveControl->SetVelocity(Vec3(0));
    moveControl->UpdateRotation(1, dir, 180);
}

void WeaponControl::RotateToDirection() {
    // A stick pushed less than this keeps the present direction: (0.05, 0, 0.05) has a length of
    // about 0.07 and is ignored.
    constexpr float meant = 0.1f;
    const Vec3 stick = Buttons::LocalAxis3();
    if (glm::length(stick) > meant) SetDirectionVector(stick);
}

void WeaponControl::SetMouseHeavySlash(bool on) {
    if (heavyAttack) heavyAttack->SetMouseHeavySlash(on);
}

void WeaponControl::HeavyEnchantEffect(Vec3 point, float damage, float range) {
    lightAttack->HeavyEnchantEffect(point, damage, range);
}

void WeaponControl::SuccessfulHit(Damageable& target, float damage) {
    if (EnchantController::instance) EnchantController::instance->ActiveAbility(target, damage);
}

void WeaponControl::UseStamina(float amount) {
    // May go below zero: 0.2 less a cost of 1 leaves -0.8, and the tests for stamina above zero
    // then refuse.
    stamina -= amount;
    AttackInProgress();
}

void WeaponControl::GodModeBigDmg() {
    constexpr float big = 10;
    godmode = !godmode;
    // Saved only on the way in, so that switching off puts the old value back: 1 becomes 10, then
    // 1 again. Plunging damage is worked out from the same number and rises with it.
    if (godmode) preGodDmg = lightAttack->baseDamage;
    lightAttack->baseDamage = godmode ? big : preGodDmg;
    logInfo("<color=green>TOGGLE BIGDMG MODE: </color>", godmode);
}

void WeaponControl::onStep() {
    if (staminaTimer > 0) staminaTimer -= Clock::stepTime;
    // Called in every step from the timer's end until the timer is raised again.
    if (staminaTimer <= 0) ResetStamina();
    if (runs(lightAttack)) dash->ClearCooldown();  // a roll may cut it short
    if (Buttons::Tapped("SwitchWeapon") && canDoAction() && PlayerEquipment::instance)
        PlayerEquipment::instance->SwitchWeapon();
    takeChosenWeapon();
}

// --- Questions

std::string WeaponControl::GetCurentWeaponId() const { return currentWeaponitem->id; }
bool WeaponControl::IsWeaponHeavy() const {
    return weaponAttacks && weaponAttacks->walk == WeaponAttackReferences::WalkType::Heavy;
}
bool WeaponControl::LightAttackUsesCharge() const {
    return lightAttack->weaponType == _Weapon::WeaponType::Hammer;
}
bool WeaponControl::NeedToChargeLight() const { return lightAttack->IsCharging(); }
bool WeaponControl::NeedToChargeHeavy() const { return heavyAttack && heavyAttack->IsCharging(); }
bool WeaponControl::IsChargingHeavy() const {
    return heavyAttack && heavyAttack->IsHoldingCharge();
}
bool WeaponControl::IsAttacking() const { return runs(lightAttack); }
bool WeaponControl::IsAnyAttackActive() const { return runs(lightAttack) || runs(heavyAttack); }
bool WeaponControl::IsHeavyAttackActive() const { return runsOrWaits(heavyAttack); }
bool WeaponControl::IsRollingAttackActive() const { return runsOrWaits(rollAttack); }
bool WeaponControl::RollAttackActiveOrBuffered() const { return runsOrWaits(rollAttack); }
bool WeaponControl::IsRollingAttackActiveFrames() const {
    return rollAttack && rollAttack->IsActive();
}
bool WeaponControl::IsSlashing() const { return animationControl->IsSlashing(); }
// By default an attack counts here until its slashTimer ends, even after it can no longer hit, so
// the weapon isn't holstered in mid-swing.
bool WeaponControl::IsStriking() const {
    const auto shows = [](const Ref<_Weapon>& attack) {
        return attack && attack->ShouldShowWeaponInHand();
    };
    return IsSlashing() || shows(lightAttack) || shows(heavyAttack) || shows(rollAttack) ||
           IsChargingHeavy();
}
float WeaponControl::GetPlungingDamage() const { return weaponAttacks->GetPlungingDamage(); }

// --- What the player's clips tell

void WeaponControl::Anim_StartedSlash() { animationControl->SetBool("slashpose", true); }

void WeaponControl::Anim_SlashRecover() { animationControl->SetBool("slashpose", false); }

void WeaponControl::Anim_SlashShowVisuals() {
    const bool isHeavy = !hookSlash && !runsOrWaits(rollAttack) && runs(heavyAttack);
    const Ref<_Weapon> attack = hookSlash ? hookshotAttack : attackOfClip();
    if (!attack) return;
    // A hookshot blow leaves the side as it was, so the alternation goes on where the ordinary
    // swings left it.
    if (!hookSlash && attack->switchDirectionsOnSwing) slashDirection = !slashDirection;
    attack->VisualSlash(!isHeavy);  // the heavy one sounded when it was let go
}

void WeaponControl::Anim_SlashDamage() {
    // The exchange reads and clears hookSlash in one go: this blow uses it up, and later events go
    // through attackOfClip again.
    const Ref<_Weapon> attack = std::exchange(hookSlash, false) ? hookshotAttack : attackOfClip();
    if (attack) attack->checkCollisions();
}

void WeaponControl::Anim_SlashCheckBulletHits() {
    const Ref<_Weapon>& attack = runs(heavyAttack) ? heavyAttack : lightAttack;
    if (attack) attack->CheckBulletCollisions();
}

Ref<_Weapon> WeaponControl::attackOfClip() const {
    // The order settles overlaps: a roll attack that merely waits comes before a heavy one still
    // running. With nothing under way the light attack takes the event.
    if (runsOrWaits(rollAttack)) return rollAttack;
    if (runs(heavyAttack)) return heavyAttack;
    if (hookshotAttack && hookshotAttack->IsActive()) return hookshotAttack;
    return lightAttack;
}

// --- In the hand or in the holster

void WeaponControl::onLateFrame() {
    if (!currentWeaponReference) return;
    constexpr float putBackDelay = 0.05f;
    // A weapon that isn't heavy takes this branch every frame, so it is in the hand only while in
    // use. A heavy one is normally in the hand; when the last reason to holster it ends, it stays
    // away for another 0.05 seconds. At 0.02 a frame, three frames count that down and the fourth
    // takes it in hand.
    if (mustBeHolstered()) {
        singleFrameBuffer = putBackDelay;
    } else if (singleFrameBuffer <= 0) {
        return takeInHand();
    } else {
        countDown(singleFrameBuffer, Clock::frameTime());
    }
    if (isInUse())
        takeInHand();
    else
        holster();
}

void WeaponControl::ForceLateUpdate() { onLateFrame(); }

bool WeaponControl::mustBeHolstered() const {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    // Despite the name, these reasons give way to isInUse: a weapon that strikes is in the hand
    // even so.
    return arrow->IsAiming() || !IsWeaponHeavy() || climber->IsClimbing() ||
           (player && (player->isPickingUpItem || player->IsGettingUp() ||
                       player->tempHolsterWeapon || player->IsInputPausedCutscene() ||
                       player->IsHookshotPullingPlayer() || player->IsFallingInjured()));
}

bool WeaponControl::isInUse() const {
    return IsStriking() || plungingAttack->IsPlunging() || chargeDash->ShowWeapon();
}

void WeaponControl::takeInHand() {
    lightAttack->SetHolstered(false);
    weaponAttacks->UpdateVisuals(weaponBone.get(), weaponBoneOffhand.get());
}

void WeaponControl::holster() {
    if (!weaponBoneHolster) return takeInHand();
    // A pair goes to two holsters, the main model on the right. A single weapon passes the same
    // bone twice, and UpdateVisuals ignores the second for want of an offhand model.
    if (weaponAttacks->IsDualWield())
        weaponAttacks->UpdateVisuals(daggerHolsterR.get(), daggerHolsterL.get());
    else
        weaponAttacks->UpdateVisuals(weaponBoneHolster.get(), weaponBoneHolster.get());
    lightAttack->SetHolstered(true);
}
