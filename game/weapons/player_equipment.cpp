/*
 * Keeps which item is in which slot and passes each choice on to the component that wields it. The
 * setters look an id up in the item database, fill the slot through SetWeapon and, if asked, write
 * the choice to the current save. Choices come back either from a save record that was just read
 * or through LoadWeaponChoices, and onStart fills whatever hand is still empty. Enchantments are
 * not kept here but in EnchantController.
 */
#include "game/weapons/player_equipment.h"

#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/gamepad_light_color_control.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory_item.h"
#include "game/weapons/melee/weapon_control.h"
#include "game/weapons/powers/weapon_offhand_control.h"

COMPONENT(PlayerEquipment, Component)

namespace {

constexpr const char *firstWeapon = "sword", *firstPower = "arrow";

InventoryItem* itemOf(std::string_view id) {
    return ItemDatabase::instance ? ItemDatabase::instance->GetItem(id) : nullptr;
}

bool isOwned(std::string_view id) {
    const InventoryItem* item = itemOf(id);
    return item && item->stackCount > 0;
}

std::vector<InventoryItem*> weapons() {
    constexpr auto kind = InventoryItem::Type::EquipRightHand;
    return ItemDatabase::instance ? ItemDatabase::instance->GetItemsOfType(kind, true)
                                  : std::vector<InventoryItem*>();
}

std::string secondKey(const InventoryItem& item) { return "second_" + item.id; }

}  // namespace

void PlayerEquipment::onCreate() {
    instance = this;
    GameSave::gathering.join(this, [this](GameSave::GameSaveData& record) {
        // An empty hand leaves the record's entry as it was.
        if (const InventoryItem* weapon = GetRightHandWeapon()) record.weapon = weapon->id;
        if (const InventoryItem* power = GetLeftHandWeapon()) record.arrows = power->id;
    });
    // After the inventory, which is there before any player.
    GameSave::wasRead.join(this, [this](const GameSave::GameSaveData& record) {
        // An id that is unknown, or of which he has none, is passed over, and the hand keeps what
        // it had.
        if (isOwned(record.weapon)) SetRightHandWeapon(record.weapon, true);
        if (isOwned(record.arrows)) SetLeftHandWeapon(record.arrows, false, true);
    });
}

void PlayerEquipment::onStart() {
    // These defaults are not written to the save, so they don't replace a choice stored there.
    if (!GetRightHandWeapon()) SetRightHandWeapon(firstWeapon, false);
    if (!GetLeftHandWeapon()) SetLeftHandWeapon(firstPower, false, false);
}

InventoryItem* PlayerEquipment::held(PlayerEquipSlot slot) const {
    const auto found = equipmentList.find(slot);
    return found == equipmentList.end() ? nullptr : found->second.get();
}

InventoryItem* PlayerEquipment::GetItemInSlot(PlayerEquipSlot slot) const {
    logInfo("GetItemInSlot: ", enumName(slot));
    if (slot < PlayerEquipSlot::Enchant1) return held(slot);
    const EnchantController* enchants = EnchantController::instance.get();
    // Relies on the order of the enum: the enchantment slots come last and in sequence, so
    // Enchant3 becomes index 2. A slot put between or after them would shift or extend the
    // indices.
    return enchants ? enchants->GetItem(int(slot) - int(PlayerEquipSlot::Enchant1)) : nullptr;
}

void PlayerEquipment::SetWeapon(PlayerEquipSlot slot, InventoryItem& item) {
    equipmentList[slot] = &item;
    // The item's type picks the component, and the slot only tells WeaponControl which of its two
    // right-hand places is meant: true for RightHand, false for RightHandAlt.
    if (item.itemType == InventoryItem::Type::EquipLeftHand) {
        if (auto* hand = object().get<WeaponOffhandControl>()) hand->SetWeapon(item);
    } else if (auto* hand = object().get<WeaponControl>()) {
        hand->SetWeapon(slot == PlayerEquipSlot::RightHand, item);
    }
}

void PlayerEquipment::SetRightHandWeapon(std::string_view weaponId, bool save) {
    InventoryItem* item = itemOf(weaponId);
    // An unknown id changes nothing, neither the hand nor the save.
    if (!item) return logInfo("SetWeapon NULL: ", weaponId);
    SetWeapon(PlayerEquipSlot::RightHand, *item);
    logInfo("SetWeapon ID: ", weaponId);
    GamepadLightColorControl::SetWeapon(weaponId);
    if (save) GameSave::GetSaveData()->weaponId = item->id;
}

void PlayerEquipment::SetSecondWeapon(InventoryItem& item) {
    SetWeapon(PlayerEquipSlot::RightHandAlt, item);
    // Writes a key for every weapon in the list, true for the new second one and false for the
    // others, so that the previous choice doesn't come back on loading.
    if (const auto& save = GameSave::currentSave; save)
        for (const InventoryItem* one : weapons()) save->SetCountKey(secondKey(*one), one == &item);
}

void PlayerEquipment::SwitchWeapon() {
    // Both are fetched before anything changes, since SetSecondWeapon overwrites the slot that the
    // new first weapon comes from. With either slot empty there is nothing to exchange.
    InventoryItem *first = GetRightHandWeapon(), *second = GetSecondWeapon();
    if (!first || !second) return;
    SetSecondWeapon(*first);
    SetRightHandWeapon(second->id, true);
    SoundEngine::Event("WeaponEquip", &object());
}

void PlayerEquipment::SetLeftHandWeapon(std::string_view weaponId, bool /*secondary*/, bool save) {
    InventoryItem* item = itemOf(weaponId);
    if (!item) return logInfo("SetArrow NULL ID: ", weaponId);
    logInfo("SetArrow ID: ", weaponId);
    logInfo("SET LEFT/OFFHAND HAND WEAPON: ", item->id);
    SetWeapon(PlayerEquipSlot::LeftHand, *item);
    if (save) GameSave::GetSaveData()->arrowId = item->id;
}

void PlayerEquipment::SetEnchant(int slotId, InventoryItem* enchantItem) {
    logInfo("SET ENCHANT: ", enchantItem ? enchantItem->id : "");
    if (EnchantController::instance) EnchantController::instance->SetEnchant(slotId, enchantItem);
}

void PlayerEquipment::LoadWeaponChoices() {
    if (!GameSave::currentSave) return;
    const std::string weapon = GameSave::currentSave->GetWeaponId(),
                      power = GameSave::GetSaveData()->arrowId;
    logInfo("GAMESAVE Load weapon choices: ", weapon);
    // Where the save names no weapon, the default is taken and stored, so the save then names one.
    SetRightHandWeapon(weapon.empty() ? firstWeapon : weapon, true);
    SetLeftHandWeapon(power.empty() ? firstPower : power, false, true);
    for (InventoryItem* one : weapons())
        if (GameSave::currentSave->GetCountKey(secondKey(*one)) > 0)
            SetWeapon(PlayerEquipSlot::RightHandAlt, *one);
}

Colour PlayerEquipment::GetArrowColor() const {
    const auto* hand = object().get<WeaponOffhandControl>();
    return hand ? hand->GetCurrentWeaponColor() : Colour::black;
}
