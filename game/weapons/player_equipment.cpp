#include "game/weapons/player_equipment.h"

#include "game/core/game_save.h"
#include "game/input_camera/gamepad_light_color_control.h"
#include "game/weapons/inventory_item.h"
#include "game/weapons/melee/weapon_control.h"
#include "game/weapons/powers/weapon_offhand_control.h"

COMPONENT(PlayerEquipment, Component)

namespace {

constexpr const char *firstWeapon = "sword", *firstPower = "arrow";

InventoryItem* itemOf(std::string_view id) {
    return ItemDatabase::instance ? ItemDatabase::instance->GetItem(id) : nullptr;
}

}  // namespace

void PlayerEquipment::onCreate() { instance = this; }

void PlayerEquipment::onStart() {
    if (!rightHandItem) SetRightHandWeapon(firstWeapon, false);
    if (!leftHandItem) SetLeftHandWeapon(firstPower, false, false);
}

void PlayerEquipment::SetRightHandWeapon(std::string_view weaponId, bool save) {
    InventoryItem* item = itemOf(weaponId);
    if (!item) return logInfo("SetWeapon NULL: ", weaponId);
    rightHandItem = item;
    if (auto* hand = object().get<WeaponControl>()) hand->SetWeapon(true, *item);
    logInfo("SetWeapon ID: ", weaponId);
    GamepadLightColorControl::SetWeapon(weaponId);
    if (save) GameSave::GetSaveData()->weaponId = item->id;
}

void PlayerEquipment::SetLeftHandWeapon(std::string_view weaponId, bool /*secondary*/, bool save) {
    InventoryItem* item = itemOf(weaponId);
    if (!item) return logInfo("SetArrow NULL ID: ", weaponId);
    leftHandItem = item;
    logInfo("SetArrow ID: ", weaponId);
    if (auto* hand = object().get<WeaponOffhandControl>()) hand->SetWeapon(*item);
    if (save) GameSave::GetSaveData()->arrowId = item->id;
}

void PlayerEquipment::LoadWeaponChoices() {
    if (!GameSave::currentSave) return;
    const std::string weapon = GameSave::currentSave->GetWeaponId(),
                      power = GameSave::GetSaveData()->arrowId;
    logInfo("GAMESAVE Load weapon choices: ", weapon);
    SetRightHandWeapon(weapon.empty() ? firstWeapon : weapon, true);
    SetLeftHandWeapon(power.empty() ? firstPower : power, false, true);
}

Colour PlayerEquipment::GetArrowColor() const {
    const auto* hand = object().get<WeaponOffhandControl>();
    return hand ? hand->GetCurrentWeaponColor() : Colour::black;
}
