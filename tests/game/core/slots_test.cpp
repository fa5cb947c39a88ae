/*
 * Runs the save slots against a scripted service and checks that no bytes are lost, mixed up or
 * overwritten unseen. Saved bytes can be read back at once and are uploaded in later frames; where
 * the service holds another copy, the conflict menu decides. A test usually calls start(),
 * arranges failures, slowness or a second copy, saves, lets frames pass and compares both sides.
 * While isSlow is set, requests stay open until answer(). The store's state is static, so tests
 * that start it more than once call Uninitialize() in between.
 */
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"
#include "game/actors/game_tools.h"
#include "game/platform/cloud_save_conflict_resolution_menu.h"
#include "game/platform/platform_manager.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/platform/scripted_service.h"

namespace {

using Status = ScriptedService::Status;
using Menu = CloudSaveConflictResolutionMenu;
using Requests = std::vector<std::string>;

// Contents that differ in a single byte are enough to tell which copy has survived. The tests use
// others for the copy that this device didn't write.
const Bytes older{1}, newer{2}, newest{3}, others{9};

/// The store as the game uses it, with a player signed in.
class Slots : public testing::Test, protected ServiceWorld {
protected:
    Slots() {
        HalvanePluginManager::hasProfile = true;
        // Has to be there before a conflict arises, as menuIsOpen() and choose() go through
        // Menu::instance.
        spawn(templates::find("save_conflict_menu"));
        PlatformManager::Instance();  // its frame hook drives the uploads
    }

    // Ten frames are enough for the reads at the start when the service answers promptly. The list
    // of requests is emptied afterwards, so that a test counts only its own. A failed ASSERT
    // leaves just this function, and the calling test goes on.
    void start() {
        HalvaneSaveGame::Init();
        frames(10);
        ASSERT_TRUE(HalvaneSaveGame::IsInitialized);
        service->asked.clear();
    }
    void frames(int count = 5) { world->frames(count); }
    /// Answers what was asked, and lets the game hear it.
    void answer() {
        service->answer();
        frames();
    }
    void save(const Bytes& bytes, const char* slot = "SLOT1") {
        PlatformSaveGame::Save(bytes, slot);
    }
    // Gives empty bytes both for a slot that holds nothing and for a name that is no slot. Tests
    // that need to tell these apart ask PlatformSaveGame directly.
    static Bytes held(const char* slot = "SLOT1") {
        return PlatformSaveGame::ReadAllBytes(slot).value_or(Bytes());
    }
    bool menuIsOpen() const { return Menu::instance->canvas->isOn(); }
    // Needs an open menu. Any choice but KEEP_LOCAL takes the service's copy, UNDECIDED included,
    // so callers must not pass that one. The frames at the end let the choice reach the service,
    // and let a further conflict open the menu again.
    void choose(Menu::State choice) {
        ASSERT_TRUE(menuIsOpen());
        choice == Menu::State::KEEP_LOCAL ? Menu::instance->SelectLocal()
                                          : Menu::instance->SelectRemote();
        frames();
    }
    bool startedAnew() const { return GameSceneManager::IsChangingProfile; }
};

}  // namespace

// --- Reading

TEST_F(Slots, AreReadOneAfterAnotherOnceSomebodyPlays) {
    service->slots = {{"SLOT2", older}, {"CONFIG", newer}};
    service->failures = {{"read CONFIG", Status::ErrorNetwork}};
    service->isSlow = true;
    // Without a profile, Init() must not ask for anything, however many frames pass.
    HalvanePluginManager::hasProfile = false;
    HalvaneSaveGame::Init();
    frames();
    EXPECT_EQ(service->asked, Requests());

    HalvanePluginManager::hasProfile = true;
    Requests expected;
    // With a slow service each read stays open until answer(), whose frames then send the next.
    // The list therefore grows by exactly one request per round, and the store counts as
    // initialized only after the third answer.
    for (const char* request : {"read SLOT1", "read SLOT2", "read CONFIG"}) {
        frames();
        expected.push_back(request);
        EXPECT_EQ(service->asked, expected);
        EXPECT_FALSE(HalvaneSaveGame::IsInitialized);
        answer();
    }
    EXPECT_TRUE(HalvaneSaveGame::IsInitialized) << "a slot that can't be read holds nothing up";
    EXPECT_FALSE(PlatformSaveGame::Exists("SLOT1"));
    EXPECT_EQ(held("SLOT2"), older);
    EXPECT_FALSE(PlatformSaveGame::Exists("CONFIG"));
}

TEST_F(Slots, OtherNamesHoldNothing) {
    start();
    // Differs from a real slot only in its case. The save and the three calls after it leave four
    // errors, the first of them from the save.
    save(newer, "slot1");
    EXPECT_FALSE(PlatformSaveGame::Exists("slot1"));
    EXPECT_FALSE(PlatformSaveGame::ReadAllBytes("slot1"));
    PlatformSaveGame::Delete("slot1");
    EXPECT_EQ(world->log.errors().size(), 4u);
    EXPECT_EQ(world->log.errors().front(),
              "[BRQX] [Halvane] Tried to save HalvaneSaveGame HalvaneSlot slot1 but it wasn't "
              "present in Slots.");
}

// --- Writing

TEST_F(Slots, OnlyTheLastBytesOfAFrameAreUploaded) {
    start();
    save(older);
    save(newer);
    // Reading gives the new bytes before any upload has begun.
    EXPECT_EQ(held(), newer);
    frames();
    EXPECT_EQ(service->asked, Requests{"save SLOT1"});
    EXPECT_EQ(service->slots["SLOT1"], newer);
}

TEST_F(Slots, BytesThatComeDuringAnUploadFollowIt) {
    start();
    service->isSlow = true;
    save(older);
    frames();
    // The first upload is still open, so these bytes have to wait and the count stays at 1. The
    // first answer stores the older ones, the frames within answer() send the newer ones, and the
    // second answer stores those.
    save(newer);
    frames();
    EXPECT_EQ(service->count("save SLOT1"), 1);
    answer();
    EXPECT_EQ(service->slots["SLOT1"], older);
    answer();
    EXPECT_EQ(service->slots["SLOT1"], newer);
    EXPECT_EQ(service->count("save SLOT1"), 2);
}

TEST_F(Slots, AnUploadIsTriedUntilItSucceeds) {
    start();
    service->failures = {{"save SLOT1", Status::ErrorNetwork}};
    save(newer);
    // Thirty frames must bring at least five tries, while the log gets its two messages only once.
    frames(30);
    EXPECT_GE(service->count("save SLOT1"), 5);
    EXPECT_EQ(world->log.errors(),
              (std::vector<std::string>{
                  "[BRQX] [Halvane] Cloud dictionary write unsuccessful. slotId: SLOT1 Reason: "
                  "ErrorNetwork, ErrorDescription: ",
                  "[BRQX] [Halvane] GetSlotIds result. Status = Ok. Slots (2) = <SLOT1 CONFIG>"}))
        << "said once, not in every frame";
    service->failures.clear();
    frames();
    EXPECT_EQ(service->slots["SLOT1"], newer);
}

TEST_F(Slots, ErasedSlotsStayEmptyAndTakeNewBytes) {
    service->slots["SLOT1"] = older;
    start();
    service->isSlow = true;
    save(newer);
    frames();
    // The upload of newer is still open, so the erasure has to wait behind it; otherwise the late
    // upload would bring the slot back.
    PlatformSaveGame::Delete("SLOT1");
    EXPECT_FALSE(PlatformSaveGame::Exists("SLOT1"));
    // An erased slot gives a result that is present but empty, unlike an unknown name, which gives
    // none.
    EXPECT_EQ(PlatformSaveGame::ReadAllBytes("SLOT1"), Bytes());
    frames();
    answer();  // the upload that was under way
    // The frames after the first answer have sent the deletion, and this one completes it.
    answer();
    EXPECT_FALSE(service->slots.contains("SLOT1"));
    frames();
    EXPECT_EQ(service->asked, (Requests{"save SLOT1", "delete SLOT1"}));

    // An erasure and a save within the same frame must end with the saved bytes, in the game as
    // well as on the service.
    PlatformSaveGame::Delete("SLOT1");
    save(newest);
    frames();
    answer();
    answer();
    EXPECT_EQ(service->slots["SLOT1"], newest);
    EXPECT_EQ(held(), newest);
}

// --- Two copies

TEST_F(Slots, AConflictAtTheStartIsDecidedBeforeTheGameGoesOn) {
    for (const auto choice : {Menu::State::KEEP_LOCAL, Menu::State::KEEP_REMOTE}) {
        // Each round needs a start of its own, as the conflict is to be met while the slots are
        // being read. Both copies are set again because the round before has settled them.
        HalvaneSaveGame::Uninitialize();
        service->slots["SLOT2"] = older;
        service->otherDevice["SLOT2"] = others;
        HalvaneSaveGame::Init();
        frames(20);
        EXPECT_FALSE(HalvaneSaveGame::IsInitialized);
        EXPECT_EQ(Clock::timeScale(), 0);
        choose(choice);
        frames();
        EXPECT_TRUE(HalvaneSaveGame::IsInitialized);
        EXPECT_EQ(Clock::timeScale(), 1);
        EXPECT_FALSE(menuIsOpen());
        // Before the game has begun, even the service's copy can be taken without a restart.
        EXPECT_FALSE(startedAnew());
        const Bytes& kept = choice == Menu::State::KEEP_LOCAL ? older : others;
        EXPECT_EQ(held("SLOT2"), kept);
        EXPECT_EQ(service->slots["SLOT2"], kept);
    }
}

TEST_F(Slots, KeepingThisDevicesCopyLosesNothingThatWasSavedMeanwhile) {
    start();
    service->isSlow = true;
    service->otherDevice["SLOT1"] = others;
    save(older);
    frames();
    // Comes while the older bytes are on their way, and it is their answer that brings up the
    // conflict. Keeping the local copy must therefore send what the game holds now, not the bytes
    // that met the conflict.
    save(newer);
    answer();
    // Lets the upload finish within the frames of choose().
    service->isSlow = false;
    choose(Menu::State::KEEP_LOCAL);
    EXPECT_EQ(held(), newer);
    EXPECT_EQ(service->slots["SLOT1"], newer);
    EXPECT_FALSE(startedAnew());
}

TEST_F(Slots, TakingTheServicesCopyInPlayStartsTheGameAnew) {
    start();
    service->otherDevice["SLOT1"] = others;
    save(newer);
    frames();
    EXPECT_FALSE(startedAnew());
    choose(Menu::State::KEEP_REMOTE);
    // In play the game has been running on its own copy, so changing to the other one calls for a
    // restart and a fresh reading of the slots. At the start the same choice sets no such flag.
    EXPECT_TRUE(startedAnew());
    EXPECT_FALSE(HalvaneSaveGame::IsInitialized);
    EXPECT_EQ(service->slots["SLOT1"], others);
}

TEST_F(Slots, TheWorldStandsStillWhileTheQuestionIsOpen) {
    start();
    GameSceneManager& levels = world->make<GameSceneManager>();
    const PlayerGlobal& player = makePlayer();
    for (const bool isLoading : {false, true}) {
        service->otherDevice["SLOT1"] = others;
        save(newer);
        frames();
        ASSERT_TRUE(menuIsOpen());
        // Asks for a running clock while the menu holds it, and the hold has to win.
        GameTools::SetGameTimeScale(1);  // a level has arrived meanwhile
        frames(2);
        EXPECT_EQ(Clock::timeScale(), 0);
        EXPECT_TRUE(player.InputPaused()) << "the answer is no blow";
        // Now two hold the clock. The answer ends only the menu's hold, so the scale stays at 0,
        // though the player's input comes back. This round goes last, as the test never lets go of
        // the second hold.
        if (isLoading) GameTime::Hold(levels);
        choose(Menu::State::KEEP_LOCAL);
        EXPECT_EQ(Clock::timeScale(), isLoading ? 0 : 1);
        EXPECT_FALSE(player.InputPaused());
    }
}

TEST_F(Slots, TheMenuServesOneConflictAtATime) {
    start();
    service->otherDevice = {{"SLOT1", others}, {"SLOT2", others}};
    save(newer, "SLOT1");
    save(newest, "SLOT2");
    frames();
    // The frames in choose() must open the menu again for the other slot, or the second choose()
    // would fail its ASSERT. The service drops its second copy of a slot once that conflict is
    // settled, which brings the size from 2 to 1.
    choose(Menu::State::KEEP_LOCAL);
    EXPECT_EQ(service->otherDevice.size(), 1u);
    choose(Menu::State::KEEP_LOCAL);
    EXPECT_FALSE(menuIsOpen());
    EXPECT_EQ(service->slots["SLOT1"], newer);
    EXPECT_EQ(service->slots["SLOT2"], newest);
}

TEST_F(Slots, TheMenuSaysWhatItWaitsForOnceTheChoiceIsMade) {
    start();
    service->otherDevice["SLOT1"] = others;
    save(newer);
    frames();
    // Set only after the conflict has shown, so that it is the answer to the choice that fails to
    // come. The notice is still off after the 5 frames in choose() and on after 300 more, and the
    // menu stays until the service answers.
    service->isSlow = true;
    choose(Menu::State::KEEP_LOCAL);
    EXPECT_FALSE(Menu::instance->awaitsService->isOn());
    frames(300);
    EXPECT_TRUE(Menu::instance->awaitsService->isOn());
    answer();
    EXPECT_FALSE(menuIsOpen());
}

/// The start-up read failed, so the first upload could overwrite a whole game unseen.
TEST_F(Slots, ASlotThatWasNeverSeenIsReadAgainBeforeItsFirstUpload) {
    // UNDECIDED stands for a row in which no menu may open: the service has nothing, or the same
    // bytes. Only the last row expects a restart, and it comes after those that expect none.
    const struct {
        const char* what;
        Bytes onService;
        Menu::State choice;
        Bytes kept;
    } cases[] = {{"nothing there", {}, Menu::State::UNDECIDED, newer},
                 {"the same", newer, Menu::State::UNDECIDED, newer},
                 {"another game, ours kept", others, Menu::State::KEEP_LOCAL, newer},
                 {"another game, theirs kept", others, Menu::State::KEEP_REMOTE, others}};
    for (const auto& [what, onService, choice, kept] : cases) {
        SCOPED_TRACE(what);
        HalvaneSaveGame::Uninitialize();
        service->slots["SLOT1"] = onService;
        service->failures = {{"read SLOT1", Status::ErrorNetwork}};
        start();
        GameSave unseen("SLOT1");
        unseen.Load(false);
        EXPECT_EQ(unseen.found, GameSave::Found::noAnswer) << "it may hold a whole game";
        // As long as the read fails, the upload has to be held back, so not a single save may be
        // asked for in 20 frames. Once reading works, the bytes found decide between uploading and
        // asking.
        save(newer);
        frames(20);
        EXPECT_EQ(service->count("save SLOT1"), 0);
        service->failures.clear();
        frames();
        EXPECT_EQ(menuIsOpen(), choice != Menu::State::UNDECIDED);
        if (menuIsOpen()) choose(choice);
        EXPECT_EQ(service->slots["SLOT1"], kept);
        EXPECT_EQ(startedAnew(), choice == Menu::State::KEEP_REMOTE);
    }
}

TEST_F(Slots, WhatDoesNotGetThroughIsKeptInAFileAndSaid) {
    // Reads the numbered file that holds bytes the service hasn't taken; the result is empty if
    // there is no such file.
    const auto kept = [&](int number) {
        return data::read(folder.path / text::join("slots/SLOT1.unsaved", number));
    };
    const auto isSaid = [&] { return world->find("UnsavedNotice") != nullptr; };
    // The bytes can be stuck for two reasons: the slot was never read, which holds the upload
    // back, or the upload itself fails.
    for (const char* request : {"read SLOT1", "save SLOT1"}) {
        SCOPED_TRACE(request);
        HalvaneSaveGame::Uninitialize();
        service->failures = {{request, Status::ErrorNetwork}};
        start();
        save(older);
        frames(60);
        EXPECT_FALSE(isSaid()) << "it may be a hiccup";
        save(newer);
        world->frames(300);
        EXPECT_TRUE(isSaid());
        // The file must hold the latest bytes, not those that were waiting first.
        EXPECT_EQ(kept(1), std::string(data::asContent(newer)));

        service->failures.clear();
        // Emptied so that newer can get there only through an upload made after the failures have
        // ended. That upload also has to remove the notice and the file.
        service->slots.clear();
        frames(20);
        EXPECT_EQ(service->slots["SLOT1"], newer);
        EXPECT_FALSE(isSaid());
        EXPECT_FALSE(kept(1));
    }

    HalvaneSaveGame::Uninitialize();
    start();
    // Here the request stays open instead of failing, and after enough frames that must count the
    // same.
    service->isSlow = true;
    save(newer);
    world->frames(1000);
    EXPECT_TRUE(isSaid()) << "no answer is none, either";
    EXPECT_TRUE(kept(1));
    service->isSlow = false;
    answer();
    EXPECT_FALSE(isSaid());
    EXPECT_FALSE(kept(1));

    for (int run = 1; run <= 2; ++run) {
        HalvaneSaveGame::Uninitialize();
        service->failures = {{"read SLOT1", Status::ErrorNetwork}};
        start();
        save(newest);
        // The first run leaves file 1 behind, so the second has to write file 2 rather than
        // replace it.
        HalvaneSaveGame::FinishPendingSlots(1);
        EXPECT_TRUE(kept(run)) << "those of earlier runs stay";
    }
}

/// A link that leads to itself, as nothing else keeps root out.
TEST_F(Slots, AFolderThatNobodyMayLookIntoIsNoReasonToCrashAtTheEnd) {
    std::filesystem::create_symlink("slots", folder.path / "slots");
    // A failing read keeps the save from being uploaded, so leaving the game has to fall back on a
    // file below slots. That path can't be resolved, and the call must report false instead of
    // throwing.
    service->failures = {{"read SLOT1", Status::ErrorNetwork}};
    start();
    save(newer);
    EXPECT_FALSE(HalvaneSaveGame::FinishPendingSlots(1));
}

// --- Another player, and the end

TEST_F(Slots, NothingOfOnePlayerReachesTheNext) {
    service->slots = {{"SLOT1", older}, {"SLOT2", older}};
    start();
    service->isSlow = true;
    service->otherDevice["CONFIG"] = others;
    save(newer, "SLOT1");
    save(newer, "CONFIG");
    frames();
    PlatformSaveGame::Delete("SLOT1");  // waits for the upload
    save(newer, "SLOT2");               // waits for the next frame
    // Calls the service directly, without the frames of the fixture's answer(): the upload to
    // SLOT1 and the conflict in CONFIG have been answered, but the game hasn't heard of it when
    // the player changes.
    service->answer();                  // of the requests themselves
    service->asked.clear();
    HalvanePluginManager::ResetAllDataAndReset();
    frames();
    answer();
    // Only reads for the next player may follow. The waiting deletion of SLOT1 and the waiting
    // save to SLOT2 are dropped, so the service keeps newer in the one and older in the other.
    for (const std::string& request : service->asked) EXPECT_TRUE(request.starts_with("read"));
    EXPECT_EQ(service->slots["SLOT1"], newer);
    EXPECT_EQ(service->slots["SLOT2"], older);
}

TEST_F(Slots, AnOpenQuestionGoesWithItsPlayer) {
    start();
    service->otherDevice["SLOT1"] = others;
    save(newer);
    frames();
    ASSERT_TRUE(menuIsOpen());
    HalvanePluginManager::ResetAllDataAndReset();
    // Checked without a frame in between, so the reset itself has to close the menu.
    EXPECT_FALSE(menuIsOpen());
    EXPECT_FALSE(Menu::instance->menuOwned);
}

TEST_F(Slots, LeavingTheGameStoresWhatIsPending) {
    service->slots = {{"SLOT2", older}};
    start();
    service->isSlow = true;
    save(older);
    frames();
    save(newer);  // while the older bytes are on their way
    PlatformSaveGame::Delete("SLOT2");
    save(newest, "CONFIG");
    service->isSlow = false;
    // No frames run from here on, so this call alone has to finish the open upload, the bytes
    // waiting behind it, a deletion and a save that hasn't been sent.
    HalvaneSaveGame::FinishPendingSlots(1);
    EXPECT_EQ(service->slots["SLOT1"], newer);
    EXPECT_EQ(service->slots["CONFIG"], newest);
    EXPECT_FALSE(service->slots.contains("SLOT2"));
    EXPECT_EQ(world->log.errors(), Requests());
}

TEST_F(Slots, LeavingTheGameDoesNotWaitForEver) {
    start();
    service->isSlow = true;
    save(newer);
    // The service never answers, so the short limit has to end the wait, and the log names the
    // slot that was left behind.
    HalvaneSaveGame::FinishPendingSlots(0.01);
    EXPECT_EQ(world->log.errors(),
              Requests{"The slot SLOT1 was not stored before the game was left"});
}

// --- The menu

TEST_F(Slots, TheQuestionNamesBothCopiesAndTakesKeysAndPads) {
    world->add<Interface>();
    world->add<Input>();
    ScriptedInput hands;
    // The timestamp is shown in local time, so a fixed zone gives the same text on every machine.
    setenv("TZ", "UTC", 1);
    start();
    const struct {
        const char* slot;
        Bytes ours, theirs;
        bool isConfig;
    } cases[] = {{"SLOT1", storedSample("save-ordinary.bin"), others, false},
                 {"CONFIG", storedSample("config-ordinary.bin"), others, true}};
    for (const auto& [slot, ours, theirs, isConfig] : cases) {
        SCOPED_TRACE(slot);
        service->otherDevice[slot] = theirs;
        save(ours, slot);
        frames();
        ASSERT_TRUE(menuIsOpen());
        const Menu& menu = *Menu::instance;
        EXPECT_EQ(menu.saveHeaderText->object().isOn(), !isConfig);
        EXPECT_EQ(menu.useSaveRemoteText->object().isOn(), !isConfig);
        EXPECT_EQ(menu.configHeaderText->object().isOn(), isConfig);
        EXPECT_EQ(menu.useConfigLocalText->object().isOn(), isConfig);
        EXPECT_EQ(menu.localButtonTimestampText->text, "7/20/2021 12:34:56 PM");
        EXPECT_EQ(menu.localButtonDeviceText->text, "Test device");
        EXPECT_EQ(menu.remoteButtonTimestampText->text, "—") << "can't be read, but chosen";

        hands.tap(Key::space);  // nothing is chosen yet
        frames();
        EXPECT_TRUE(menuIsOpen());
        // One round uses the keyboard and the other the pad. Left selects this device's copy and
        // the next press confirms it, which is why ours must end up on the service.
        hands.tap(isConfig ? Binding(PadControl::dPadLeft) : Binding(Key::leftArrow));
        frames();
        hands.tap(isConfig ? Binding(PadControl::action1) : Binding(Key::enter));
        frames();
        EXPECT_FALSE(menuIsOpen());
        EXPECT_EQ(service->slots[slot], ours);
    }
}
