/*
 * Hands out equipment when triggered and resets itself to be used again. WeaponStand fills the
 * right hand and sees to it that the inventory has the weapon; PowerStand unlocks its power and
 * then puts it into the left hand.
 */
#include "game/examples/weapon_stand.h"

#include "game/weapons/inventory.h"
#include "game/weapons/player_equipment.h"
#include "game/weapons/weapon_switcher.h"

COMPONENT(WeaponStand, ButtonTarget, FIELDS(weaponId, onlyFound))
COMPONENT(PowerStand, ButtonTarget, FIELDS(powerId))

void WeaponStand::onStart() {
    const auto& inventory = Inventory::instance;
    // Looked up once, at the start. Only the children go off; the stand itself stays on.
    if (onlyFound && inventory && !inventory->GetItem(weaponId))
        for (SceneObject& part : object().children()) part.setOn(false);
}

void WeaponStand::Trigger() {
    ButtonTarget::Trigger();
    // Added only when missing, so taking it again doesn't pile up copies.
    if (const auto& inventory = Inventory::instance; inventory && !inventory->GetItem(weaponId))
        inventory->AddItem(weaponId, 1);
    if (PlayerEquipment::instance) PlayerEquipment::instance->SetRightHandWeapon(weaponId, true);
    Reset();  // it always has another one
}

void PowerStand::Trigger() {
    ButtonTarget::Trigger();
    if (WeaponSwitcher::instance) WeaponSwitcher::instance->Unlock(powerId);
    if (PlayerEquipment::instance)
        PlayerEquipment::instance->SetLeftHandWeapon(powerId, false, true);
    Reset();
}
