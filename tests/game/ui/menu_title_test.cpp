/*
 * Works the title screen by scripted keys, pad, pointer and touch, and checks which menu has
 * control, what the slots show and what the store holds. A test puts its records into store.slots
 * before the slots open, then presses and waits, for input and sliding panels need steps of the
 * world to take effect. The store belongs to the fixture and outlives the world, which start()
 * builds anew; that is how a test can leave the game and look at its slots again.
 */
#include "engine/ui/text.h"
#include "game/actors/player_global.h"
#include "game/input_camera/buttons.h"
#include "game/places/game_scene_manager.h"
#include "game/ui/menu/ui_button.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/ui/options/ui_menu_options.h"
#include "game/ui/title/save_menu.h"
#include "game/ui/title/save_slot.h"
#include "game/weapons/inventory.h"
#include "tests/game/ui/menu_world.h"

namespace {

class TitleMenu : public MenuWorld {
protected:
    // Builds a new world through start(), so references and the saves pointer from before are
    // dead, while store keeps its records. A failed ASSERT leaves only this helper, not the test
    // that called it.
    void openSlots() {
        start();
        tap(Key::space);
        settle();
        saves = &at<SaveMenu>("Saves");
        ASSERT_TRUE(saves->HasControl());
    }
    SaveMenu* saves = nullptr;
};

}  // namespace

TEST_F(TitleMenu, LeadsToTheOptionsAndBackByKeysPadPointerAndTouch) {
    start();
    const SceneObject &entry = at("Title/Stack/Options"), &back = at("Back");
    const struct {
        const char* by;
        std::function<void()> there, andBack;
    } ways[] = {
        {"keys",
         [&] {
             // Only this first way moves down to the options. The title keeps its choice when one
             // comes back, so enter and the pad find them still chosen; placed first, they would
             // open another entry.
             tap(Key::downArrow);
             tap(Key::space);
         },
         [&] { tap(Key::escape); }},
        {"enter", [&] { tap(Key::enter); }, [&] { tap(Key::q); }},
        {"pad", [&] { tap(PadControl::action1); }, [&] { tap(PadControl::action2); }},
        {"start", [&] { tap(PadControl::start); }, [&] { tap(PadControl::action2); }},
        {"pointer", [&] { click(entry); }, [&] { click(back); }},
        {"touch", [&] { touch(entry); }, [&] { touch(back); }},
    };
    for (const auto& [by, there, andBack] : ways) {
        there();
        settle();
        EXPECT_TRUE(at<UIMenuOptions>("Options/Panel/Settings").HasControl()) << by;
        EXPECT_FALSE(at("Title").isOn()) << by;
        andBack();
        settle();
        EXPECT_TRUE(at<TitleScreen>("Title").HasControl()) << by;
        EXPECT_FALSE(at("Options").isOn()) << by;
        EXPECT_FALSE(back.isOn()) << by;
    }
}

TEST_F(TitleMenu, NamesNoKeysToWhoTouchesTheScreen) {
    start();
    const Text& hints = at<Text>("Title/Hints");
    // A key comes first, to show that the hints are on before the touch; otherwise the last check
    // would prove little.
    hands->press(Key::downArrow);
    world->steps(3);
    EXPECT_TRUE(hints.isEnabled());
    hands->release(Key::downArrow);
    hands->touch(1, {5, 5});
    world->steps(1);
    hands->lift(1);
    world->steps(5);
    EXPECT_FALSE(hints.isEnabled());
}

TEST_F(TitleMenu, GoesBackOneLevelAtATime) {
    store.slots["SLOT1"] = storedSample("save-ordinary.bin");
    openSlots();
    tap(Key::space);
    EXPECT_TRUE(saves->selectedSlot);
    tap(Key::downArrow);
    tap(Key::space);
    EXPECT_TRUE(saves->currentPrompt);

    hands->press(Key::q);  // held: answers No, which also closes the slot's menu
    settle();
    EXPECT_FALSE(saves->currentPrompt);
    EXPECT_FALSE(saves->selectedSlot);
    EXPECT_TRUE(saves->HasControl());
    hands->release(Key::q);
    world->steps(1);

    // The same with no prompt in between: a press held for 60 steps closes the slot's menu and
    // does not run on into the save menu.
    tap(Key::space);
    hands->press(Key::q);
    settle();
    EXPECT_FALSE(saves->selectedSlot);
    EXPECT_TRUE(saves->HasControl());
    hands->release(Key::q);
    world->steps(1);

    tap(Key::q);
    settle();
    EXPECT_TRUE(at<TitleScreen>("Title").HasControl());
}

TEST_F(TitleMenu, BearsAClickBeforeTheSlotsHaveStarted) {
    start();
    tap(Key::space);
    SaveMenu& saves = at<SaveMenu>("Saves");
    // Ends at the first step in which the menu has control, so the click comes as early as it can.
    // openSlots() would settle and miss that moment.
    for (int step = 0; step < 60 && !saves.HasControl(); ++step) world->steps(1);
    click(at("Saves/Slots/Second"));
    settle();
    EXPECT_TRUE(saves.HasControl());
}

TEST_F(TitleMenu, TheChoiceFollowsThePointer) {
    store.slots["SLOT2"] = storedSample("save-ordinary.bin");
    openSlots();
    const auto pointAt = [&](const char* path) {
        hands->movePointer(Vec2(at(path).position()));
        world->steps(12);
    };
    pointAt("Saves/Slots/Second");
    EXPECT_EQ(saves->index, 1);
    tap(Key::space);
    pointAt("Saves/Choice/Entries/Erase");
    EXPECT_EQ(saves->optionIndex, 1);
    pointAt("Saves/Slots/First");
    EXPECT_EQ(saves->index, 1) << "its own choices are open";
    // Erase is still chosen although the pointer has moved on to a slot, so this opens the prompt
    // whose answer the pointer then changes.
    tap(Key::space);
    pointAt("Saves/Erase/Yes");
    EXPECT_TRUE(saves->promptDeleteGame->yes);
    pointAt("Saves/Erase/No");
    EXPECT_FALSE(saves->promptDeleteGame->yes);
}

TEST_F(TitleMenu, AnEmptySlotHasNothingToErase) {
    openSlots();
    tap(Key::space);
    EXPECT_FALSE(at("Saves/Choice/Entries/Erase").isOn());
    // With Erase switched off there is no entry below number 0, so the choice has to stay there.
    tap(Key::downArrow);
    EXPECT_EQ(saves->optionIndex, 0);
}

TEST_F(TitleMenu, StartsANewGameInTheChosenSlot) {
    store.slots["SLOT1"] = storedSample("save-ordinary.bin");
    openSlots();
    EXPECT_TRUE(at("Saves/Slots/First/Used").isOn());
    EXPECT_TRUE(at("Saves/Slots/Second/Empty").isOn());
    tap(Key::downArrow);
    tap(Key::space);
    tap(Key::space);
    settle();
    ASSERT_TRUE(GameSave::currentSave);
    EXPECT_EQ(GameSave::currentSave->saveId, "slot2");
}

TEST_F(TitleMenu, TheJourneyThatWasPlayedLastIsMarked) {
    // The untouched string stands for a slot without a record. The other two lie on both sides of
    // midnight, so the day must outweigh the hour: 22:10 on the 9th is earlier than 07:00 on the
    // 10th.
    const std::string never, early = "2026-03-09T22:10:00.0000000Z",
                             late = "2026-03-10T07:00:00.0000000Z";
    const struct {
        std::string first, second;
        int marked;
    } cases[] = {{never, never, 0},
                 {early, never, 0},
                 {never, early, 1},
                 {late, early, 0},
                 {early, late, 1}};
    for (const auto& [first, second, marked] : cases) {
        for (const auto& [slot, when] : {std::pair("SLOT1", first), std::pair("SLOT2", second)}) {
            GameSave::GameSaveData played;
            played.timeStamp = when;
            store.slots[slot] = when.empty() ? Bytes() : played.ToBytes();
        }
        openSlots();
        EXPECT_EQ(saves->index, marked) << first << " and " << second;
        EXPECT_TRUE(saves->slots[std::size_t(marked)]->highlighter->isOn());
    }
}

TEST_F(TitleMenu, ANewGameTakesNothingFromTheOtherSlot) {
    GameSave::GameSaveData other;
    other.intKeys = {{"hammer", 1}, {"currency", 70}};
    other.weapon = "hammer";
    store.slots["SLOT1"] = other.ToBytes();
    // This is static and outlives the world, so opening the slots has to clear it.
    PlayerGlobal::carriesCompanion = true;
    openSlots();
    EXPECT_FALSE(PlayerGlobal::carriesCompanion) << "doors would stay shut";
    tap(Key::downArrow);
    tap(Key::space);
    tap(Key::space);
    world->steps(200);
    ASSERT_TRUE(scenes::isOpen("lvl_HallOfDoors"));
    EXPECT_EQ(world->log.count("SendCLEvent: game.inGame.NewGameStart"), 1);
    GameSave::SaveGameState();
    EXPECT_NE(GameSave::currentSave->saveData.weapon, "hammer");
    EXPECT_EQ(Inventory::instance->GetSoulCount(), 0);
}

TEST_F(TitleMenu, AClosedWindowLosesNoProgress) {
    openSlots();
    tap(Key::space);
    tap(Key::space);
    world->steps(200);
    ASSERT_TRUE(scenes::isOpen("lvl_HallOfDoors"));
    GameSave::currentSave->SetKeyState("met_the_ferryman", true);
    // Has to run before openSlots() throws the world away. The test saves nothing itself after
    // setting the key, so the slot can show it only if quitting has stored it.
    world->runHook(Hook::quit);
    openSlots();
    EXPECT_TRUE(at("Saves/Slots/First/Used").isOn());
    EXPECT_TRUE(at<SaveSlot>("Saves/Slots/First").saveFile->IsKeyUnlocked("met_the_ferryman"));
}

TEST_F(TitleMenu, WhoMissedTheCreditsSeesThem) {
    GameSave::GameSaveData quitAtTheEnd;
    quitAtTheEnd.boolKeys = {"c_loddead"};
    quitAtTheEnd.spawnScene = "lvl_HallOfDoors_BOSSFIGHT";
    quitAtTheEnd.spawnDoor = "hod_lodfight_spawn";
    store.slots["SLOT1"] = quitAtTheEnd.ToBytes();
    openSlots();
    tap(Key::space);
    tap(Key::space);
    world->steps(200);
    EXPECT_TRUE(scenes::isOpen("credits"));
}

TEST_F(TitleMenu, ErasesASlotOnlyAfterAYes) {
    store.slots["SLOT1"] = store.slots["SLOT2"] = storedSample("save-ordinary.bin");
    openSlots();
    // Sets out from the list of slots, with the first one chosen, and ends with the prompt open
    // and No chosen.
    const auto askToErase = [&] {
        tap(Key::space);
        tap(Key::downArrow);
        tap(Key::space);
    };
    askToErase();
    tap(Key::space);  // No comes first
    EXPECT_FALSE(store.slots["SLOT1"].empty());

    // Can set out from the list again because No closes the slot's choices along with the prompt.
    askToErase();
    tap(Key::leftArrow);
    tap(Key::space);
    EXPECT_TRUE(store.slots["SLOT1"].empty());
    EXPECT_FALSE(store.slots["SLOT2"].empty());
    EXPECT_TRUE(at("Saves/Slots/First/Empty").isOn());
    EXPECT_FALSE(at("Saves/Slots/First/Used").isOn());
}

TEST_F(TitleMenu, HasNothingToEraseInAnEmptySlot) {
    store.slots["SLOT1"] = storedSample("save-ordinary.bin");
    openSlots();
    tap(Key::space);
    EXPECT_TRUE(at("Saves/Choice/Entries/Erase").isOn());
    // Goes on to the empty slot without leaving the menu. Both slots show their choices under the
    // same path, so Erase, on a moment ago, has to go off.
    tap(Key::q);
    tap(Key::downArrow);
    tap(Key::space);
    EXPECT_FALSE(at("Saves/Choice/Entries/Erase").isOn());
    tap(Key::downArrow);
    EXPECT_EQ(saves->optionIndex, 0);
}

TEST_F(TitleMenu, ASlotThatCannotBeReadIsNoNewJourney) {
    start();
    // Stored after the title is up but before the slots open. Three bytes are no record, yet the
    // slot must not look like an empty one either.
    store.slots["SLOT1"] = {1, 2, 3};
    tap(Key::space);
    settle();
    const auto isSeen = [&](std::string_view words) {
        return at("Saves/Slots/First/Empty").child(words)->isOn();
    };
    EXPECT_TRUE(isSeen("Damaged") && isSeen("Damaged/Copy"));
    EXPECT_FALSE(isSeen("New"));
    EXPECT_TRUE(at("Saves/Slots/Second/Empty/New").isOn());
}

// --- What a slot tells of its record

namespace {
int shown(const std::vector<Ref<SceneObject>>& nodes) {
    return int(std::count_if(nodes.begin(), nodes.end(), [](const auto& n) { return n->isOn(); }));
}
}  // namespace

TEST_F(TitleMenu, ASlotSumsItsRecordUp) {
    store.slots["SLOT1"] = storedSample("save-ordinary.bin");
    openSlots();
    SaveSlot& slot = at<SaveSlot>("Saves/Slots/First");
    const struct {
        int health, extraCharges, healthNodes, chargeNodes;
    } cases[] = {{3, 0, 3, 4}, {6, 2, 6, 6}, {0, -1, 3, 4}, {99, 99, 8, 8}};
    // Health shows one node a point, charges show 4 and the extra ones, and both end at 8. So 6
    // and 2 give 6 and 6, 0 and -1 are lifted to 3 and 4, and 99 is cut to 8.
    for (const auto& one : cases) {
        slot.saveFile->SetCountKey("max_hp", one.health);
        slot.saveFile->SetCountKey("extra_arrow_charges", one.extraCharges);
        slot.populate();
        EXPECT_EQ(shown(slot.hpNodes), one.healthNodes) << one.health;
        EXPECT_EQ(shown(slot.apNodes), one.chargeNodes) << one.extraCharges;
    }

    slot.saveFile->SetKeyState("met_the_ferryman", true);
    slot.saveFile->SetCountKey("bells_rung", 4);
    // What the record has adds its weight, a count once for each: 97.98 + 4 * 0.5 = 99.98. The key
    // that isn't in the record adds nothing of its 50.
    slot.stats = {{"met_the_ferryman", 1, 97.98f}, {"bells_rung", 3, 0.5f}, {"never_seen", 1, 50}};
    slot.populate();
    EXPECT_EQ(slot.gamePercent->text, "99.98%");
    EXPECT_FALSE(world->log.has("ach_chore"));
    // Now 97.995 + 2 = 99.995, which counts as the whole where 99.98 did not.
    slot.stats[0].weight = 97.995f;
    slot.populate();
    EXPECT_TRUE(world->log.has("ach_chore")) << "all that there is to find";
    // 249 * 0.4 = 99.6. Adding so many floats builds up a small error, which must not reach the
    // text.
    slot.stats.assign(249, {"met_the_ferryman", 1, 0.4f});
    slot.populate();
    EXPECT_EQ(slot.gamePercent->text, "99.6%") << "however many shares";
}

TEST_F(TitleMenu, IsTheSameAgainAfterPlay) {
    openSlots();
    tap(Key::space);
    tap(Key::space);
    world->steps(200);
    ASSERT_TRUE(scenes::isOpen("lvl_HallOfDoors"));
    // There is no start() here: one world goes to the level and back, so anything left over would
    // show, as a second Buttons or an error in the log.
    GameSceneManager::ReturnToTitle();
    world->steps(100);
    EXPECT_FALSE(scenes::isOpen("lvl_HallOfDoors"));
    EXPECT_EQ(world->all<Buttons>().size(), 1u);
    tap(Key::space);
    settle();
    EXPECT_TRUE(at<SaveMenu>("Saves").HasControl());
    EXPECT_EQ(world->log.errors(), std::vector<std::string>{});
}
