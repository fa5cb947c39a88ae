/*
 * Spawns shop menus in front of a hero with a purse and buys by key, then compares three places
 * that must agree: the live Inventory, the record in GameSave and the labels of the shop. It also
 * checks that the hero's input is paused while a shop is open and given back once it has closed.
 * Most tests go through open() and buy(); those about the moment of opening or about the
 * shopkeeper spawn their own objects.
 */
#include "engine/ui/text.h"
#include "game/actors/player_global.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/ui/pause/ui_menu_pause_controller.h"
#include "game/ui/shops/shopkeeper.h"
#include "game/ui/shops/ui_offers.h"
#include "game/ui/shops/ui_shop_menu.h"
#include "game/weapons/inventory.h"
#include "tests/game/ui/menu_world.h"

namespace {

/// A hero with some souls in front of a shop.
class Shops : public MenuWorld {
protected:
    Shops() {
        start();
        // The record has to be there before the player's scene opens, since his inventory and
        // equipment belong to it.
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        world->open("_PLAYER");
        settle();
    }
    UIShopMenu& open(const char* name, int souls) {
        Inventory::instance->AddItem("currency", souls);
        made = spawn(templates::find(name));
        UIShopMenu& shop = *made->get<UIShopMenu>();
        shop.GainFocus(true);
        // Waits until the shop has slid in, because a press during that time buys nothing.
        settle();
        return shop;
    }
    void buy() {
        // The first press opens the prompt and the second says Yes, which is chosen beforehand.
        // Where nothing can be bought no prompt opens, and both presses go by without effect.
        tap(Key::space);
        tap(Key::space);
    }
    static int souls() { return Inventory::instance->GetSoulCount(); }
    static int owned(const char* id) { return Inventory::instance->GetItemCount(id); }
    static int recorded(const char* id) { return GameSave::GetSaveData()->GetCountKey(id); }
    static bool isFree() { return !PlayerGlobal::instance->InputPaused(); }

    Ref<SceneObject> made;
};

}  // namespace

TEST_F(Shops, ALevelCostsItsSoulsAndIsFeltAndStored) {
    UIShopMenu& shop = open("shops/stats", 110);
    EXPECT_FALSE(isFree());
    // 110 souls pay for exactly two levels: 110 - 30 = 80, and the second costs 80. A price equal
    // to the purse still has the usual colour; only with 0 left is the next one too dear.
    EXPECT_EQ(shop.currencyCost->text, "30");
    const float damage = Inventory::GetMeleeDamageModifier();
    buy();
    EXPECT_GT(Inventory::GetMeleeDamageModifier(), damage);
    EXPECT_EQ(recorded("stat_melee"), 1);
    EXPECT_EQ(recorded("total_player_level"), 1);
    EXPECT_EQ(recorded("currency"), 80);
    EXPECT_TRUE(store.slots.contains("SLOT1"));
    EXPECT_EQ(shop.currencyCost->text, "80");
    EXPECT_EQ(shop.currencyCost->colour, shop.priceColor);
    buy();
    EXPECT_EQ(souls(), 0);
    EXPECT_EQ(shop.currencyCost->colour, shop.tooDearColor);
    buy();  // not any more
    EXPECT_EQ(recorded("stat_melee"), 2);
    EXPECT_FALSE(shop.promptConfirm->object().isOn());

    // The purse is empty, not lost: also after the next start.
    Inventory::instance->Load();
    Inventory::GainSoul(3);
    EXPECT_EQ(souls(), 3);
}

TEST_F(Shops, APressWhileItOpensBuysNothing) {
    Inventory::instance->AddItem("currency", 30);
    made = spawn(templates::find("shops/stats"));
    UIShopMenu& shop = *made->get<UIShopMenu>();
    shop.GainFocus(true);
    world->steps(3);
    // Pressed through hands and not through tap(), whose 12 steps might let the shop finish
    // opening.
    hands->tap(Key::space);
    world->steps(2);
    EXPECT_FALSE(shop.promptConfirm->HasControl());
}

TEST_F(Shops, TheLastLevelIsTheLast) {
    UIShopMenu& shop = open("shops/stats", 10000);
    tap(Key::downArrow);
    for (int i = 0; i < 6; ++i) buy();
    EXPECT_EQ(owned("stat_dexterity"), 5);
    EXPECT_TRUE(shop.soldOutText->isOn());
    EXPECT_FALSE(shop.costDisplay->isOn());
    EXPECT_TRUE(GameSave::GetSaveData()->IsKeyUnlocked("ach_specialist"));
    EXPECT_FALSE(GameSave::GetSaveData()->IsKeyUnlocked("ach_spend"));
    tap(Key::downArrow);
    for (int i = 0; i < 5; ++i) buy();
    tap(Key::downArrow);
    for (int i = 0; i < 2; ++i) buy();
    // 5 levels of the second stat, 5 of the third and 2 of the fourth make 12, and he begins at
    // level 1. The sixth press on the second stat had bought nothing.
    EXPECT_EQ(Inventory::GetPlayerLevel(), 13);
    EXPECT_TRUE(GameSave::GetSaveData()->IsKeyUnlocked("ach_spend"));
}

TEST_F(Shops, NoAndTheWayBackKeepTheSoulsAndTheShop) {
    UIShopMenu& shop = open("shops/stats", 100);
    tap(Key::space);
    EXPECT_TRUE(shop.promptConfirm->HasControl());
    tap(Key::rightArrow);
    tap(Key::space);
    // Opens the prompt once more, so that the key after it answers No instead of leaving the shop.
    tap(Key::space);
    tap(Key::q);
    EXPECT_EQ(souls(), 100);
    EXPECT_TRUE(shop.open);
    EXPECT_TRUE(shop.HasControl());
    tap(Key::q);
    EXPECT_FALSE(shop.open);
    settle();
    EXPECT_FALSE(shop.object().isOn());
    EXPECT_TRUE(isFree());
}

TEST_F(Shops, EscapeLeavesTheShopAndOpensNothing) {
    UIShopMenu& shop = open("shops/stats", 100);
    tap(Key::space);
    tap(Key::escape);  // no
    EXPECT_EQ(souls(), 100);
    EXPECT_TRUE(shop.HasControl());
    const UIMenuPauseController& pause = *UIMenuPauseController::instance;
    // Held for 60 steps, the one press closes the shop and must not open the pause menu too; only
    // a new press may do that.
    hands->press(Key::escape);
    settle();
    EXPECT_FALSE(shop.open);
    EXPECT_FALSE(pause.paused);
    hands->release(Key::escape);
    world->steps(2);
    tap(Key::escape);
    EXPECT_TRUE(pause.paused);
}

TEST_F(Shops, AnImprovementIsSoldOnceAndNotBeforeItsPowerIsFound) {
    UIShopMenu& shop = open("shops/abilities", 1000);
    buy();
    EXPECT_EQ(recorded("upgrade_sword"), 1);
    EXPECT_EQ(souls(), 960);
    buy();
    EXPECT_EQ(souls(), 960);

    tap(Key::downArrow);  // for bombs
    EXPECT_EQ(shop.itemNameTextArea->text, "LOCKED");
    EXPECT_FALSE(shop.costDisplay->isOn());
    buy();
    EXPECT_EQ(recorded("upgrade_bomb"), 0);
    GameSave::GetSaveData()->SetKeyState("unlocked_bombs", true);
    // The open shop has shown this entry as locked, so it must read the record again before it can
    // be sold.
    shop.grid[3]->UpdateValues();
    buy();
    EXPECT_EQ(recorded("upgrade_bomb"), 1);
}

TEST_F(Shops, WhatASilentServantHasGivenIsNotSoldAgain) {
    // Set before the shop opens, so that the entry finds it when it first reads the record.
    GameSave::GetSaveData()->SetKeyState("upgraded_arrows", true);
    UIShopMenu& shop = open("shops/abilities", 1000);
    tap(Key::rightArrow);
    tap(Key::rightArrow);
    EXPECT_TRUE(shop.soldOutText->isOn());
    buy();
    EXPECT_EQ(souls(), 1000);
}

TEST_F(Shops, AShopkeeperOpensAShopAgainAndAgain) {
    const Ref<SceneObject> bench = spawn(templates::find("workbench"));
    Shopkeeper& keeper = *bench->get<Shopkeeper>();
    for (int i = 0; i < 2; ++i) {
        keeper.Trigger();
        settle();
        // Checked anew in each round, for the instance is gone once the shop is left.
        ASSERT_TRUE(keeper.shopMenuInstance);
        EXPECT_FALSE(isFree());
        tap(Key::q);
        settle();
        EXPECT_TRUE(isFree());
        EXPECT_FALSE(keeper.IsTriggered());
        EXPECT_FALSE(keeper.shopMenuInstance);
    }
}
