/*
 * Checks where the player ends up on entering a level, and which later events move him or change
 * the saved spawn point. The fixture opens the manager and player scenes over a fresh save, and
 * the tests put spawn objects at different x values, so the player's x alone tells which one was
 * chosen. Most tests go through ArrivalPlace::takePlayerIn; the others step the world or call a
 * trigger by hand. The current save, the current scene, LevelSpawn::currentSpawnID and
 * DoorTrigger::spawnedAtDoor are static, so a test has to set those it depends on.
 */
#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/places/door_trigger.h"
#include "game/places/force_spawn_point.h"
#include "game/places/game_scene_manager.h"
#include "game/places/level_spawn.h"
#include "game/places/level_triggers.h"
#include "game/places/shortcut_door.h"
#include "game/places/spawning.h"
#include "game/rooms/game_room.h"
#include "tests/game/core/memory_store.h"

namespace {

/// The player in an empty level.
class SpawnPoints : public testing::Test {
protected:
    SpawnPoints() {
        // Put in place before the scenes open, so that whatever they run at their start already
        // finds a save.
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        for (const char* scene : {"_GAMEMANAGER", "_PLAYER"}) world.open(scene, LoadMode::additive);
        world.steps(1);
        // Set once the scenes are open. Tests that save a spawn point for "level" rely on this
        // very name.
        GameSceneManager::currentScene = "level";
    }

    // The object is moved to x before the component is added, so the component finds itself at its
    // final place from the start.
    template <class Spawn, class Prepare>
    Spawn& at(float x, Prepare prepare) {
        SceneObject& object = createObject("Spawn");
        object.setPosition({x, 0, 0});
        return object.add<Spawn>(prepare);
    }
    float place() const { return player->object().position().x; }

    // Declared before the world, so it is built first and destroyed last.
    MemoryStore store;
    TestWorld world;
    // Refers to the static itself and is no copy: once a player is destroyed and another spawned,
    // it means the new one.
    const Ref<PlayerGlobal>& player = PlayerGlobal::instance;
};

}  // namespace

TEST_F(SpawnPoints, ThePlayerAppearsAtTheOneThatIsMeant) {
    // This ID is the keyId of the shortcut door at 6, which makes that door the saved one.
    GameSave::currentSave->SetSpawnPoint("level", "saved");
    at<LevelSpawn>(1, [](LevelSpawn&) {});
    at<LevelSpawn>(2, [](LevelSpawn& spawn) { spawn.spawnID = "named"; });
    // The door at 3 can only be asked for by its name, while the one at 4 is the default door.
    for (const float x : {3.0f, 4.0f})
        at<DoorTrigger>(x, [&](DoorTrigger& door) {
            createObject("Out", &door.object());
            door.doorId = x == 3 ? "door" : "another";
            door.defaultDoor = x == 4;
        });
    at<ForceSpawnPoint>(5, [](ForceSpawnPoint& spawn) { spawn.spawnID = "hole"; });
    at<ShortcutDoor>(6, [](ShortcutDoor& door) { door.keyId = "saved"; });
    at<ForceSpawnPoint>(7, [](ForceSpawnPoint&) {});  // for whom nobody asks

    // Every case meets the same seven spawns. A named door is taken (3), but a spawnId beats it
    // (5). An unknown door falls back to the saved one (6) or, if that is skipped, to the
    // LevelSpawn without an ID (1). Any door means the default one (4).
    const struct {
        Arrival arrival;
        float place;
    } cases[] = {{{.door = "door"}, 3},
                 {{.door = "door", .spawnId = "hole"}, 5},
                 {{.door = "none of this level"}, 6},
                 {{.door = "none of this level", .skipSavedDoor = true}, 1},
                 {{.door = Arrival::anyDoor, .skipSavedDoor = true}, 4}};
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        // The flag is static and would carry over from the case before, so it is set anew ahead of
        // each arrival.
        DoorTrigger::spawnedAtDoor = one.arrival.skipSavedDoor;
        ArrivalPlace::takePlayerIn(one.arrival);
        EXPECT_EQ(place(), one.place);
    }
    // A forced position beats the doors: the default door at 4 and the saved one at 6 are still
    // there.
    at<LevelSpawn>(8, [](LevelSpawn& spawn) { spawn.forcePosition = true; });
    ArrivalPlace::takePlayerIn({.door = Arrival::anyDoor});
    EXPECT_EQ(place(), 8);
}

TEST_F(SpawnPoints, OpenTheirRoomOnlyForWhoAppearsThere) {
    std::vector<GameRoom*> rooms;
    for (const char* id : {"a", "b", "c"}) {
        GameRoom& room = world.make<GameRoom>(id);
        room.contents = &createObject("Contents", &room.object());
        // Each spawn lies below the contents of its own room and bears the room's ID, so "b" can
        // only lead into the second room.
        createObject("Spawn", room.contents.get()).add<LevelSpawn>([&](LevelSpawn& spawn) {
            spawn.spawnID = id;
        });
        rooms.push_back(&room);
    }
    ArrivalPlace::takePlayerIn({.spawnId = "b"});
    world.steps(1);
    EXPECT_TRUE(rooms[1]->IsCurrentRoom());
}

TEST_F(SpawnPoints, TheNextPlayerIsToldToo) {
    // With nobody there to move, the arrival below has to be kept for the player who is spawned
    // after it.
    player->object().destroyNow();
    const auto toTheLeft = [](LevelSpawn& spawn) {
        spawn.object().setRotation(turnAbout(axis::up, 90));
    };
    const SceneObject& point = at<LevelSpawn>(7, toTheLeft).object();
    ArrivalPlace::takePlayerIn({});
    spawn(templates::find("player"));
    world.steps(1);
    EXPECT_EQ(place(), 7);
    EXPECT_NEAR(heading(player->object().forward()), 90, 0.1f);

    // Now there is a player, so he is moved at once and nothing is left over: the one spawned
    // after him starts at 0.
    spawning::putPlayerAt(point);  // this one, not the one after him
    player->object().destroyNow();
    spawn(templates::find("player"));
    world.steps(1);
    EXPECT_EQ(place(), 0);
}

TEST_F(SpawnPoints, OfTheSaveWinOverTheDoor) {
    GameSave::currentSave->SetSpawnPoint("level", "hole");
    const auto fillHole = [](ForceSpawnPoint& spawn) {
        // The save picks this spawn by "hole", but currentSpawnID then holds the override
        // "ladder".
        spawn.spawnID = "hole";
        spawn.overrideSpawnDoor = "ladder";
        spawn.offMapRespawnPoint = true;
    };
    at<ForceSpawnPoint>(5, fillHole);
    ArrivalPlace::takePlayerIn({.door = "door"});
    EXPECT_EQ(place(), 5);
    EXPECT_EQ(LevelSpawn::currentSpawnID, "ladder");

    // The x of 0 matters as well: being back at 5 one step later shows that he was carried to the
    // spawn and not merely lifted.
    player->SetPosition({0, -101, 0});
    world.steps(1);
    EXPECT_EQ(place(), 5) << "he had fallen off the map";
}

TEST_F(SpawnPoints, ARespawnDoorIsTakenByComingNear) {
    LevelSpawn::currentSpawnID = "other";
    at<RespawnDoor>(10, [](RespawnDoor& door) { door.spawnID = "door"; });
    // Five units from the door is too far to take it; the three units further down are near
    // enough.
    player->SetPosition({5, 0, 0});
    world.steps(2);
    EXPECT_EQ(GameSave::currentSave->GetSpawnID(), "");
    player->SetPosition({7, 0, 0});
    // He stays near for ten steps, yet the log must show a single save.
    world.steps(10);
    EXPECT_EQ(GameSave::currentSave->GetSpawnID(), "door");
    EXPECT_EQ(GameSave::currentSave->GetSpawnScene(), "level");
    EXPECT_EQ(world.log.count("SetSpawnPoint"), 1);
}

TEST_F(SpawnPoints, ARespawnDoorTellsTheIntroOncePerRun) {
    // Whether the intro was told is remembered statically, so an earlier test in the same process
    // could otherwise decide the first pass.
    RespawnDoor::ForgetRun();
    for (const bool first : {true, false}) {
        LevelSpawn::currentSpawnID.clear();
        SceneObject& text = createObject("Text");
        text.setOn(false);
        at<RespawnDoor>(10, [&](RespawnDoor& door) {
            door.spawnID = "start";
            door.spawnText = &text;
            door.spawnInjuredFalling = true;
        });
        ArrivalPlace::takePlayerIn({});
        EXPECT_EQ(RespawnDoor::HasSpawnedBefore(), !first);
        // The text is looked at 150, 250 and 420 steps after the arrival: still off, then on in
        // the first pass only, then off again.
        world.steps(150);
        EXPECT_FALSE(text.isOn());
        world.steps(100);
        EXPECT_EQ(text.isOn(), first);
        EXPECT_EQ(player->InputPaused(), first) << "until the clip of getting up gives him back";
        world.steps(170);
        EXPECT_FALSE(text.isOn());
    }
    EXPECT_EQ(world.log.count("Player get up"), 1);
}

TEST_F(SpawnPoints, VolumesMoveThemAndShowTheFloorAbove) {
    SceneObject& attic = createObject("Attic");
    auto& stairs = world.make<UpstairsDownstairs>("Stairs");
    stairs.theObject = &attic;
    auto& cave = world.make<BackupForceSpawnPoint>("Cave");
    cave.spawnScene = "cave";
    cave.spawnId = "mouth";
    Collider& hero = *player->object().get<Collider>();
    Collider& stranger = createObject("Stranger").add<SphereCollider>();
    // The stranger goes first, while nothing has changed yet. After the hero, the values he leaves
    // behind would hide whether a stranger has any effect.
    for (Collider* who : {&stranger, &hero}) {
        const bool isHero = who == &hero;
        stairs.onTriggerEnter(*who);
        cave.onTriggerEnter(*who);
        EXPECT_EQ(attic.isOn(), !isHero);
        EXPECT_EQ(GameSave::currentSave->GetSpawnScene(), isHero ? "cave" : "");
        EXPECT_EQ(LevelSpawn::currentSpawnID, isHero ? "mouth" : "");
    }
}

TEST_F(SpawnPoints, AFallEndsAtASafePlace) {
    auto& fixer = world.make<BackupRespawnFixer>("Fixer");
    // The fixer has no safe position yet, so the fall must go on untouched.
    player->SetPosition({0, -501, 0});
    world.steps(1);
    EXPECT_EQ(player->object().position().y, -501) << "there is no safe place";
    // The new object stands at the origin, so a height of 0 means that the player was brought to
    // it.
    fixer.absoluteSafeRespawnPosition = &createObject("Safe");
    world.steps(1);
    EXPECT_EQ(player->object().position().y, 0);
}
