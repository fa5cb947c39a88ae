/*
 * Tests the C++ side of the service against Java code that really runs. Each test loads the
 * library, installs HalvaneSdkAndroidImpl in SdkProvider, and then calls the static interfaces or
 * the implementation itself. Answers come back asynchronously, so a test passes its task to
 * answer, which steps the world until the task is complete. Through standIn a test reads which
 * calls reached Java and makes the service report a change of player. The last three tests drop
 * that implementation and let the settings file decide.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/core/assets.h"
#include "game/core/dialogue_manager.h"
#include "game/platform/sdk/android/halvane_sdk_android_impl.h"
#include "tests/game/platform/scripted_service.h"

// The service by way of its Java library, for which the classes in stand_in_service stand in.

using namespace Halvane;

namespace {

constexpr const char* library = "java/stand_in_service.jar";

class JavaService : public testing::Test, protected ServiceWorld {
protected:
    void SetUp() override {
        // A skipped SetUp keeps the test body from running but not TearDown, which is why TearDown
        // asks the same question again.
        if (!java::isAvailable()) GTEST_SKIP() << "built without a Java development kit";
        ASSERT_TRUE(java::addLibrary(assets::programFolder() / library));
        auto made = std::make_unique<HalvaneSdkAndroidImpl>();
        // The pointer is taken before the move, because SdkProvider owns the implementation
        // afterwards.
        sdk = made.get();
        SdkProvider::UseImplementation(std::move(made));
    }
    void TearDown() override {
        if (!java::isAvailable()) return;
        // The field is empty if the test never got as far as creating a service, and then there is
        // nothing to finish.
        if (const java::Object service = standIn()) service.call("finish");
    }

    /// Java answers when it likes.
    template <class Condition>
    void waitFor(Condition isTrue) {
        using namespace std::chrono;
        // Gives up after 20 seconds, so an answer that never comes fails the test and does not
        // hang it. Stepping the world lets answers be handed over on this thread while Java works
        // on its own.
        const auto end = steady_clock::now() + seconds(20);
        while (!isTrue() && steady_clock::now() < end) {
            world->steps(1);
            std::this_thread::sleep_for(milliseconds(1));
        }
        ASSERT_TRUE(isTrue());
    }
    template <class Result>
    Result answer(const SdkTask<Result>& task) {
        waitFor([&] { return task.IsCompleted(); });
        // A failed ASSERT leaves only waitFor, not its caller, so the task may still be open here.
        // The caller then gets an empty result.
        return task.IsCompleted() ? task.GetResult() : Result();
    }

    // Writes a settings file into the test's own folder and adds that folder as an asset root, so
    // that the game finds it. The implementation from SetUp is dropped last, and the next use of
    // the service chooses by these settings.
    void nameLibrary(const std::string& name) {
        data::write(folder.path / "settings/service.json", R"({"javaLibrary": ")" + name + "\"}");
        assets::addRoot(folder.path);
        SdkProvider::UseImplementation(nullptr);  // the choice is open again
    }

    static java::Object standIn() {
        return java::Object::staticField("halvane.api.HvgSdk", "latest");
    }
    // The calls are kept as one text, so any part of a call will do, such as its name without the
    // arguments.
    static bool wasCalled(const std::string& call) {
        return standIn().field("calls").text()->find(call) != std::string::npos;
    }

    // Borrowed from SdkProvider, so it must not be used once nameLibrary has dropped the
    // implementation.
    HalvaneSdkAndroidImpl* sdk = nullptr;
};

Bytes bytesOf(std::string_view text) { return {text.begin(), text.end()}; }

}  // namespace

// --- Slots

TEST_F(JavaService, EveryAnswerToAReadCompletesIt) {
    using Status = HalvaneCloudSave::CloudSaveStatus;
    // The name of the slot tells the Java side how to fail. Only an unknown slot has a status of
    // its own; silence, an exception and unreadable text all become ErrorUnknown. Each must still
    // complete the task, or answer would wait out its 20 seconds.
    const struct {
        const char* slot;
        Status status;
    } cases[] = {{"never saved", Status::ErrorUnknownSlotId},
                 {"broken by silence", Status::ErrorUnknown},
                 {"broken by throwing", Status::ErrorUnknown},
                 {"broken text", Status::ErrorUnknown}};
    for (const auto& [slot, status] : cases) {
        const auto result = answer(HalvaneCloudSave::ReadSlot(slot));
        EXPECT_EQ(result.status, status) << slot;
        EXPECT_FALSE(result.slotInfo.data) << slot;
        EXPECT_FALSE(result.conflictResolution) << slot;
    }

    // In a conflict the slot itself carries no data; both versions come in conflictResolution, for
    // the caller to choose from.
    const auto conflict = answer(HalvaneCloudSave::ReadSlot("broken in two"));
    EXPECT_EQ(conflict.status, Status::SlotConflict);
    EXPECT_FALSE(conflict.slotInfo.data);
    ASSERT_TRUE(conflict.conflictResolution);
    EXPECT_EQ(conflict.conflictResolution->local.data, bytesOf("local"));
    EXPECT_EQ(conflict.conflictResolution->local.serverSyncTimestamp, "1");
    EXPECT_EQ(conflict.conflictResolution->remote.data, bytesOf("remote"));
}

TEST_F(JavaService, TheLargestSaveComesBackAndStaysOutOfTheLog) {
    EXPECT_EQ(answer(HalvaneCloudSave::GetSlotIds()).slotIds, std::vector<std::string>());
    Bytes bytes(768000);
    // The second term shifts the pattern, so that it does not repeat every 256 bytes: byte 0 is 0,
    // while byte 256 is 1792 + 1, which is 1 in eight bits. A lost or swapped block would
    // therefore show.
    for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = std::uint8_t(i * 7 + i / 251);
    // An empty save and no save at all are different values, and each has to come back as what it
    // was.
    for (const std::optional<Bytes>& saved :
         std::vector<std::optional<Bytes>>{bytes, Bytes(), std::nullopt}) {
        answer(HalvaneCloudSave::SaveSlot("SLOT1", {saved, {}}));
        EXPECT_TRUE(answer(HalvaneCloudSave::ReadSlot("SLOT1")).slotInfo.data == saved);
    }
    // No line may reach 1000 characters, which the bytes of the large save would by far exceed.
    for (const std::string& line : world->log.all()) EXPECT_LT(line.size(), 1000u);

    EXPECT_EQ(answer(HalvaneCloudSave::GetSlotIds()).slotIds, std::vector<std::string>{"SLOT1"});
    answer(HalvaneCloudSave::ResolveConflict("SLOT1",
                                             HalvaneCloudSave::CloudSaveResolution::KeepRemote));
    // KeepRemote reaches Java as the number 1.
    EXPECT_TRUE(wasCalled("resolveConflict[SLOT1, 1]"));
    answer(HalvaneCloudSave::DeleteSlot("SLOT1"));
    EXPECT_FALSE(answer(HalvaneCloudSave::ReadSlot("SLOT1")).slotInfo.data);
}

// --- Leaderboards, stats and players

TEST_F(JavaService, LeaderboardsComePageByPage) {
    EXPECT_EQ(sdk->GetLeaderboards(), sdk->GetLeaderboards());
    const auto nobody = answer(Leaderboards::GetTopEntries("broken by silence", 2));
    EXPECT_EQ(nobody.status, LeaderboardStatus::ErrorUnknown);

    // Three are asked for but one is missing from the answer, so two entries remain. The last
    // keeps rank 3: ranks come from the entries and not from their position.
    const auto top = answer(Leaderboards::GetTopEntries("broken by a hole", 3));
    ASSERT_TRUE(top.page);
    ASSERT_EQ(top.page->leaderboardEntries.size(), 2u);
    const LeaderboardEntry& last = top.page->leaderboardEntries[1];
    EXPECT_EQ(last.playerIdentity.handle, "Chloé");
    EXPECT_EQ(last.rank, 3);
    // Too large for 32 bits, so the score must stay 64 bits wide all the way from Java.
    EXPECT_EQ(last.score, 4'999'999'998);
    EXPECT_TRUE(top.page->hasMoreAfterEnd);

    // The cursor of the first page leads on to the next. Java sees it as "after 3", with the
    // direction After as 1.
    const auto more = answer(
        Leaderboards::GetMoreEntries("board", 10, top.page->endCursor, FetchDirection::After));
    EXPECT_TRUE(wasCalled("getMoreEntries[board, after 3, 10, 1]"));
    // The owl lies outside the basic plane: Java holds it as two UTF-16 units, which have to
    // become one UTF-8 character.
    EXPECT_EQ(more.page->leaderboardEntries.back().playerIdentity.handle, "Emil 🦉");
    EXPECT_FALSE(more.page->hasMoreAfterEnd);

    EXPECT_EQ(answer(Leaderboards::GetCurrentPlayerEntry("board")).entry->rank, 1);
    EXPECT_EQ(answer(Leaderboards::GetLeaderboardInfo("board")).leaderboardInfo->count, 5);
}

TEST_F(JavaService, ASubmissionThatFailedStillSaysWhatWasSubmitted) {
    // Beyond the range of 32 bits, so a value cut short on its way would be noticed.
    const std::int64_t value = 5'000'000'000;
    const auto failed = answer(Stats::SubmitStatNow({"broken", value}));
    EXPECT_EQ(failed.status, Stats::StatsStatus::ErrorUnknownStat);
    EXPECT_EQ(failed.submittedStat->value, value);
    EXPECT_FALSE(failed.aggregatedStat);

    // Nobody waits for this one, yet the sum in the next answer must already contain it.
    Stats::SubmitStat({"kills", value});
    EXPECT_EQ(answer(Stats::SubmitStatNow({"kills", 1})).aggregatedStat->value, value + 1);
    EXPECT_EQ(answer(Stats::GetAggregatedStat("kills")).aggregatedStat->value, value + 1);
    EXPECT_FALSE(answer(Stats::GetAggregatedStat("never")).aggregatedStat);
}

TEST_F(JavaService, PlayersAreKnownOrNot) {
    EXPECT_EQ(HalvanePlayerIdentity::GetCurrentPlayer()->handle, "The great anna");
    // The report changes who plays; after it there is no current player.
    standIn().call("report", "", "anna");
    EXPECT_FALSE(HalvanePlayerIdentity::GetCurrentPlayer());

    // One request answers for each ID separately, so an unknown player does not spoil the entry of
    // a known one.
    const auto found = answer(HalvanePlayerIdentity::GetPlayerIdentities({"ben", "notfound"}));
    EXPECT_EQ(found.identities->at("ben").playerIdentity->handle, "The great ben");
    EXPECT_EQ(found.identities->at("notfound").status, PlayerIdentityStatus::NotFound);
    EXPECT_FALSE(found.identities->at("notfound").playerIdentity);
}

// --- The game

TEST_F(JavaService, WhatJavaThrowsReachesTheCaller) {
    // Caught by hand because the text matters too: it holds the Java class and its message. FAIL
    // covers the case that nothing is thrown.
    try {
        HalvaneSdk::LogInGameEvent(Custom("broken event", "{}"));
        FAIL();
    } catch (const java::Exception& exception) {
        EXPECT_STREQ(exception.what(), "java.lang.IllegalStateException: no such event");
    }
    EXPECT_THROW(standIn().call("noSuchMethod"), java::Exception);
    EXPECT_THROW(java::Object::make("NoSuchClass"), java::Exception);
}

TEST_F(JavaService, WhoPlaysIsToldOnTheMainThread) {
    struct Receiver : HalvaneEventReceiver {
        std::vector<std::string> players;
        std::thread::id thread;
        void OnHalvaneUIVisible() override {}
        void OnHalvaneUIHidden() override {}
        void OnUserStateChange(const HalvaneSdk::HalvaneSdkState& state) override {
            // The profile is read without a check, so this receiver only suits reports that name a
            // player.
            players.push_back(state.currentProfile->playerId);
            thread = std::this_thread::get_id();
        }
    };
    const auto receiver = std::make_shared<Receiver>();
    Halvane::Event::RegisterEventReceiver(receiver);
    world->make<SdkProvider>();
    // The version is of no interest here; the call is a first use, which starts the service.
    sdk->GetNativeSdkVersion();
    standIn().call("report", "ben", "anna");
    // Two changes are due: anna, who plays from the start, and ben from the report above.
    waitFor([&] { return receiver->players.size() == 2; });
    EXPECT_EQ(receiver->players, (std::vector<std::string>{"anna", "ben"}));
    EXPECT_EQ(receiver->thread, std::this_thread::get_id());
    // The registration is static and would otherwise outlast this test.
    Halvane::Event::RegisterEventReceiver(nullptr);
}

TEST_F(JavaService, AFailedStartIsTriedAgainAtTheNextUse) {
    const java::Object activity = java::Object::make("veilgate.GameActivity");
    // While the activity is stopped the service cannot start. A direct call then throws, a task
    // completes with ErrorUnknown, and setting the locale goes on without it.
    activity.call("stop");
    EXPECT_THROW(sdk->GetNativeSdkVersion(), java::Exception);
    EXPECT_EQ(answer(sdk->ReadSlot("SLOT1")).status,
              HalvaneCloudSave::CloudSaveStatus::ErrorUnknown);
    EXPECT_NO_THROW(DialogueManager::SetHalvaneLocale(DialogueManager::Language::German));
    // The same sdk object works from here on, so the failed start must not be remembered as final.
    activity.call("start");
    EXPECT_EQ(sdk->GetNativeSdkVersion(), "4.2");
}

TEST_F(JavaService, CrashReportsNameThePlayerOfTheMoment) {
    sdk->SetupCrashReporter();
    world->make<SdkProvider>();
    HalvanePluginManager::Init();
    waitFor([] { return HalvanePluginManager::hasProfile; });
    // One more than is kept: 100 remain, and the oldest of them is "step 2.".
    for (int i = 1; i <= 101; ++i) sdk->LeaveBreadcrumb(text::join("step ", i, '.'));
    standIn().call("report", "ben", "");
    // The exceptions must wait for this line, or the reports could still name the player before
    // ben.
    waitFor([&] { return world->log.has("guid=guid of ben"); });
    for (int i = 0; i < 25; ++i) HalvaneSdk::LogHandledException(std::runtime_error("oh no"));

    std::vector<std::string> reports;
    // The order of a directory is unspecified, so reports[0] may be any of the 20. That does no
    // harm, as the fields looked at below are the same in each.
    for (const auto& file : std::filesystem::directory_iterator(folder.path / "crash_reports"))
        reports.push_back(*data::read(file));
    ASSERT_EQ(reports.size(), 20u) << "the newest";
    std::string problem;
    const Json report = Json::parse(reports[0], problem);
    EXPECT_EQ(report["exception"].text(), "oh no");
    EXPECT_EQ(report["metadata"]["User"]["guid"].text(), "guid of ben");
    EXPECT_EQ(report["metadata"]["Halvane"]["nativeSdkVersion"].text(), "4.2");
    EXPECT_EQ(report["breadcrumbs"].list().size(), 100u);
    EXPECT_EQ(report["breadcrumbs"].list()[0]["message"].text(), "step 2.");
}

TEST_F(JavaService, ADesktopStartsUpWithTheLibraryThatTheSettingsName) {
    nameLibrary(library);
    // From here the game starts up on its own, and the test only waits for the title screen.
    world->open("_Setup_scene");
    waitFor([] { return scenes::isOpen("TitleScreen"); });
    EXPECT_EQ(HalvanePluginManager::profileLanguage, "German");
    for (const char* slot : {"SLOT1", "SLOT2", "CONFIG"})
        EXPECT_TRUE(wasCalled(text::join("readSlot[", slot, "]")));
    EXPECT_TRUE(wasCalled("showHalvaneAccessButton"));
    EXPECT_FALSE(world->log.has("secret")) << "the access token";
    EXPECT_EQ(world->log.errors(), std::vector<std::string>{});
}

TEST_F(JavaService, WithoutTheLibraryTheGameIsOffline) {
    // No such file is there, so the game goes on without the service: the version reads
    // "unversioned" and the log holds a single error.
    nameLibrary("java/missing.jar");
    EXPECT_EQ(HalvaneSdk::GetSdkVersion(), "unversioned");
    EXPECT_EQ(world->log.errors().size(), 1u);
}

TEST_F(JavaService, ADesktopWhoseLibraryFailsStillStartsUp) {
    nameLibrary(library);
    const java::Object activity = java::Object::make("veilgate.GameActivity");
    // Stopped just while the scene opens, so the library is found but the service fails to start.
    // The title screen must still come, with one error in the log and no repeats.
    activity.call("stop");
    world->open("_Setup_scene");
    activity.call("start");
    waitFor([] { return scenes::isOpen("TitleScreen"); });
    EXPECT_EQ(world->log.errors().size(), 1u);
}
