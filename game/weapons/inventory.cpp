/*
 * Keeps the list of what the player owns, while the items and their counts live in the
 * ItemDatabase. The list decides: an item that isn't in it counts as none, whatever its stackCount
 * says. When a record has been read, the defaults are laid down first and the recorded counts set
 * over them. Adding, consuming and changing currency write the new count to the save data. The
 * static getters at the end turn the levels of the stat items into factors.
 */
#include "game/weapons/inventory.h"

#include "engine/core/living.h"
#include "game/core/game_save.h"
#include "game/core/globals.h"
#include "game/ui/hud/ui_count.h"

COMPONENT(Inventory, Component)

namespace {

constexpr float counterShowTime = 3;

// Stays quiet about a missing item, where GetItemCount logs it, because onStep asks on each step.
int ownedCount(const Inventory& inventory, std::string_view id) {
    const InventoryItem* item = inventory.GetItem(id);
    return item ? item->stackCount : 0;
}

/// As far as it is felt. A record may hold any number; with a dexterity of 18 a blow would be over before
/// it strikes, and its end would never be heard of.
int statLevel(std::string_view id) {
    constexpr int mostFelt = 10;  // twice what the banker sells
    return Inventory::instance ? std::clamp(ownedCount(*Inventory::instance, id), 0, mostFelt) : 0;
}

/// The bonus that the levels of a stat add up to.
float statBonus(std::string_view id, float Globals::*perLevel) {
    return Globals::instance ? (*Globals::instance).*perLevel * float(statLevel(id)) : 0;
}

}  // namespace

void Inventory::onCreate() {
    instance = this;
    GameSave::wasRead.join(this, [this](const GameSave::GameSaveData& record) {
        LoadDefaultValues();
        // SetItemCount replaces the defaults and writes nothing back to the save data. Keys that
        // name no item are only logged, since the save data holds other counters too.
        for (const auto& [id, value] : record.intKeys) {
            if (!ItemDatabase::instance)
                logInfo("INVENTORY FAIL: ItemDatabase.instance ");
            else if (!ItemDatabase::instance->GetItem(id))
                logInfo("Inventory loading int keys: ", id, " is not a valid inventory item");
            else
                SetItemCount(id, std::max(value, 0));  // a damaged record may name less than none
        }
    });
}

void Inventory::onStart() { LoadDefaultValues(); }

void Inventory::onStep() {
    // Comparing on each step spares those who change a count from telling the display.
    if (uiSeedCount && uiSeedCount->GetValue() != GetSeedCount())
        uiSeedCount->UpdateCount(GetSeedCount(), counterShowTime);
    if (uiSoulCount && uiSoulCount->GetValue() != GetSoulCount())
        uiSoulCount->UpdateCount(GetSoulCount(), counterShowTime);
}

void Inventory::AddItem(std::string_view id, int quantity, bool) {
    InventoryItem* item = ItemDatabase::instance ? ItemDatabase::instance->GetItem(id) : nullptr;
    if (!item) return logInfo("ERROR: ITEM [", id, "] NOT FOUND");
    AddItem(*item, quantity);
}

void Inventory::AddItem(InventoryItem& item, int quantity) {
    // An item that isn't owned may still carry an old count, so its count is replaced and not
    // added to. An owned one with 3 that gets 2 more has 5.
    if (GetItem(item.id)) {
        item.stackCount += quantity;
    } else {
        item.stackCount = quantity;
        itemList.push_back(&item);
    }
    item.unlocked = true;
    GameSave::GetSaveData()->SetCountKey(item.id, item.stackCount);
}

// Unlike AddItem, this also has the game saved. An item that is used up leaves the list only with
// canRemove; otherwise GetItem still finds it.
void Inventory::ConsumeItem(InventoryItem& item, int count, bool canRemove) {
    item.stackCount -= count;
    if (item.stackCount <= 0 && canRemove) RemoveItem(item);
    GameSave::GetSaveData()->SetCountKey(item.id, item.stackCount);
    GameSave::SaveGameState();
}

void Inventory::ConsumeItem(std::string_view id, int count, bool canRemove) {
    if (InventoryItem* item = GetItem(id)) ConsumeItem(*item, count, canRemove);
}

void Inventory::RemoveItem(InventoryItem& item) {
    std::erase(itemList, &item);
    GameSave::GetSaveData()->SetCountKey(item.id, item.stackCount);
}

void Inventory::ConsumeSeeds(int count) {
    if (instance) instance->ConsumeItem("seed", count, true);
}

void Inventory::changeCurrencyCount(int delta) {
    if (!instance) return;
    // A record without souls comes back without a purse.
    if (!instance->GetItem("currency")) instance->AddItem("currency", 0);
    InventoryItem* currency = instance->GetItem("currency");
    // Still missing if the database has no such item, as AddItem then only logs.
    if (!currency) return;
    currency->stackCount += delta;
    GameSave::GetSaveData()->SetCountKey(currency->id, currency->stackCount);
}

// Sets the count outright instead of adding to it, and looks in the database, so that an item not
// yet owned joins the list.
void Inventory::SetItemCount(std::string_view id, int count) {
    InventoryItem* item = ItemDatabase::instance ? ItemDatabase::instance->GetItem(id) : nullptr;
    if (!item) return;
    item->stackCount = count;
    if (!GetItem(id)) itemList.push_back(item);
    item->unlocked = true;
}

InventoryItem* Inventory::GetItem(std::string_view id) const {
    for (InventoryItem& item : living(itemList))
        if (item.id == id) return &item;
    return nullptr;
}

int Inventory::GetItemCount(std::string_view id) const {
    if (const InventoryItem* item = GetItem(id)) return item->stackCount;
    logInfo("Cant find item: ", id);
    return 0;
}

std::vector<InventoryItem*> Inventory::GetItemsOfType(InventoryItem::Type type) const {
    std::vector<InventoryItem*> found;
    for (InventoryItem& item : living(itemList))
        if (item.itemType == type) found.push_back(&item);
    return found;
}

int Inventory::GetSeedCount() const { return ownedCount(*this, "seed"); }
int Inventory::GetSoulCount() const { return ownedCount(*this, "currency"); }

// The counters go by other names than the items they show, which are "seed" and "currency".
void Inventory::SetUiCounter(std::string_view id, UICount* counter) {
    if (id == "seeds") uiSeedCount = counter;
    if (id == "souls") uiSoulCount = counter;
}

void Inventory::LoadDefaultValues() {
    // With the list empty, AddItem takes each quantity as the whole count, which clears what an
    // earlier game left in these items. Those with 0 still join the list, so that GetItem finds
    // them.
    itemList.clear();
    AddItem("sword", 1);
    for (const char* id :
         {"upgrade_sword", "upgrade_roll", "upgrade_arrow", "upgrade_bomb", "upgrade_fire",
          "upgrade_hook", "currency", "truth_keys", "heart_shard", "arrow_shard", "stat_melee",
          "stat_dexterity", "stat_haste", "stat_magic"})
        AddItem(id, 0);
    showCounts();
}

void Inventory::Load() {
    logInfo("Inventory Load");
    itemList.clear();
    if (ItemDatabase::instance)
        for (const Ref<InventoryItem>& item : ItemDatabase::instance->data) {
            item->stackCount = GameSave::GetSaveData()->GetCountKey(item->id);
            // Items with none are left out here, whereas LoadDefaultValues lists some with a count
            // of 0.
            if (item->stackCount > 0) itemList.push_back(item);
        }
    showCounts();
}

void Inventory::showCounts() {
    if (uiSeedCount) uiSeedCount->UpdateCount(GetSeedCount(), counterShowTime);
    if (uiSoulCount) uiSoulCount->UpdateCount(GetSoulCount(), counterShowTime);
}

// A table of costs comes before the formula of base and increase. With costs of 100, 200 and 300,
// level 1 costs 200, level 7 repeats the last 300, and a negative level costs 100. By formula, a
// base of 100 and an increase of 50 make level 3 cost 250.
int Inventory::GetCostPerLevel(int level) {
    if (!Globals::instance) return Globals::usualBaseCost + level * Globals::usualIncrease;
    const Globals& tuning = *Globals::instance;
    const std::vector<int>& costs = tuning.upgradeCostPerLevel;
    if (costs.empty()) return tuning.baseUpgradeCost + level * tuning.upgradeIncreasePerLevel;
    const int last = int(costs.size()) - 1;
    if (level > last) {
        logInfo(last, " - Cost (repeat last): ", costs.back());
        return costs.back();
    }
    const int cost = costs[std::size_t(std::max(level, 0))];
    logInfo(level, " - Cost: ", cost);
    return cost;
}

float Inventory::GetMeleeDamageModifier() {
    return 1 + statBonus("stat_melee", &Globals::meleeDamagePerUpgrade);
}
float Inventory::GetMeleeRangeModifier() {
    return 1 + statBonus("stat_melee", &Globals::meleeRangePerUpgrade);
}
float Inventory::GetMagicDamageModifier() {
    return 1 + statBonus("stat_magic", &Globals::rangedDamagePerUpgrade);
}
float Inventory::GetSpeedModifier() {
    return 1 + statBonus("stat_haste", &Globals::speedPerUpgrade);
}
float Inventory::GetRollSpeedModifier() {
    return 1 + statBonus("stat_haste", &Globals::rollSpeedPerUpgrade);
}
float Inventory::GetDexterityModifier() {
    // Falls as the level rises, unlike the other factors: at 0.05 per level, level 4 gives 0.8.
    // The cap in statLevel limits how far it can drop.
    return 1 - statBonus("stat_dexterity", &Globals::hastePerUpgrade);
}
float Inventory::GetDexterityLevel() { return float(statLevel("stat_dexterity")); }
int Inventory::GetPlayerLevel() {
    // Starts at 1 without any upgrades. As statLevel stops each of the four at 10, the result
    // can't exceed 41.
    return 1 + statLevel("stat_haste") + statLevel("stat_melee") + statLevel("stat_magic") +
           statLevel("stat_dexterity");
}
