/*
 * Keeps two lists in step, the spawned enchantments and their item ids, in which one index means
 * one slot. The ids are static and mirrored in the save record, so a new player can spawn his
 * enchantments from them again. Changes go through SetEnchant, which swaps the object, records the
 * ids and works out the health bonus. The questions of the fight run over the spawned objects:
 * numbers pass from one to the next, and for yes or no a single voice is enough.
 */
#include "game/weapons/enchants/enchant_controller.h"

#include "engine/core/living.h"
#include "game/actors/player/damageable_player.h"
#include "game/core/game_save.h"
#include "game/weapons/enchants/enchant.h"
#include "game/weapons/inventory_item.h"

COMPONENT(EnchantController, Component, FIELDS(maxEnchants))

// --- What he wears

void EnchantController::onStart() {
    // The ids must be complete before the first SetEnchant, which writes all of them back and
    // would record those still missing as not worn.
    readRecord();
    enchants.resize(std::size_t(std::max(maxEnchants, 0)));
    for (int slot = 0; slot < maxEnchants; ++slot)
        if (InventoryItem* item = GetItem(slot)) SetEnchant(slot, item);
}

// Clears the slot before anything else, so an item without a prefab leaves it free just as none
// does. The bonus is summed anew over all slots: modifiers of 2 and -1 give 1, and without the
// first -1.
void EnchantController::SetEnchant(int slot, InventoryItem* item) {
    if (item) logInfo("Set Enchant [slot:", slot, "]:- ", item->prefab ? item->prefab->name : "");
    if (slot < 0 || slot >= int(std::min(enchants.size(), enchantIds.size()))) return;
    Ref<_Enchant>& worn = enchants[std::size_t(slot)];
    if (worn) worn->object().destroy();
    worn = nullptr;
    const bool isWearable = item && item->prefab;
    if (isWearable) worn = spawn(item->prefab, &object())->get<_Enchant>();
    if (worn) worn->SetItem(item);
    enchantIds[std::size_t(slot)] = isWearable ? item->id : "";
    writeRecord();

    int bonus = 0;
    for (const Ref<_Enchant>& one : enchants) bonus += one ? one->hpModifier : 0;
    logInfo("Calculated HP Buff: ", bonus);
    if (auto* player = object().get<DamageablePlayer>()) player->SetHealthBonus(bonus);
}

/// The free slots are behind the others.
void EnchantController::moveUp(std::size_t emptied) {
    // Objects and ids must turn alike, or a slot would name another item than it has spawned. With
    // slot 1 emptied, A - B C becomes A B C -.
    const auto oneUp = [=](auto& slots, std::size_t count) {
        std::rotate(slots.begin() + emptied, slots.begin() + emptied + 1, slots.begin() + count);
    };
    const std::size_t count = std::min(enchants.size(), enchantIds.size());
    oneUp(enchants, count);
    oneUp(enchantIds, count);
}

bool EnchantController::HasFreeSlot() const {
    const std::size_t count = std::min(enchants.size(), enchantIds.size());
    return std::find(enchants.begin(), enchants.begin() + count, nullptr) !=
           enchants.begin() + count;
}

// When all slots are taken, the first turns to the end and is overwritten there: with A B C D
// worn, a new E leaves B C D E.
void EnchantController::PutOn(InventoryItem& item) {
    const std::size_t count = std::min(enchants.size(), enchantIds.size());
    if (count == 0) return;
    if (!HasFreeSlot()) moveUp(0);
    // The search leaves out the last slot, so finding nothing yields just that one, be it free or
    // due to be replaced.
    const auto free = std::find(enchants.begin(), enchants.begin() + count - 1, nullptr);
    SetEnchant(int(free - enchants.begin()), &item);
}

void EnchantController::TakeOff(std::string_view id) {
    const auto worn = std::find(enchantIds.begin(), enchantIds.end(), id);
    if (worn == enchantIds.end()) return;
    const auto slot = std::size_t(worn - enchantIds.begin());
    SetEnchant(int(slot), nullptr);
    moveUp(slot);
    // SetEnchant recorded the slots as they were before the move; those behind the gap have come
    // forward by one since.
    writeRecord();
}

// --- In the save record: a counter for each, its slot counted from 1

namespace {

std::string wornKey(const InventoryItem& item) { return "worn_" + item.id; }

std::vector<InventoryItem*> allEnchants() {
    std::vector<InventoryItem*> found;
    if (ItemDatabase::instance)
        for (InventoryItem& item : living(ItemDatabase::instance->data))
            if (item.itemType == InventoryItem::Type::Enchant) found.push_back(&item);
    return found;
}

}  // namespace

// A counter of 3 means slot 2; 0 means not worn, becomes -1 and is passed over. The ids are
// emptied first because they are static and may still hold those of an earlier game.
void EnchantController::readRecord() {
    const std::shared_ptr<GameSave> save = GameSave::currentSave;
    if (!save) return;
    enchantIds = {};
    for (const InventoryItem* item : allEnchants()) {
        const int slot = save->GetCountKey(wornKey(*item)) - 1;
        if (slot >= 0 && slot < int(enchantIds.size())) enchantIds[std::size_t(slot)] = item->id;
    }
}

void EnchantController::writeRecord() {
    const std::shared_ptr<GameSave> save = GameSave::currentSave;
    if (!save) return;
    // Covers the whole database and not just what is worn, so that an enchantment taken off gets
    // its 0.
    for (const InventoryItem* item : allEnchants()) {
        const auto worn = std::find(enchantIds.begin(), enchantIds.end(), item->id);
        const int slot = worn == enchantIds.end() ? 0 : int(worn - enchantIds.begin()) + 1;
        if (save->GetCountKey(wornKey(*item)) != slot) save->SetCountKey(wornKey(*item), slot);
    }
}

// --- What he wears where

_Enchant* EnchantController::GetEnchant(int slot) const {
    return slot >= 0 && slot < int(enchants.size()) ? enchants[std::size_t(slot)].get() : nullptr;
}

InventoryItem* EnchantController::GetItem(int slot) const {
    if (slot < 0 || slot >= int(enchantIds.size()) || !ItemDatabase::instance) return nullptr;
    return ItemDatabase::instance->GetItem(enchantIds[std::size_t(slot)]);
}

bool EnchantController::HasEnchantEquipped(std::string_view id) {
    return std::find(enchantIds.begin(), enchantIds.end(), id) != enchantIds.end();
}

// --- What they do

void EnchantController::ActiveAbility(Damageable& target, float damage) {
    // An effect may destroy the target; the reference is then empty and the other effects are
    // skipped. The loop runs over a copy, so that a change of the slots can't disturb it.
    const Ref<Damageable> still = &target;
    for (_Enchant& one : living(std::vector(enchants)))
        if (still) one.ActiveAbility(target, damage);
}

void EnchantController::ActiveArrowAbility(Vec3 point, Vec3 oldVelocity) {
    for (_Enchant& one : living(std::vector(enchants))) one.ActiveArrowAbility(point, oldVelocity);
}

namespace {

using Enchants = std::vector<Ref<_Enchant>>;

template <auto Modifier>
float passThrough(const Enchants& enchants, float value) {
    for (_Enchant& one : living(enchants)) value = (one.*Modifier)(value);
    return value;
}

template <class Question>
bool anySays(const Enchants& enchants, Question question) {
    return std::any_of(enchants.begin(), enchants.end(),
                       [&](const Ref<_Enchant>& one) { return one && question(*one); });
}

}  // namespace

float EnchantController::DamageModifier(float value) const {
    return passThrough<&_Enchant::DamageModifier>(enchants, value);
}
float EnchantController::ArrowDamageModifier(float value) const {
    return passThrough<&_Enchant::ArrowDamageModifier>(enchants, value);
}
float EnchantController::BombDamageModifier(float value) const {
    return passThrough<&_Enchant::BombDamageModifier>(enchants, value);
}
float EnchantController::MovementSpeedModifier(float value) const {
    return passThrough<&_Enchant::MovementSpeedModifier>(enchants, value);
}
float EnchantController::EnemyVisionDistanceModifier(float value) const {
    return passThrough<&_Enchant::EnemyVisionDistanceModifier>(enchants, value);
}

float EnchantController::ArrowChargeTime(float seconds) const {
    for (_Enchant& one : living(enchants)) seconds *= one.arrowChargeTimeMultiplier;
    return seconds;
}

bool EnchantController::CanGetKnockedOver(DamageType type) const {
    // Asked the other way round, because one enchantment that keeps him on his feet outweighs all
    // that don't.
    return !anySays(enchants, [=](const _Enchant& one) { return !one.CanGetKnockedOver(type); });
}
bool EnchantController::ImmuneTo(DamageType type) const {
    return anySays(enchants, [=](const _Enchant& one) { return one.ImmuneTo(type); });
}
bool EnchantController::Lightfoot() const {
    return anySays(enchants, [](const _Enchant& one) { return one.Lightfoot(); });
}
bool EnchantController::ForcePlantGrow() const {
    return anySays(enchants, [](const _Enchant& one) { return one.ForcePlantGrow(); });
}

EnchantController::DamageType EnchantController::GetMeleeDamageType(DamageType type) const {
    // The first type other than Standard wins, since it ends the condition for the slots behind
    // it. An attack that brings its own type keeps it.
    for (const Ref<_Enchant>& one : enchants)
        if (type == DamageType::Standard && one) type = one->damageType;
    return type;
}

EnchantController::DamageType EnchantController::GetArrowDamageType(DamageType type) const {
    if (type != DamageType::Standard && type != DamageType::Arrow) return type;
    for (_Enchant& one : living(enchants))
        if (one.damageType != DamageType::Standard) return one.arrowDamageType;
    return type;
}
