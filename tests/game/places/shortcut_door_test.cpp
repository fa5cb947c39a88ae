/*
 * Builds a shortcut door from its parts, without a level, and checks how it is unlocked, lands,
 * opens, lets the player out and becomes the place where he begins again. The same Trigger call
 * first unlocks a door and, once it has landed, opens it. What a new door does with the player
 * depends on the record, on DoorTrigger::spawnedAtDoor and on where he stands, so a test sets
 * these before it calls addDoor.
 */
#include "game/places/shortcut_door.h"

#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "game/actors/player/damageable_player.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/scripts/text_slammer.h"
#include "game/places/button_prompt_area.h"
#include "game/places/door_overrider.h"
#include "game/places/door_trigger.h"
#include "game/places/game_scene_manager.h"
#include "game/rooms/environment_mesh_control.h"
#include "game/rooms/game_room.h"
#include "game/story/companion/devirivir_uzivoroz.h"
#include "tests/game/actors/stand_in.h"
#include "tests/game/core/memory_store.h"

namespace {

/// A player, and a door as a level has it. Without an animator it lands as soon as it has a shape.
class ShortcutDoors : public testing::Test {
protected:
    ShortcutDoors() {
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        // No level is opened here, so the scene's name is set by hand. The record's spawn point is
        // compared with it and written from it.
        GameSceneManager::currentScene = "lvl_Test";
        player.object().setPosition(farAway);
        world.steps(1);
    }

    // Positive z is the side he comes out on and starts from, negative z lies behind the door. The
    // caller's preparation runs last and can change any of the parts.
    ShortcutDoor& addDoor(const std::function<void(ShortcutDoor&)>& prepare = {}) {
        SceneObject& object = createObject("Door");
        const auto addPart = [&](const char* name, Vec3 place) -> SceneObject& {
            SceneObject& part = createObject(name, &object);
            part.setLocalPosition(place);
            return part;
        };
        exit = &addPart("Exit", {0, 0, -2}).add<DoorTrigger>().object();
        ShortcutDoor& door = object.add<ShortcutDoor>([&](ShortcutDoor& made) {
            made.keyId = "door_test";
            made.walkStartPos = &addPart("Before", {0, 0, 2});
            made.walkEnd = &addPart("Behind", {0, 0, -2});
            made.playerWalkEmerge = &addPart("Out", {0, 0, 3});
            made.stopCollider = &addPart("Stop", {}).add<BoxCollider>();
            made.stopCollider->setEnabled(false);
            made.unlockPrompt = &addPart("Unlock", {}).add<ButtonPromptArea>();
            made.openPrompt = &addPart("Open", {}).add<ButtonPromptArea>();
            if (prepare) prepare(made);
        });
        // No level load starts the arrival here, so it is done by hand once the door stands. When
        // addDoor returns, the door has already decided whether to take him in.
        ArrivalPlace::takePlayerIn({});
        world.steps(1);
        return door;
    }
    Vec3 playerPlace() const { return player.object().position(); }

    static constexpr Vec3 farAway{0, 0, 8};
    MemoryStore store;
    TestWorld world;
    PlayerGlobal& player = makePlayer();
    GameSave& save() { return *GameSave::currentSave; }
    // Names the exit of the door made last.
    Ref<SceneObject> exit;
};

}  // namespace

TEST_F(ShortcutDoors, AreUnlockedForGoodThenOpened) {
    ShortcutDoor& door = addDoor();
    EXPECT_TRUE(door.unlockPrompt->object().isOn());
    EXPECT_FALSE(door.openPrompt->object().isOn());
    EXPECT_FALSE(exit->isOn());

    // Unlocking records the key and the spawn point and saves at once. Who quits before the door
    // has landed loses nothing.
    door.Trigger();
    EXPECT_TRUE(save().IsKeyUnlocked("door_test"));
    EXPECT_EQ(save().GetSpawnScene(), "lvl_Test");
    EXPECT_EQ(save().GetSpawnID(), "door_test");
    EXPECT_EQ(store.saves, 1) << "before it has landed";
    EXPECT_FALSE(door.slammed);
    world.steps(30);
    EXPECT_TRUE(door.slammed);
    EXPECT_TRUE(door.openPrompt->object().isOn());
    EXPECT_TRUE(door.stopCollider->isEnabled());

    DevirivirUzivoroz::backpackOn = true;
    // The refusal must not use up the door: the same call works once the static is cleared, which
    // also keeps it from later tests.
    door.Trigger();
    EXPECT_FALSE(door.IsOpen()) << "not with him on the back";
    DevirivirUzivoroz::backpackOn = false;
    door.Trigger();
    EXPECT_TRUE(door.IsOpen());
    EXPECT_TRUE(exit->isOn());
    EXPECT_TRUE(player.IsInputPausedCutscene());

    // He is taken away in the middle of his walk to the door. It has to notice, shut itself and
    // let go of him, or he would stay paused far from it.
    player.object().setPosition({0, 0, 20});  // to somewhere else in this level, or down a pit
    world.steps(2);
    EXPECT_FALSE(door.IsOpen());
    EXPECT_FALSE(player.IsInputPausedCutscene());
    EXPECT_FALSE(exit->isOn());
    EXPECT_FALSE(door.IsTriggered());
}

TEST_F(ShortcutDoors, LetOutWhoStartsThere) {
    save().SetKeyState("door_test", true);
    save().SetSpawnPoint("lvl_Test", "door_test");
    ShortcutDoor& door = addDoor();
    EXPECT_TRUE(player.IsInputPausedCutscene());
    // He stood at z = 8. The door has drawn him in, and the following 55 steps are his walk out.
    EXPECT_LT(playerPlace().z, 1);
    world.steps(55);
    EXPECT_FALSE(player.InputPaused());
    EXPECT_TRUE(door.IsUnlocked());
    EXPECT_EQ(store.saves, 1);
}

TEST_F(ShortcutDoors, AreWhereDeathLeadsBackToOnceHeHasComeOutOfThem) {
    // The record names no spawn point here. That he came by a door and stands 1 from this one is
    // enough for it to let him out and become his spawn point.
    DoorTrigger::spawnedAtDoor = true;
    player.object().setPosition({0, 0, 1});
    addDoor();
    EXPECT_TRUE(player.InputPaused());
    EXPECT_EQ(save().GetSpawnID(), "door_test");
}

TEST_F(ShortcutDoors, StandInForOtherSpawnPointsOnceUnlocked) {
    SceneObject& ledge = createObject("Ledge");
    ledge.setPosition({50, 0, 0});
    DoorOverrider& zone = world.make<DoorOverrider>("Zone", [&](DoorOverrider& made) {
        made.keyId = "ledge";
        made.spawnPoint = &ledge;
    });
    auto& level = world.make<EnvironmentMeshControl>("Level");
    // The record names the ledge in both passes. While the level's door is locked he is put there,
    // 50 away, and once it is unlocked it takes him in and replaces the saved spawn point.
    for (const bool isUnlocked : {false, true}) {
        save().SetKeyState("door_test", isUnlocked);
        save().SetSpawnPoint("lvl_Test", "ledge");
        player.object().setPosition(farAway);
        addDoor([&](ShortcutDoor& door) { level.defaultSceneDoor = &door; });
        EXPECT_LT(distance(playerPlace(), isUnlocked ? Vec3(0) : ledge.position()), 1);
        EXPECT_EQ(save().GetSpawnID(), isUnlocked ? "door_test" : "ledge");
    }

    zone.timer = 1;
    auto& hero = player.object().add<SphereCollider>();
    player.object().tag = "Player";
    // A step is 0.02 s, so the first pass enters the zone after 0.02 s, within its timer of 1. The
    // second does so after 1.22 s in all, when the zone no longer counts.
    for (const int steps : {1, 60}) {  // only who stands there when the level begins
        save().SetSpawnPoint("lvl_Test", "");
        world.steps(steps);
        zone.onTriggerEnter(hero);
        EXPECT_EQ(save().GetSpawnID(), steps == 1 ? "ledge" : "");
    }
}

TEST_F(ShortcutDoors, OfARoomAreWhereDeathLeadsBackTo) {
    GameRoom& room = world.make<GameRoom>("Room");
    room.shortcutDoor = &addDoor();
    room.EnterRoom();
    EXPECT_EQ(save().GetSpawnID(), "") << "it is still locked";
    // Cleared so that the room is entered anew rather than being the current one already.
    GameRoom::currentRoom = nullptr;
    room.shortcutDoor->unlocked = true;
    room.EnterRoom();
    EXPECT_EQ(save().GetSpawnID(), "door_test");
}

// The same record as for a player who starts at the door, but he came by another one and stands 8
// away. This door must neither move him nor pause him.
TEST_F(ShortcutDoors, LeaveAPlayerAloneWhoCameByAnotherWay) {
    save().SetKeyState("door_test", true);
    save().SetSpawnPoint("lvl_Test", "door_test");
    DoorTrigger::spawnedAtDoor = true;
    addDoor();
    EXPECT_EQ(playerPlace(), farAway);
    EXPECT_FALSE(player.InputPaused());
}

TEST_F(ShortcutDoors, StayShutWithoutTheirKeyOrOnTheWrongSide) {
    save().SetKeyState("door_test", true);
    BaseKey& key = world.make<BaseKey>();
    ShortcutDoor& guarded = addDoor([&](ShortcutDoor& made) { made.canOpenDoorKey = &key; });
    // The player stands at z = 8, which is the wrong side for a one-way door. Its prompt stays off
    // although the door is unlocked.
    ShortcutDoor& oneWay = addDoor([](ShortcutDoor& made) { made.oneWay = true; });
    world.steps(3);
    EXPECT_TRUE(guarded.stopCollider->isEnabled());
    EXPECT_FALSE(guarded.openPrompt->object().isOn());
    key.Unlock();
    world.steps(1);
    EXPECT_TRUE(guarded.openPrompt->object().isOn());
    EXPECT_FALSE(oneWay.openPrompt->object().isOn());
}

TEST_F(ShortcutDoors, OpenedByOthersNeitherWalkThePlayerNorCloseByThemselves) {
    ShortcutDoor& door = addDoor([](ShortcutDoor& made) { made.automated = true; });
    door.Trigger();
    world.steps(30);
    // The first call unlocked it and this one opens it. Moving him to z = 30 would shut an
    // ordinary door, but not one that something else works.
    door.Trigger();
    player.object().setPosition({0, 0, 30});
    world.steps(10);
    EXPECT_TRUE(door.IsOpen());
    EXPECT_FALSE(player.InputPaused());
}

TEST_F(ShortcutDoors, OfTheHubAppearOnceTheyAreUnlocked) {
    const auto inHub = [](ShortcutDoor& made) { made.hubDoor = true; };
    EXPECT_FALSE(addDoor(inHub).object().isOn());

    const auto& health = player.object().add<DamageablePlayer>();
    world.steps(1);
    player.object().get<DamageablePlayer>()->SetHealth(1);
    // The first door of the hub stayed off while he stood 8 away. Now he stands 1 from it, which
    // unlocks it.
    player.object().setPosition({0, 0, 1});  // he has come through it before it is there
    ShortcutDoor& door = addDoor(inHub);
    EXPECT_TRUE(door.object().isOn());
    EXPECT_TRUE(player.InputPaused());
    EXPECT_FALSE(door.stopCollider->isEnabled()) << "it would push him behind the frame";
    world.steps(90);
    EXPECT_TRUE(door.slammed);
    EXPECT_TRUE(door.stopCollider->isEnabled());
    EXPECT_FALSE(player.InputPaused());
    // The first appearance is noted under a key of its own, the door's key with "_hub" added.
    EXPECT_TRUE(save().IsKeyUnlocked("door_test_hub"));
    EXPECT_EQ(health.GetCurrentHealth(), health.maxHealth);

    player.object().get<DamageablePlayer>()->SetHealth(1);
    player.object().setPosition({0, 0, 1});
    // The door is known by now and doesn't have to appear first, yet coming through it must heal
    // him again.
    addDoor(inHub);  // the next time
    EXPECT_EQ(health.GetCurrentHealth(), health.maxHealth);
}

TEST_F(ShortcutDoors, SpellTheirNameFirst) {
    SceneObject& word = createObject("Word");
    word.setOn(false);
    TextSlammer* title = nullptr;
    ShortcutDoor& door = addDoor([&](ShortcutDoor& made) {
        title = &made.object().add<TextSlammer>();
        title->objectList = {&word};
        title->timers = {0.2f, 1};
    });
    door.Trigger();
    // Twelve steps are 0.24 s, just past the word's time of 0.2 s.
    world.steps(12);
    EXPECT_TRUE(word.isOn());
    world.steps(30);
    // Only 0.84 s have passed since the first call and the title isn't finished, so the door has
    // not landed and this call must not open it.
    door.Trigger();
    EXPECT_FALSE(door.IsOpen());
}
