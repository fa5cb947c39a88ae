/*
 * Loads real levels and checks what happens to the player just after he arrives by each way in.
 * The fixture opens the level once so that ways() can collect its doors, beetles and spawn points;
 * each test then goes through that list, and arrive() loads the level afresh for each way. Loading
 * and walking take many steps, so the tests follow them through the world's log and through
 * PlayerGlobal::instance.
 */
#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/virtual_camera.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/core/game_save.h"
#include "game/core/touch_control_config.h"
#include "game/places/door_trigger.h"
#include "game/places/force_spawn_point.h"
#include "game/places/game_scene_manager.h"
#include "game/places/shortcut_door.h"
#include "game/world/objects/set_pieces/forest_buggy.h"
#include "tests/game/core/memory_store.h"
#include "tests/support/test_world.h"

namespace {

/// Comes into a level by each of its ways.
class Arrivals : public testing::TestWithParam<const char*> {
protected:
    // Holds names and paths instead of pointers, because the level is loaded anew for each way and
    // its objects are then others.
    struct Way {
        std::string name;
        Arrival arrival;
        std::string door;  // of the same level, by which he then comes
    };

    Arrivals() {
        TouchControlConfig::isInitialized = true;
        world.add<Physics>();
        world.add<Navigation>();
        world.add<Animation>();
        world.add<VirtualCameras>();
        world.add<Input>();
        // The systems are added before the first scene opens, and the level is opened only after
        // that scene has had ten steps.
        world.waitForLoads = true;
        world.open("cell");  // its spawn point opens the rest
        world.steps(10);
        openLevel({});
    }
    // The current save is static. This body runs before the members are destroyed, so the save is
    // let go while the store still exists.
    ~Arrivals() override { GameSave::currentSave.reset(); }

    void openLevel(Arrival arrival) {
        // A new save for each arrival, so nothing done on the previous one carries over. Only the
        // keys in doneBefore that belong to the chosen door are set.
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        for (const auto& [door, key] : doneBefore)
            if (arrival.door == door) GameSave::currentSave->SetKeyState(key, true);
        arrival.scene = GetParam();
        // Tells the arrival whether the player's scene is already open, which differs between the
        // first load and later ones.
        arrival.freshPlayer = scenes::isOpen("_PLAYER");
        GameSceneManager::LoadScene(arrival);
        // Steps at least once before asking, then until the manager has finished loading.
        do world.steps(1);
        while (GameSceneManager::instance->IsLoading());
    }

    // Needs the level to be open, since it reads the doors out of the world. A door can give two
    // ways: one by its id from elsewhere, and one through it if it is linked to a door of the same
    // level.
    static std::vector<Way> ways() {
        std::vector<Way> found{{"LevelSpawn", {}, ""}};
        // The leading :: reaches the free function, as the fixture has a member called world.
        for (const DoorTrigger* door : ::world().all<DoorTrigger>(true)) {
            const std::string path = door->object().path();
            if (!door->doorId.empty()) found.push_back({path, {.door = door->doorId}, ""});
            if (door->linkedLocalDoor) found.push_back({"through " + path, {}, path});
        }
        for (const auto* beetle : ::world().all<ForestBuggy>())
            found.push_back({beetle->object().path(), {.door = beetle->doorId}, ""});
        for (const auto* point : ::world().all<ForceSpawnPoint>())
            found.push_back({point->object().path(), {.spawnId = point->spawnID}, ""});
        return found;
    }

    // First loads the level. For a way through a local door it then finds that door again by its
    // path, sends the player through and waits until he has spawned on the other side.
    void arrive(const Way& way) {
        openLevel(way.arrival);
        for (DoorTrigger* door : ::world().all<DoorTrigger>(true)) {
            if (door->object().path() != way.door) continue;
            // The door or one of its parents may be switched off, so the whole chain is switched
            // on before it is used.
            for (SceneObject* one = &door->object(); one; one = one->parent()) one->setOn(true);
            door->TakeThrough();
            // Loading may have logged a spawn already; forgetting makes the loop wait for a new
            // one.
            world.log.forget();
            while (!world.log.has("SPAWNING from")) world.steps(1);
        }
    }

    /// What nobody who comes by this door has left undone.
    static constexpr std::pair<const char*, const char*> doneBefore[] = {
        {"gardens_mansion", "mansion_entered"}, {"graveyard_crypt", "graveyard_battle"}};
    static constexpr const char* fight = "hod_lodfight_spawn";  // begins again where it was lost

    MemoryStore store;
    TestWorld world;
    ScriptedInput hands;
};

}  // namespace

TEST_P(Arrivals, AreOutOfTheEnemiesReach) {
    // The long wait is added to the short one, so the last checks come 595 steps after arrival.
    constexpr int justArrived = 95, aWhile = 500;  // steps
    const auto hasNoticed = [](const Ref<AI_Brain>& brain) {
        return brain->isEngaged && brain->IsAlive();
    };
    for (const Way& way : ways()) {
        SCOPED_TRACE(way.name);
        arrive(way);
        // Read after the arrival, so only harm done from here on counts.
        const int health = PlayerGlobal::instance->GetHealth();
        world.steps(justArrived);
        EXPECT_EQ(PlayerGlobal::instance->GetHealth(), health) << "before he could look around";
        EXPECT_TRUE(std::ranges::none_of(AI_Brain::brainList, hasNoticed)) << "and nobody stirs";
        // Who comes through a door of the same level has met the enemies there before.
        if (!way.door.empty() || way.arrival.spawnId == fight) continue;
        world.steps(aWhile);
        EXPECT_EQ(PlayerGlobal::instance->GetHealth(), health);
        // One check for each brain, so that a failure names the enemy and its distance.
        for (const Ref<AI_Brain>& brain : AI_Brain::brainList)
            EXPECT_FALSE(hasNoticed(brain))
                << brain->object().path() << " has noticed him from "
                << brain->DistanceToPoint(PlayerGlobal::instance->object().position());
    }
}

TEST_P(Arrivals, DoNotLeadBackWhileTheStickIsHeld) {
    constexpr int aWhile = 200;  // steps
    for (const Way& way : ways()) {
        // A plain spawn has no door to fall back through. Ways with a door id and ways through a
        // local door are both tested.
        if (way.arrival.door.empty() && way.door.empty()) continue;
        for (const Vec2& stick : {Vec2(0, 1), Vec2(1, 0), Vec2(0, -1), Vec2(-1, 0)}) {
            // Set before arriving, so the stick is already held while the level loads and the
            // player appears.
            hands.setStick(Stick::left, stick);
            arrive(way);
            // Only door hits after the arrival count.
            world.log.forget();
            world.steps(aWhile);
            EXPECT_FALSE(world.log.has("Hit door trigger"))
                << way.name << ", stick " << stick.x << " " << stick.y;
        }
    }
}

TEST_P(Arrivals, LetThePlayerGoBackThroughTheirDoor) {
    constexpr int outOfIt = 100, aWhile = 500;  // steps
    constexpr float near = 4;
    for (const Way& way : ways()) {
        SCOPED_TRACE(way.name);
        arrive(way);
        PlayerGlobal& player = *PlayerGlobal::instance;
        // Kept under a name of its own, because found is an iterator into it.
        const auto doors = ::world().all<ShortcutDoor>();
        const auto found = std::ranges::find_if(doors, [&](const ShortcutDoor* door) {
            return distance(door->object().position(), player.object().position()) < near;
        });
        // Not every way ends beside a shortcut door; those without one within 4 units are passed
        // over.
        if (found == doors.end()) continue;
        ShortcutDoor& door = **found;
        player.SetGodMode(true);
        world.steps(outOfIt);
        EXPECT_FALSE(door.oneWay);
        // A locked door needs two triggers, one to unlock it and one to go through, with 100 steps
        // between them. An unlocked one needs only the second.
        if (!door.IsUnlocked()) door.Trigger();
        world.steps(outOfIt);
        door.Trigger();
        world.log.forget();
        world.steps(aWhile);
        EXPECT_TRUE(world.log.has("Hit door trigger"));
        EXPECT_FALSE(world.log.has("Door without a way"));
        // Asks for the instance again instead of using player, since going through the door may
        // have replaced him.
        EXPECT_FALSE(PlayerGlobal::instance->InputPaused());
    }
}

// Each value is the name of a scene, which openLevel() reads through GetParam(), so each test
// above runs once for each level.
INSTANTIATE_TEST_SUITE_P(Levels, Arrivals,
                         testing::Values("lvl_Crypt", "lvl_Forest", "lvl_ForestEdge",
                                         "lvl_Fortress", "lvl_Gardens", "lvl_Graveyard",
                                         "lvl_HallOfDoors", "lvl_HallOfDoors_BOSSFIGHT",
                                         "lvl_Mansion", "lvl_Mountaintops", "lvl_SilentServants",
                                         "lvl_Swamp", "lvlConnect_Fortress_Mountaintops"));
