/*
 * Tests how the game deals with its platform: events about players, progress reports,
 * achievements, boards and stats, links, and the local slots and sign-in used when no service is
 * set. Events and answers may come from another thread, but their effect is checked after the main
 * thread has handled them, by a step of the world or a direct dispatch. Much of the state is
 * static; the fixture resets part of it, and tests that change the achievement interface, the
 * configuration or the environment put back or clear that themselves.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/core/links.h"
#include "game/core/game_config.h"
#include "game/platform/achievement_control.h"
#include "game/platform/sdk/messaging.h"
#include "game/platform/sdk/social.h"
#include "tests/game/platform/scripted_service.h"

using namespace Halvane;

namespace {

class Service : public testing::Test, protected ServiceWorld {
protected:
    // Writes each call down as a word or phrase, so that one comparison checks both what was heard
    // and in which order.
    struct Receiver : HalvaneEventReceiver {
        std::vector<std::string> heard;
        void OnHalvaneUIVisible() override { heard.push_back("visible"); }
        void OnHalvaneUIHidden() override { heard.push_back("hidden"); }
        void OnUserStateChange(const HalvaneSdk::HalvaneSdkState& state) override {
            const auto name = [](const auto& profile) {
                // A missing profile becomes "nobody", which tells it apart from a profile with an
                // empty id; that would read " to anna".
                return profile ? profile->playerId : std::string("nobody");
            };
            heard.push_back(name(state.previousProfile) + " to " + name(state.currentProfile));
        }
    };
    static void add(const std::string& event) { HalvaneEventSenderImpl::AddHalvaneEvent(event); }
};

}  // namespace

// --- Events

TEST_F(Service, EventsReachTheGameInOrderOnceAFrame) {
    const auto receiver = std::make_shared<Receiver>();
    Halvane::Event::RegisterEventReceiver(receiver);
    // Its part in each step is to pass queued events on to the receiver.
    world->make<SdkProvider>();
    // The thread is joined before the main thread looks, so the empty list below shows that events
    // wait for a frame and is no matter of luck.
    std::thread([] {
        add(R"({"eventId": "onHalvaneUiVisible", "more": 1})");
        add(R"({"eventName": "onHalvaneUiHidden"})");  // the older key
        add("no JSON, token=secret");
        ScriptedService::report("anna", "");
        add(R"({"eventId": "onUserStateChange", "eventMsg": "token=secret"})");
        add(R"({"eventId": "onWeather"})");
        add(R"({"eventId": "onHalvaneUiVisible"})");
    }).join();
    EXPECT_TRUE(receiver->heard.empty());
    // This step passes over the text that is no JSON and the user state with an unreadable
    // message, and ends at the unknown onWeather. The last event is therefore still queued.
    world->steps(1);
    std::vector<std::string> expected{"visible", "hidden", "nobody to anna"};
    EXPECT_EQ(receiver->heard, expected);
    world->steps(1);
    expected.push_back("visible");  // what stood behind an unknown event comes a frame later
    EXPECT_EQ(receiver->heard, expected);

    // One each for the text that is no JSON, the unreadable user state and the unknown event.
    EXPECT_EQ(world->log.errors().size(), 3u);
    // A broken event may carry a token, so the log must report the error without quoting the text.
    EXPECT_FALSE(world->log.has("secret"));
    Halvane::Event::RegisterEventReceiver(nullptr);
}

TEST_F(Service, AnswersOfOtherThreadsComeToTheMainThread) {
    world->make<SdkProvider>();
    std::vector<int> heard;
    std::thread([&] {
        // The outer answer adds another while it runs, and a single step must handle both. The
        // queue therefore has to accept additions while it is being worked through. The list needs
        // no lock, since both answers run on the main thread.
        ResponseManager::AddNewResponseFromAnyThread([&] {
            heard.push_back(1);
            ResponseManager::AddNewResponseFromAnyThread([&] { heard.push_back(2); });
        });
    }).join();
    EXPECT_TRUE(heard.empty());
    world->steps(1);
    EXPECT_EQ(heard, (std::vector<int>{1, 2}));
}

TEST_F(Service, TheGameStartsAnewOnlyForAnotherPlayer) {
    HalvanePluginManager::Init();
    world->make<SdkProvider>();
    // Nobody to anna and anna to anna keep the save; anna to ben and ben to nobody drop it.
    // Language codes match in either case, as ZH-HANS shows, and an unknown one such as xx gives
    // English. With nobody signed in the language is English too, whatever the report says.
    const struct {
        const char *now, *before, *language;
        bool ready, startsAnew;
        const char* gameLanguage;
    } cases[] = {{"", "", "de", false, false, "English"},
                 {"anna", "", "de", true, false, "German"},
                 {"anna", "anna", "ZH-HANS", true, false, "Chinese_Simplified"},
                 {"anna", "anna", "es-419", true, false, "SpanishLatAm"},
                 {"anna", "anna", "xx", true, false, "English"},
                 {"ben", "anna", "fr", true, true, "French"},
                 {"", "ben", "fr", false, true, "English"}};
    for (const auto& [now, before, language, ready, startsAnew, gameLanguage] : cases) {
        SCOPED_TRACE(text::join(before, " to ", now));
        // Needed in each round, since starting anew leaves isInitialized false.
        HalvanePluginManager::Init();
        GameSceneManager::IsChangingProfile = false;
        // Each round needs a save of its own, or the last check could not tell a dropped save from
        // one that never was.
        GameSave::CreateNewSave();
        ScriptedService::report(now, before, language);
        // Dispatched by hand and without a step, so the checks see the state the event itself
        // leaves.
        HalvaneEventSenderImpl::DispatchEventsToGameApp();
        EXPECT_EQ(HalvanePluginManager::hasProfile, ready);
        EXPECT_EQ(HalvanePluginManager::profileLanguage, gameLanguage);
        EXPECT_EQ(GameSceneManager::IsChangingProfile, startsAnew);
        EXPECT_EQ(HalvanePluginManager::isInitialized, !startsAnew);
        EXPECT_EQ(GameSave::currentSave == nullptr, startsAnew) << "the progress of somebody else";
    }
}

TEST_F(Service, LongPlayerIdsAreShortenedInTheLog) {
    HalvanePluginManager::Init();
    // Exactly sixteen characters, the longest id that is logged whole. The one below has 26, so
    // its first sixteen are followed by dots and the full length.
    ScriptedService::report("sixteen-letters-", "");
    // The same id on both sides, so that this report does not start the game anew.
    ScriptedService::report("abcdefghijklmnopqrstuvwxyz", "abcdefghijklmnopqrstuvwxyz");
    HalvaneEventSenderImpl::DispatchEventsToGameApp();
    EXPECT_TRUE(world->log.has("Current User Info: , locale=en--, playerId=sixteen-letters- }"));
    EXPECT_TRUE(world->log.has("playerId=abcdefghijklmnop...(26) }"));
}

// --- Progress

TEST_F(Service, CertainKeysTellTheServiceOfTheProgress) {
    using Sent = std::vector<std::pair<std::string, std::string>>;
    // Spells the expected JSON out by hand, so that the names and order of the fields are tested
    // and not just repeated from the code that writes them.
    const auto checkpoint = [](int number, const std::string& name, const std::string& type) {
        return std::pair<std::string, std::string>{
            "game.inGame.ProgressCheckpointComplete",
            text::join(R"({"checkpointNumber":)", number, R"(,"checkpointName":")", name,
                       R"(","checkpointType":")", type, "\"}")};
    };
    const std::pair<std::string, std::string> newGame{"game.inGame.NewGameStart", "{}"};
    // Once the first experience is complete its own events fall silent, while the new game, the
    // checkpoints and the end of the game are still reported. One key can send two events, whose
    // order counts, as with c_loddead. ach_owls stands for the keys that send nothing.
    const struct {
        const char* key;
        Sent sent, sentLater;  // before and after the first experience has been completed
    } cases[] = {
        {"cts_bus", {newGame, {"game.inGame.FTUEStart", "{}"}}, {newGame}},
        {"cts_handler",
         {{"game.inGame.FTUEStepComplete",
           R"({"stepNumber":1,"stepName":"Handler","stepDesc":"Chat with Chandler the Handler"})"}},
         {}},
        {"fomo_intro",
         {{"game.inGame.FTUEStepComplete",
           R"({"stepNumber":2,"stepName":"ForestMotherIntro","stepDesc":"Met the tutorial boss. )"
           R"(Once it is slain the FTUE completes."})"}},
         {}},
        {"bosskill_forestmother", {{"game.inGame.FTUEComplete", "{}"}}, {}},
        {"c_grandead",
         {checkpoint(1, "BOSS_GRANDMA", "Defeated Grandma boss.")},
         {checkpoint(1, "BOSS_GRANDMA", "Defeated Grandma boss.")}},
        {"c_loddead",
         {checkpoint(5, "BOSS_LORDOFDOORS", "Final boss has been defeated."),
          {"game.inGame.GameComplete", "{}"}},
         {checkpoint(5, "BOSS_LORDOFDOORS", "Final boss has been defeated."),
          {"game.inGame.GameComplete", "{}"}}},
        {"ach_owls", {}, {}}};
    for (const bool later : {false, true}) {
        GameConfig::gameConfig.ftueComplete = later;
        for (const auto& one : cases) {
            service->progress.clear();
            // Set in a new, temporary save, so the key was not set there before.
            GameSave().SetKeyState(one.key, true);
            EXPECT_EQ(service->progress, later ? one.sentLater : one.sent) << one.key;
        }
    }
    // The configuration is static and would carry the flag into later tests.
    GameConfig::gameConfig.ftueComplete = false;
}

TEST(InGameEvent, LeavesOutWhatSaysNothing) {
    // Generic parameters let the description be a text or std::nullopt.
    const auto step = [](auto name, auto description) {
        return FirstTimeUserExperienceStepComplete(1, name, description).ToJson();
    };
    // An empty or missing description drops its field, while an empty name stays. A single space
    // already counts as a description.
    EXPECT_EQ(step("a", ""), R"({"stepNumber":1,"stepName":"a"})");
    EXPECT_EQ(step("a", std::nullopt), R"({"stepNumber":1,"stepName":"a"})");
    EXPECT_EQ(step("", " "), R"({"stepNumber":1,"stepName":"","stepDesc":" "})");
    EXPECT_EQ(step(R"(say "a\b")", ""), R"({"stepNumber":1,"stepName":"say \"a\b\""})");
    // Custom passes its text on unchecked, so whoever makes one has to supply valid JSON.
    EXPECT_EQ(Custom("own", "not {json").ToJson(), "not {json");
    // Inside a map an empty value is kept, unlike the empty description above.
    EXPECT_EQ(EventJson()
                  .add("list", std::vector<std::string>{"a", "\""})
                  .add("map", std::map<std::string, std::string>{{"k", "v"}, {"l", ""}})
                  .add("on", true)
                  .add("half", 0.5)
                  .text(),
              R"({"list":["a","\""],"map":{"k":"v","l":""},"on":true,"half":0.5})");
}

TEST_F(Service, ThePlatformHearsOfAnAchievementOnce) {
    struct Platform : StubAchievementInterface {
        std::vector<std::string> unlocked;
        int syncs = 0;
        void UnlockAchievement(std::string_view id) override { unlocked.emplace_back(id); }
        void SyncAchievements() override { ++syncs; }
    };
    auto made = std::make_unique<Platform>();
    // Stays valid after the move, until the interface is replaced at the end of the test.
    const Platform& platform = *made;
    AchievementControl::achievementInterface = std::move(made);
    // Static as well: an achievement remembered from another test would not be told to the
    // platform again.
    AchievementControl::unlockedAchievements.clear();

    // Without a current save the call must neither fail nor create one.
    AchievementControl::UnlockAchievement("ach_owls");  // nobody plays
    EXPECT_FALSE(GameSave::currentSave);
    GameSave::CreateNewSave();
    AchievementControl::UnlockAchievement("ach_owls");
    AchievementControl::SetStatValue("stat_owls", 2, 3);
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("ach_owls"));
    EXPECT_EQ(GameSave::currentSave->GetCountKey("stat_owls"), 2);

    // A save from elsewhere, with four achievements: one already told, two new and one the game
    // does not know.
    GameSave older;
    for (const char* id : {"ach_truth", "ach_game", "ach_owls", "ach_unheard_of"})
        older.SetKeyState(id, true);
    AchievementControl::CheckAchievementsInSaveFile(&older);
    // A null save is accepted and unlocks nothing.
    AchievementControl::CheckAchievementsInSaveFile(nullptr);
    // ach_owls is not repeated and ach_unheard_of is not passed on. ach_game comes before
    // ach_truth although the keys were set the other way round, so the order is not that of
    // setting.
    EXPECT_EQ(platform.unlocked, (std::vector<std::string>{"ach_owls", "ach_game", "ach_truth"}));
    EXPECT_EQ(platform.syncs, 3);
    // Destroys the Platform that the reference above points to, so it has to come after the last
    // check.
    AchievementControl::achievementInterface = std::make_unique<StubAchievementInterface>();
}

// --- Players, boards and messages

TEST(ServiceAnswers, KeepOnlyWhatIsComplete) {
    namespace Plain = SerializableLeaderboardsModels;
    // The page is filled step by step: with one cursor missing it is dropped whole, however good
    // its entries are.
    Plain::LeaderboardEntryPage page;
    page.startCursor = "a";
    page.leaderboardEntries = {{1, 2, 300, Plain::LeaderboardPlayerIdentity{"anna", ""}}};
    EXPECT_FALSE(LeaderboardEntriesResult(LeaderboardStatus::Ok, page).page) << "no end cursor";
    page.endCursor = "b";
    const LeaderboardEntriesResult whole(LeaderboardStatus::Ok, page);
    ASSERT_TRUE(whole.page);
    EXPECT_EQ(whole.page->leaderboardEntries.at(0).playerIdentity.playerId, "anna");
    // An empty handle arrives as no handle at all, and the entry is kept without it.
    EXPECT_FALSE(whole.page->leaderboardEntries.at(0).playerIdentity.handle);

    SerializableStatModels::SerializedSubmitStatResponse answer;
    answer.submittedStat = {"kills", 3};
    // The name decides: without one the stat counts as missing, even though it has a value of 9.
    answer.aggregatedStat = {"", 9};
    const Stats::SubmitStatResult stats(answer);
    EXPECT_EQ(stats.submittedStat->value, 3);
    EXPECT_FALSE(stats.aggregatedStat);
}

TEST_F(Service, WhatADeviceLacksIsSaidOrThrown) {
    // A call that returns nothing can do with a line in the log. Those below owe the caller a
    // result, so they throw at once instead of handing out a task.
    SecondScreenInputController::SetActiveLayout("map");
    EXPECT_TRUE(world->log.has("SecondScreenInputController - Not supported on current platform"));
    EXPECT_THROW(Stats::SubmitStat({"kills", 1}), NotImplemented);
    EXPECT_THROW(Leaderboards::GetTopEntries("kills", 10), NotImplemented);

    // The log may say that a token came, but not which.
    HalvaneMessaging::OnPushToken("secret");
    EXPECT_TRUE(world->log.has("OnPushToken arrived"));
    EXPECT_FALSE(world->log.has("secret"));
}

TEST_F(Service, OneHandlerKeepsTheLastLink) {
    // The link the game was started with; a handler takes it over when it is made.
    links::ofStart = "veilgate://hall";
    auto& first = world->make<HalvaneDeepLinkHandler>();
    EXPECT_EQ(first.deeplinkURL, "veilgate://hall");
    links::ofStart.clear();
    // Held by a Ref, which turns null when its object is destroyed. The step below removes the
    // second handler, and a plain reference would be left dangling.
    const Ref<HalvaneDeepLinkHandler> second = &world->make<HalvaneDeepLinkHandler>();
    world->steps(1);
    EXPECT_FALSE(second);
    // A link opened later reaches the handler that stayed, and replaces the one from the start.
    links::opened("veilgate://court");
    EXPECT_EQ(HalvaneDeepLinkHandler::Instance->deeplinkURL, "veilgate://court");
}

// --- Without the service

TEST_F(Service, OfflineTheSlotsAreFilesOfTheDataFolder) {
    // Without an implementation the provider falls back to local files. The scripted service must
    // not be used from here on.
    SdkProvider::UseImplementation(nullptr);
    // Asks that a task is still open when handed out and complete one step later, so callers
    // cannot come to rely on an answer within the call.
    const auto result = [&](const auto& task) {
        EXPECT_FALSE(task.IsCompleted()) << "not in the frame that asked";
        world->steps(1);
        EXPECT_TRUE(task.IsCompleted());
        return task.GetResult();
    };
    using Cloud = HalvaneCloudSave;
    using Status = Cloud::CloudSaveStatus;
    // A zero, a byte above 127 and both line-end characters: handling the data as text could cut
    // it short or alter it.
    const Bytes bytes{0, 255, 10, 13};
    EXPECT_EQ(result(Cloud::ReadSlot("SLOT1")).status, Status::ErrorUnknownSlotId);
    EXPECT_EQ(result(Cloud::SaveSlot("SLOT1", {bytes, {}})).status, Status::Ok);
    // The id becomes a file name, so one with a path in it is refused and cannot reach outside the
    // slots folder.
    EXPECT_EQ(result(Cloud::SaveSlot("../SLOT1", {bytes, {}})).status, Status::ErrorValidation);
    // The length is given because the text begins with a zero, where a plain literal would end.
    EXPECT_EQ(data::read(folder.path / "slots/SLOT1"), std::string("\0\xff\n\r", 4));
    EXPECT_EQ(result(Cloud::ReadSlot("SLOT1")).slotInfo.data, bytes);
    // A file beside the slot whose name is no slot id; the listing below must leave it out.
    data::write(folder.path / "slots/SLOT1.unreadable1", "a copy");
    EXPECT_EQ(result(Cloud::GetSlotIds()).slotIds, std::vector<std::string>{"SLOT1"});
    EXPECT_EQ(result(Cloud::DeleteSlot("SLOT1")).status, Status::Ok);
    EXPECT_EQ(result(Cloud::ReadSlot("SLOT1")).status, Status::ErrorUnknownSlotId);
}

TEST_F(Service, OfflineThePlayerSignsInOnceInTheDesktopsLanguage) {
    // The part after the dot does not matter. The country does for Chinese and Spanish: CN gives
    // the simplified script and MX the Latin American variant, while de_AT is simply German. C and
    // POSIX name no language and give English.
    const struct {
        const char *locale, *language;
    } cases[] = {{"de_AT.UTF-8", "German"},  {"fr", "French"},
                 {"zh_HK.UTF-8", "Chinese"}, {"zh_CN", "Chinese_Simplified"},
                 {"es_ES.UTF-8", "Spanish"}, {"es_MX.UTF-8", "SpanishLatAm"},
                 {"C.UTF-8", "English"},     {"POSIX", "English"}};
    // Drops the implementation each time, so that Init signs the player in afresh and reads the
    // environment again.
    const auto signIn = [] {
        SdkProvider::UseImplementation(nullptr);
        HalvanePluginManager::isInitialized = false;
        HalvanePluginManager::Init();
        HalvaneEventSenderImpl::DispatchEventsToGameApp();
        EXPECT_TRUE(HalvanePluginManager::InitializedAndReady());
        return HalvanePluginManager::profileLanguage;
    };
    // Has to go first, because it outranks LC_ALL, as the check after the loop shows.
    unsetenv("LANGUAGE");
    for (const auto& [locale, language] : cases) {
        setenv("LC_ALL", locale, 1);
        EXPECT_EQ(signIn(), language) << locale;
    }
    setenv("LC_ALL", "en_US.UTF-8", 1);
    // A list in order of preference, whose first entry wins.
    setenv("LANGUAGE", "de:en_US", 1);
    EXPECT_EQ(signIn(), "German") << "the formats alone are those of another country";
    // The environment belongs to the whole process, so later tests would see these values.
    unsetenv("LANGUAGE");
    unsetenv("LC_ALL");

    // The player leaves, which starts the game anew and leaves it uninitialised. The Init below
    // runs on the same implementation, which must not sign the player in a second time.
    ScriptedService::report("", "local");
    HalvaneEventSenderImpl::DispatchEventsToGameApp();
    HalvanePluginManager::Init();
    HalvaneEventSenderImpl::DispatchEventsToGameApp();
    EXPECT_FALSE(HalvanePluginManager::hasProfile) << "who has signed out stays out";
}
