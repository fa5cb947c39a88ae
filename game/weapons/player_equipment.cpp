#include "game/weapons/player_equipment.h"

#include "game/core/game_save.h"

COMPONENT(PlayerEquipment, Component)

namespace {

InventoryItem* itemOf(std::string_view id) {
    return ItemDatabase::instance ? ItemDatabase::instance->GetItem(id) : nullptr;
}

}  // namespace

void PlayerEquipment::onCreate() { instance = this; }

void PlayerEquipment::SetRightHandWeapon(std::string_view weaponId, bool save) {
    InventoryItem* item = itemOf(weaponId);
    if (!item) return logInfo("SetWeapon NULL: ", weaponId);
    rightHandItem = item;
    logInfo("SetWeapon ID: ", weaponId);
    if (save) GameSave::GetSaveData()->weaponId = item->id;
}

void PlayerEquipment::SetLeftHandWeapon(std::string_view weaponId, bool /*secondary*/, bool save) {
    InventoryItem* item = itemOf(weaponId);
    if (!item) return logInfo("SetArrow NULL ID: ", weaponId);
    leftHandItem = item;
    logInfo("SetArrow ID: ", weaponId);
    if (save) GameSave::GetSaveData()->arrowId = item->id;
}
