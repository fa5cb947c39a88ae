#pragma once
#include "engine/engine.h"
#include "game/weapons/inventory_item.h"

class UICount;

/// What the player owns. Counts have no floor and no ceiling.
class Inventory : public Component {
public:
    static inline Ref<Inventory> instance;

    std::vector<Ref<InventoryItem>> itemList;  // in the order in which they were first added
    Ref<UICount> uiSeedCount;
    Ref<UICount> uiSoulCount;

    void AddItem(std::string_view id, int quantity, bool save = false);
    void AddItem(InventoryItem& item, int quantity);
    /// Takes `count` away and writes the save record to its slot.
    void ConsumeItem(InventoryItem& item, int count, bool canRemove);
    void ConsumeItem(std::string_view id, int count, bool canRemove);
    void RemoveItem(InventoryItem& item);
    static void ConsumeSeeds(int count);
    static void ConsumeSouls(int count) { changeCurrencyCount(-count); }
    static void GainSoul(int count) { changeCurrencyCount(count); }
    static void changeCurrencyCount(int delta);
    /// From a save record: owns the item even with none of it, and leaves the record alone.
    void SetItemCount(std::string_view id, int count);

    InventoryItem* GetItem(std::string_view id) const;
    int GetItemCount(std::string_view id) const;
    std::vector<InventoryItem*> GetItemsOfType(InventoryItem::Type type) const;
    int GetSeedCount() const;
    int GetSoulCount() const;
    void SetUiCounter(std::string_view id, UICount* counter);

    /// What a new game owns.
    void LoadDefaultValues();
    /// Everything anew from the current save record.
    void Load();

    /// The cost of the next level of a stat.
    static int GetCostPerLevel(int level);
    // What the bought stat levels do. All are neutral without an inventory.
    static float GetMeleeDamageModifier();
    static float GetMeleeRangeModifier();
    static float GetMagicDamageModifier();
    static float GetSpeedModifier();
    static float GetRollSpeedModifier();
    static float GetDexterityModifier();  // a factor on times
    static float GetDexterityLevel();
    static int GetPlayerLevel();

    void onCreate() override;
    void onStart() override;
    void onStep() override;

private:
    void showCounts();
};
