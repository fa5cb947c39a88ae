/*
 * Checks the inventory against the save that mirrors it. Adding or consuming changes the item's
 * stack and the count under the same id in the save, and Load goes the other way. The last tests
 * follow the counts into the display and into the costs and modifiers of stat levels.
 */
#include <gtest/gtest.h>

#include "game/core/game_save.h"
#include "game/core/globals.h"
#include "game/ui/hud/ui_count.h"
#include "game/weapons/inventory.h"
#include "tests/game/core/memory_store.h"

namespace {

class Items : public testing::Test {
protected:
    Items() {
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        // The database comes before the inventory, which looks up its items there, and the save
        // before both. The step lets them start.
        spawn(templates::find("item_database"));
        world.make<Inventory>();
        world.steps(1);
    }
    int recorded(const char* id) const { return GameSave::currentSave->GetCountKey(id); }
    /// None when the hero doesn't own it.
    std::optional<int> owned(const char* id) const {
        const InventoryItem* item = inventory->GetItem(id);
        return item ? std::optional(item->stackCount) : std::nullopt;
    }

    MemoryStore store;
    TestWorld world;
    // Refers to the static itself, so it shows the inventory that the constructor makes later.
    const Ref<Inventory>& inventory = Inventory::instance;
};

}  // namespace

TEST_F(Items, ANewGameOwnsASwordAndEmptyCounters) {
    EXPECT_EQ(inventory->itemList.size(), 15u);
    EXPECT_EQ(owned("sword"), 1);
    EXPECT_EQ(owned("upgrade_sword"), 0);
    EXPECT_EQ(owned("currency"), 0);
    EXPECT_EQ(owned("seed"), std::nullopt);
    EXPECT_EQ(recorded("sword"), 1);
}

TEST_F(Items, CountsAreMirroredInTheRecord) {
    inventory->AddItem("seed", 2);
    inventory->AddItem("seed", 1);
    EXPECT_EQ(owned("seed"), 3);
    EXPECT_EQ(recorded("seed"), 3);
    // Adding changes the record only in memory; consuming also writes it to the store.
    EXPECT_EQ(store.saves, 0);

    Inventory::ConsumeSeeds(1);
    EXPECT_EQ(recorded("seed"), 2);
    EXPECT_EQ(store.saves, 1);
    Inventory::ConsumeSeeds(2);
    EXPECT_EQ(owned("seed"), std::nullopt) << "the last one is gone";
    EXPECT_EQ(recorded("seed"), 0);
    // Consuming with none left keeps the count at 0 and doesn't take it below.
    Inventory::ConsumeSeeds(1);
    EXPECT_EQ(recorded("seed"), 0);

    Inventory::GainSoul(5);
    Inventory::ConsumeSouls(5);
    EXPECT_EQ(owned("currency"), 0) << "the purse stays";
    inventory->AddItem("unheard_of", 1);
    EXPECT_TRUE(world.log.has("ERROR: ITEM [unheard_of] NOT FOUND"));
}

TEST_F(Items, ComeBackFromTheRecord) {
    GameSave::currentSave->SetCountKey("seed", 4);
    GameSave::currentSave->SetCountKey("sword", 0);
    inventory->Load();
    EXPECT_EQ(owned("seed"), 4);
    // A recorded 0 takes the sword away, although the inventory held it before loading.
    EXPECT_EQ(owned("sword"), std::nullopt);
}

TEST_F(Items, TheDisplayFollowsTheCounts) {
    UICount& souls = world.make<UICount>();
    inventory->SetUiCounter("souls", &souls);
    Inventory::GainSoul(7);
    world.steps(1);
    EXPECT_EQ(souls.GetValue(), 7);
}

TEST_F(Items, StatLevelsCostMoreAndMakeStronger) {
    EXPECT_EQ(Inventory::GetCostPerLevel(2), 110) << "without tuning values";
    EXPECT_EQ(Inventory::GetMeleeDamageModifier(), 1);
    Globals& tuning = world.make<Globals>();
    // Tuning values with an empty table count as none, so the built-in cost still holds.
    EXPECT_EQ(Inventory::GetCostPerLevel(2), 110);
    tuning.upgradeCostPerLevel = {10, 20, 40};
    EXPECT_EQ(Inventory::GetCostPerLevel(0), 10);
    EXPECT_EQ(Inventory::GetCostPerLevel(2), 40);
    // Levels past the end of the table cost as much as its last entry.
    EXPECT_EQ(Inventory::GetCostPerLevel(9), 40);

    tuning.meleeDamagePerUpgrade = 0.5f;
    tuning.hastePerUpgrade = 0.1f;
    inventory->AddItem("stat_melee", 3);
    inventory->AddItem("stat_dexterity", 2);
    // Three levels at 0.5 make 1 + 1.5 = 2.5; two of dexterity at 0.1 make 1 - 0.2 = 0.8. The
    // player's level starts at 1 and adds both: 1 + 3 + 2 = 6.
    EXPECT_FLOAT_EQ(Inventory::GetMeleeDamageModifier(), 2.5f);
    EXPECT_FLOAT_EQ(Inventory::GetDexterityModifier(), 0.8f) << "shortens times";
    EXPECT_EQ(Inventory::GetPlayerLevel(), 6);
}
