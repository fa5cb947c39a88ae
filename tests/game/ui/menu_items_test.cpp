/*
 * Drives the pause menu's item pages with simulated keys, clicks and touches, and checks which
 * cell an arrow leads to, how a magnified trinket uses input, and which weapon ends up in the hand
 * and in the save. The fixture loads the player's scene, and each test then opens a page through
 * open(), which presses Escape as a player would. Page objects stay alive while the menu is shut,
 * so a reference from open() is used again after closing and reopening.
 */
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/input_camera/buttons.h"
#include "game/ui/menu/magnifier_ui_3d.h"
#include "game/ui/pause/ui_item_pages.h"
#include "game/ui/pause/ui_menu_pause_controller.h"
#include "game/ui/pause/ui_weapon_cell.h"
#include "game/weapons/inventory.h"
#include "game/weapons/player_equipment.h"
#include "tests/game/ui/menu_world.h"

namespace {

/// The pages of the pause menu that show what the player owns.
class ItemPages : public MenuWorld {
protected:
    // The scene has to be open before the menu is fetched, and settle() lets it come to rest
    // before the first key.
    ItemPages() {
        start();
        world->open("_PLAYER");
        menu = UIMenuPauseController::instance.get();
        settle();
    }
    template <class Page>
    Page& open(int number) {
        // The number is set before Escape because the menu opens on menuIndex. Escape toggles, so
        // a call while the menu is open shuts it instead. A page of another type than Page makes
        // the cast throw std::bad_cast.
        menu->menuIndex = number;
        tap(Key::escape);
        settle();
        return dynamic_cast<Page&>(*menu->menus[std::size_t(number)]);
    }
    static void own(const char* item, int count = 1) { Inventory::instance->AddItem(item, count); }
    static InventoryItem* inHand() { return PlayerEquipment::instance->GetRightHandWeapon(); }

    UIMenuPauseController* menu = nullptr;
};

// One step in a grid: the index it starts from, the key pressed and the index expected afterwards.
struct Move {
    int from;
    Key key;
    int to;
};

}  // namespace

TEST_F(ItemPages, TheTrinketsGoRoundInTheirRowsAndColumns) {
    auto& page = open<UIMenuCollectables>(2);
    ASSERT_EQ(page.grid.size(), 24u);
    // The 24 cells are four rows of six. Left from 12 wraps to 17 in the same row, up from 2 wraps
    // to 18 + 2 = 20, and down from 7 is 7 + 6 = 13.
    const Move moves[] = {{12, Key::leftArrow, 17}, {23, Key::rightArrow, 18},
                          {8, Key::rightArrow, 9},  {2, Key::upArrow, 20},
                          {20, Key::downArrow, 2},  {7, Key::downArrow, 13}};
    for (const Move& move : moves) {
        // Puts the cursor on the start cell, so that no move depends on where the last one ended.
        page.GotClicked(*page.grid[std::size_t(move.from)]);
        tap(move.key);
        EXPECT_EQ(page.index, move.to) << "from " << move.from;
    }
}

TEST_F(ItemPages, EveryWeaponCanBeReached) {
    auto& page = open<UIMenuWeapons>(0);
    // Two rows, 0 to 3 and 4 to 6. Sideways wraps within the row, so left from 4 gives 6; up and
    // down do not wrap, so up from 1 and down from 4 stay put.
    const Move moves[] = {{0, Key::leftArrow, 3},  {3, Key::rightArrow, 0}, {1, Key::downArrow, 5},
                          {2, Key::downArrow, 6},  {5, Key::upArrow, 1},    {4, Key::leftArrow, 6},
                          {6, Key::rightArrow, 4}, {4, Key::downArrow, 4},  {1, Key::upArrow, 1}};
    for (const Move& move : moves) {
        page.GotClicked(*page.grid[std::size_t(move.from)]);
        tap(move.key);
        EXPECT_EQ(page.index, move.to) << "from " << move.from;
    }
}

TEST_F(ItemPages, FromTheMiddleSoulOneGoesBackTheWayOneCame) {
    auto& page = open<UIMenuInventory>(1);
    const UIButton* middle = page.bossSouls[1].get();
    // Up leads from either tracker to the middle soul, so down has two possible answers. The
    // tracker visited last is the right one, hence the click on the soul first and on the tracker
    // second.
    for (const auto& tracker : {page.apTracker, page.hpTracker}) {
        page.GotClicked(*page.bossSouls[1]);
        page.GotClicked(*tracker);
        tap(Key::upArrow);
        EXPECT_EQ(page.currentObject, middle);
        tap(Key::downArrow);
        EXPECT_EQ(page.currentObject, tracker);
    }
}

TEST_F(ItemPages, ATrinketComesCloseAndTheWayBackLeadsToItsPage) {
    own("trinket_bell");
    auto& page = open<UIMenuCollectables>(2);
    auto& bell = dynamic_cast<UICollectableCell&>(*page.grid[3]);
    click(page.grid[0]->object());
    EXPECT_EQ(page.itemNameTextArea->text, "");  // not found yet
    tap(Key::space);
    EXPECT_FALSE(menu->mag->IsOpen());

    page.GotClicked(bell);
    EXPECT_EQ(page.itemNameTextArea->text, "Silent bell");
    tap(Key::space);
    EXPECT_TRUE(bell.IsMagnified());
    tap(Key::rightArrow);
    EXPECT_EQ(page.index, 3) << "the stick turns the bell";
    // The finger moves 100 to the right at the same height, so only the x angle may change. The
    // frames in between let the menu see the start of the drag before its end.
    const Vec2 before = bell.controlAngles;
    hands->touch(1, {900, 400});
    world->frames(2);
    hands->touch(1, {1000, 400});
    world->frames(2);
    hands->lift(1);
    EXPECT_LT(bell.controlAngles.x, before.x - 20) << "so does a finger, which its front follows";
    EXPECT_EQ(bell.controlAngles.y, before.y);

    hands->press(Key::q);
    settle();
    EXPECT_FALSE(bell.IsMagnified());
    EXPECT_TRUE(menu->paused) << "a held press leads back once";
    hands->release(Key::q);
    world->steps(2);
    tap(Key::q);
    EXPECT_FALSE(menu->paused);
}

TEST_F(ItemPages, AMagnifiedTrinketDoesNotOutliveItsPage) {
    own("trinket_bell");
    auto& page = open<UIMenuCollectables>(2);
    auto& bell = dynamic_cast<UICollectableCell&>(*page.grid[3]);
    for (const Key leave : {Key::x, Key::escape}) {
        page.GotClicked(bell);
        tap(Key::space);
        ASSERT_TRUE(bell.IsMagnified());
        tap(leave);
        settle();
        EXPECT_FALSE(bell.IsMagnified());
        EXPECT_FALSE(menu->mag->object().isOn());
        open<UIMenuCollectables>(2);
        // After X the menu was still open, so the Escape inside the first open() has shut it and a
        // second call is needed. After Escape the first call was enough.
        if (!menu->paused) open<UIMenuCollectables>(2);
        tap(Key::rightArrow);
        EXPECT_EQ(page.index, 4) << "the page listens again";
    }
}

TEST_F(ItemPages, AConfirmedWeaponIsInTheHandAndInTheRecord) {
    own("hammer");
    auto& page = open<UIMenuWeapons>(0);
    EXPECT_EQ(page.index, 0) << "begins at the weapon in the hand";
    const auto mark = [&](std::size_t i) {
        return dynamic_cast<UIWeaponCell&>(*page.grid[i]).lockedInHighlighter->object().isOn();
    };
    // Cells 0, 1 and 2 are the sword, the daggers and the hammer. The cursor may rest on a weapon
    // that is not owned, but Space must not take it.
    tap(Key::rightArrow);
    EXPECT_FALSE(page.statWindow->isOn());
    tap(Key::space);  // no daggers yet
    EXPECT_EQ(inHand()->id, "sword");
    tap(Key::rightArrow);
    EXPECT_TRUE(page.statWindow->isOn());
    EXPECT_NE(page.statDamage->text, "");
    tap(Key::space);
    EXPECT_EQ(inHand()->id, "hammer");
    EXPECT_EQ(GameSave::GetSaveData()->GetWeaponId(), "hammer");
    EXPECT_TRUE(mark(2));
    EXPECT_FALSE(mark(0));
    // Moves the cursor to cell 1 before closing, so that an index of 2 on reopening can come only
    // from the weapon in the hand and not from the last position.
    tap(Key::leftArrow);
    tap(Key::escape);
    settle();
    open<UIMenuWeapons>(0);
    EXPECT_EQ(page.index, 2) << "as often as it opens";
    click(page.grid[0]->object());
    EXPECT_EQ(inHand()->id, "sword");
}

TEST_F(ItemPages, TheWeaponThatHeHadBeforeStaysAtHand) {
    own("hammer");
    PlayerEquipment::instance->SetRightHandWeapon("hammer", true);
    EXPECT_EQ(open<UIMenuWeapons>(0).index, 2) << "also when it opens for the first time";
    tap(Key::escape);
    settle();
    PlayerEquipment::instance->SetRightHandWeapon("sword", true);
    auto& page = open<UIMenuWeapons>(0);
    click(page.grid[2]->object());
    tap(Key::escape);
    settle();
    Buttons::instance->FindButton("SwitchWeapon")->action->addDefault(Key::tab);
    // The hammer is in the hand and the sword was there before it, so each Tab swaps the two.
    for (const char* expected : {"sword", "hammer", "sword"}) {
        tap(Key::tab);
        world->steps(3);
        EXPECT_EQ(inHand()->id, expected);
    }
    auto& equipment = *PlayerEquipment::instance;
    // With the list emptied, LoadWeaponChoices has to bring back both places: the sword in the
    // hand and the hammer second, as the last Tab left them.
    equipment.equipmentList.clear();
    equipment.LoadWeaponChoices();
    EXPECT_EQ(inHand()->id, "sword");
    ASSERT_TRUE(equipment.GetSecondWeapon());
    EXPECT_EQ(equipment.GetSecondWeapon()->id, "hammer");
}

TEST_F(ItemPages, ShardsAreCountedUntilThereAreNoMore) {
    const auto save = GameSave::GetSaveData();
    save->SetCountKey("heart_shard", 3);
    auto& page = open<UIMenuInventory>(1);
    auto& life = dynamic_cast<UICollectableCell&>(*page.hpTracker);
    EXPECT_EQ(life.counter->text, "3/4");
    save->SetCountKey("heart_shard_complete", 2);
    // The cell was filled when the page opened, so it must be told to read the save again. The
    // counter then goes, although heart_shard is still 3.
    life.UpdateValues();
    EXPECT_FALSE(life.counter->object().isOn());

    auto& soul = dynamic_cast<UICollectableCell&>(*page.bossSouls[1]);
    EXPECT_FALSE(soul.HasItem());
    save->SetKeyState("c_frogdead", true);
    soul.UpdateValues();
    EXPECT_TRUE(soul.HasItem());
}
