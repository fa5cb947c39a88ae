#include "game/examples/weapon_stand.h"

#include "game/weapons/inventory_item.h"
#include "game/weapons/player_equipment.h"

COMPONENT(WeaponStand, ButtonTarget, FIELDS(weaponId))

void WeaponStand::Trigger() {
    ButtonTarget::Trigger();
    InventoryItem* item =
        ItemDatabase::instance ? ItemDatabase::instance->GetItem(weaponId) : nullptr;
    if (!item || !PlayerEquipment::instance) return;
    if (item->itemType == InventoryItem::Type::Enchant)
        PlayerEquipment::instance->SetEnchant(0, item);
    else
        PlayerEquipment::instance->SetRightHandWeapon(weaponId, true);
    Reset();  // it always has another one
}
