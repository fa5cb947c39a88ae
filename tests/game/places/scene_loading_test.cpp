/*
 * Asks the scene manager for levels in every awkward order and checks which scenes end up open,
 * how often the record was saved and whether time, fade and hero are back to normal. A load stops
 * the clock at once and finishes over the following steps, so the tests ask, settle and then
 * compare. Wishes made during a fade or another load wait their turn, and the later one wins.
 * Manager, fade, hero and record are shared through statics.
 */
#include <gtest/gtest.h>

#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/core/game_save.h"
#include "game/core/game_time.h"
#include "game/core/globals.h"
#include "game/core/screen_fade.h"
#include "game/core/touch_control_config.h"
#include "game/places/door_trigger.h"
#include "game/places/game_scene_manager.h"
#include "game/places/level_spawn.h"
#include "game/places/shortcut_door.h"
#include "game/rooms/environment_mesh_control.h"
#include "game/rooms/game_room.h"
#include "tests/game/core/memory_store.h"

namespace {

/// The game in a small level, with a record in the first slot.
class SceneLoader : public testing::Test {
protected:
    SceneLoader() {
        TouchControlConfig::isInitialized = true;
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        world.open("cell");  // its spawn point opens the rest
        settle();
        // Opening the first level may save as well. The count starts here, so that a test sees
        // only its own saves.
        store.saves = 0;
    }

    // A hundred steps are enough for a load and the fade after it. Tests that care about what
    // happens in between step by hand.
    void settle() { world.steps(100); }
    static std::vector<std::string> open() {
        std::vector<std::string> names;
        for (const Scene* scene : scenes::open()) names.push_back(scene->name);
        // Sorted, so the comparisons don't depend on the order in which the scenes were opened.
        std::sort(names.begin(), names.end());
        return names;
    }
    // Names in small letters sort behind the underscore, so the level comes last. "TitleScreen"
    // with its capital sorts before it, which is why the tests for the title write out their
    // lists.
    static std::vector<std::string> with(const std::string& level) {
        return {"_GAMEMANAGER", "_PLAYER", level};
    }

    MemoryStore store;
    TestWorld world;
    const Ref<GameSceneManager>& manager = GameSceneManager::instance;
};

}  // namespace

TEST_F(SceneLoader, AClosedWindowSavesDuringATalkToo) {
    // The talk pauses his input, which must not keep the game from saving when the window is
    // closed.
    PlayerGlobal::instance->PauseInput_Talk(*manager);
    manager->onQuit();
    EXPECT_EQ(store.saves, 1);
}

TEST_F(SceneLoader, LeadsFromLevelToLevel) {
    // A copy this time, which stays with this one hero. It can show whether he came along or was
    // replaced.
    const Ref<PlayerGlobal> player = PlayerGlobal::instance;
    ASSERT_TRUE(player);
    ASSERT_EQ(open(), with("cell"));
    // The paused enemies and the slowed hero are leftovers of the old level, which the load has to
    // clear away.
    AI_Brain::brainsPaused = true;
    player->speedMultiplier = 0.25f;

    GameSceneManager::LoadScene("yard", true);
    EXPECT_TRUE(manager->IsLoading());
    EXPECT_EQ(Clock::timeScale(), 0);
    // The save is made with the request itself, before a single step of the load.
    EXPECT_EQ(store.saves, 1);
    settle();
    EXPECT_EQ(open(), with("yard"));
    EXPECT_EQ(scenes::active().name, "yard");
    EXPECT_EQ(Clock::timeScale(), 1);
    EXPECT_FALSE(manager->IsLoading());
    EXPECT_FALSE(AI_Brain::brainsPaused);
    EXPECT_FALSE(ScreenFade::instance->IsFaded());
    EXPECT_EQ(PlayerGlobal::instance, player) << "the hero comes along";
    EXPECT_EQ(player->speedMultiplier, 1) << "without the spell of somebody whom he has left";

    manager->ReloadCurrentScene();
    settle();
    EXPECT_EQ(open(), with("yard"));
    // Loading a level keeps the hero, while reloading the current one destroys him and brings
    // another.
    EXPECT_FALSE(player);
    EXPECT_TRUE(PlayerGlobal::instance) << "a fresh hero";
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

TEST_F(SceneLoader, WaitsForTheFadeAndTakesTheLastWish) {
    GameSceneManager::DontSaveNext();
    // A fade is already running, so both wishes have to wait for its end, and the second replaces
    // the first.
    ScreenFade::instance->FadeOutBlack(0.2f);
    GameSceneManager::LoadSceneFadeOut("lvl_HallOfDoors", 1, true);
    GameSceneManager::LoadSceneFadeOut("yard", 1, true);
    while (ScreenFade::instance->IsFading()) {
        EXPECT_EQ(GameSceneManager::currentScene, "cell");
        world.steps(1);
    }
    settle();
    EXPECT_EQ(open(), with("yard"));
    EXPECT_EQ(store.saves, 0);

    GameSceneManager::LoadSceneFadeOut("cell", 1, true);
    // No fade is running this time. The load starts neither at once nor in these two steps, but in
    // the third.
    world.steps(2);
    EXPECT_EQ(GameSceneManager::currentScene, "yard") << "two idle frames more";
    world.steps(1);
    EXPECT_EQ(GameSceneManager::currentScene, "cell");
    settle();
    EXPECT_EQ(open(), with("cell"));
    EXPECT_EQ(store.saves, 1) << "only the next one was not to be saved";
}

// A wish during a load is neither lost nor started on top of it, whether it asks for a fade or
// not. Only the later level is open at the end.
TEST_F(SceneLoader, AWishDuringALoadComesAfterIt) {
    GameSceneManager::LoadScene("yard", false);
    GameSceneManager::LoadSceneFadeOut("lvl_HallOfDoors", 1, true);
    settle();
    EXPECT_EQ(open(), with("lvl_HallOfDoors"));

    GameSceneManager::LoadScene("yard", false);
    GameSceneManager::LoadScene("cell", false);
    settle();
    EXPECT_EQ(open(), with("cell"));
}

TEST_F(SceneLoader, TwoWishesInOneFrameLeaveOneLevelAndOneHero) {
    // The second wish is once the same level and once another. Starting both loads would leave two
    // levels, or two heroes.
    for (const char* second : {"yard", "cell"}) {
        GameSceneManager::LoadScene("yard", false);
        GameSceneManager::LoadScene(second, false);
        settle();
        EXPECT_EQ(open(), with(second));
        EXPECT_EQ(world.all<PlayerGlobal>(true).size(), 1u);
    }
}

TEST_F(SceneLoader, ALevelThatIsNotThereLeadsToTheFirstOne) {
    GameSceneManager::LoadScene("lvl_Nowhere", false);
    settle();
    EXPECT_EQ(open(), with("lvl_HallOfDoors"));
    EXPECT_EQ(world.log.errors(),
              std::vector<std::string>{"There is no level called \"lvl_Nowhere\"; going to "
                                       "lvl_HallOfDoors"});
}

TEST_F(SceneLoader, ABrokenLevelLeadsToTheTitle) {
    GameSceneManager::LoadScene("cut_off", false);
    settle();
    // The player's scene is gone as well, as the title has no hero. The clock must run again,
    // since the failed load had stopped it.
    EXPECT_EQ(open(), (std::vector<std::string>{"TitleScreen", "_GAMEMANAGER"}));
    EXPECT_EQ(Clock::timeScale(), 1);
}

TEST_F(SceneLoader, LeadsBackToTheTitleFromEverywhere) {
    for (const char* from : {"play", "a pause", "a load"}) {
        SCOPED_TRACE(from);
        // The Ref turns empty once these globals are destroyed. The title starts with a new set,
        // and the counts below make sure the old one isn't left beside it.
        const Ref<Globals> before = Globals::instance;
        GameSceneManager::LoadScene("yard", false);
        // For "a load" nothing is stepped, so the return comes while the yard is still being
        // loaded.
        if (from != std::string("a load")) settle();
        if (from == std::string("a pause")) GameTime::Hold(*PlayerGlobal::instance);
        store.saves = 0;
        GameSceneManager::ReturnToTitle();
        // A return to the title can't be replaced by a later wish, unlike an ordinary load.
        GameSceneManager::LoadScene("cell", false);  // too late
        for (int i = 0; i < 10; ++i) {
            world.steps(1);
            // The light has to come back without a break. A single frame in another state would
            // show as a flicker.
            EXPECT_TRUE(ScreenFade::instance->IsFadingIn()) << "frame " << i;
        }
        settle();
        EXPECT_EQ(open(), (std::vector<std::string>{"TitleScreen", "_GAMEMANAGER"}));
        EXPECT_EQ(store.saves, 1);
        EXPECT_FALSE(before);
        EXPECT_EQ(world.findAll("Singletons").size(), 1u);
        EXPECT_EQ(world.all<ScreenFade>(true).size(), 1u);
        EXPECT_EQ(Clock::timeScale(), 1);
        EXPECT_FALSE(ScreenFade::instance->IsFaded());
        EXPECT_EQ(GameSave::GetSaveData()->saveId, "") << "a new game would write into it";
        // The return has put another record in place, so the next pass gets one of the first slot
        // again.
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
    }
}

TEST_F(SceneLoader, DeathLeadsToTheSpawnPointWithAFreshHero) {
    const Ref<PlayerGlobal> dead = PlayerGlobal::instance;
    GameSave::currentSave->SetSpawnPoint("yard", "yard_door");
    manager->Respawn();
    // Both names are set by the call itself, so the door and the spawn point of the new level can
    // look for them as soon as they are there.
    EXPECT_EQ(DoorTrigger::currentTargetDoor, "yard_door");
    EXPECT_EQ(LevelSpawn::currentSpawnID, "yard_door");
    world.steps(30);
    EXPECT_EQ(ScreenFade::instance->fadeColor, Colour::black);
    settle();
    EXPECT_EQ(open(), with("yard"));
    EXPECT_FALSE(dead);
    EXPECT_TRUE(PlayerGlobal::instance);
}

TEST_F(SceneLoader, DeathLeadsToTheNearestUnlockedDoor) {
    // The doors start out locked, and the test unlocks them one after the other.
    const auto door = [](const char* key) {
        auto& made = createObject(key).add<ShortcutDoor>();
        made.keyId = key;
        return Ref(&made);
    };
    // Makes this the current room, which the next line relies on.
    world.first<GameRoom>()->ActivateRoom();
    GameRoom::currentRoom->shortcutDoor = door("rooms");
    auto& level = createObject("Environment").add<EnvironmentMeshControl>();
    level.defaultSceneDoor = door("levels");
    GameSave::currentSave->SetSpawnPoint("yard", "before");
    manager->Respawn();
    EXPECT_EQ(DoorTrigger::currentTargetDoor, "before");
    level.defaultSceneDoor->unlocked = true;
    // Nothing is stepped between the calls, so no load begins and only the choice is compared. An
    // unlocked door of the room goes before one of the level, and that goes before the saved spawn
    // point.
    manager->Respawn();
    EXPECT_EQ(DoorTrigger::currentTargetDoor, "levels");
    GameRoom::currentRoom->shortcutDoor->unlocked = true;
    manager->Respawn();
    EXPECT_EQ(DoorTrigger::currentTargetDoor, "rooms");
    // The record names the yard, but a door in this level was chosen, so it is this level that is
    // loaded again.
    EXPECT_EQ(manager->nextSceneName, "cell");
}

TEST_F(SceneLoader, TheRecordIsReadAgainWhenItIsAskedFor) {
    // The fixture's record was made in memory and never read. It counts as loaded only if the load
    // has really fetched this one from the store.
    store.slots["SLOT1"] = storedSample("save-ordinary.bin");
    GameSceneManager::ReloadSaveOnLoad();
    GameSceneManager::LoadScene("yard", false);
    settle();
    EXPECT_TRUE(GameSave::currentSave->IsLoaded());
    // The wish holds for one load. Otherwise later loads would throw away what was done since the
    // last save.
    EXPECT_FALSE(GameSceneManager::reloadSaveOnLoad);
}
