/*
 * Puts the hero into door triggers, steps the world and checks that he arrives where the door
 * leads, sees and moves again, and begins again at the right place. A passage pauses his input,
 * darkens the screen, moves him or loads a level, then lightens the screen and frees him, so the
 * tests look at chosen steps along that path. Wanted door, current room, record and loaded scene
 * are static state that a passage hands from one level to the next. The fixture therefore sets a
 * fresh record before it opens the first level.
 */
#include "game/places/door_trigger.h"

#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/touch_control_config.h"
#include "game/places/game_scene_manager.h"
#include "game/places/level_spawn.h"
#include "game/places/shortcut_door.h"
#include "game/rooms/door_transition_trigger.h"
#include "game/rooms/game_room.h"
#include "tests/game/core/memory_store.h"
#include "tests/physics/physics_world.h"

namespace {

/// The game in a small level, to which a test adds doors.
class Doors : public testing::Test {
protected:
    Doors() {
        TouchControlConfig::isInitialized = true;
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        world.add<Input>();
        world.open("cell");
        SceneObject& ground = createObject("Ground");
        // The box is 1 high and centred at -0.5, so its top lies at y = 0, the height at which the
        // tests put doors and player. With 400 to a side it also reaches under the doors at x =
        // 100.
        ground.setPosition({0, -0.5f, 0});
        ground.setLayer("World");
        ground.add<BoxCollider>([](BoxCollider& box) { box.size = {400, 1, 400}; });
        // Several tests load another level and go on using places of their own there, so the floor
        // has to outlast the load.
        ground.keepAcrossLoads();
        world.steps(100);
    }

    // The preparation is handed to add instead of being run on the finished component, so a door's
    // destination is set as part of adding it.
    template <class Prepare>
    DoorTrigger& door(Vec3 place, Prepare prepare) {
        SceneObject& object = createObject("Door");
        object.setPosition(place);
        object.setLayer("Volumes");
        // This child is where a passage through the level ends: a door at {100, 0, 0} puts the
        // player at {100, 0, 4}.
        createObject("Spawn", &object).setLocalPosition({0, 0, 4});
        object.add<BoxCollider>([](BoxCollider& box) { box.isTrigger = true; });
        return object.add<DoorTrigger>(prepare);
    }
    // The box reaches 10 from its centre to each side, which decides what lies in the room and how
    // close two rooms may stand.
    static GameRoom& room(const char* name, Vec3 place) {
        SceneObject& object = createObject(name);
        object.setPosition(place);
        object.add<BoxCollider>([](BoxCollider& box) {
            box.size = Vec3(20);
            box.isTrigger = true;
        });
        return object.add<GameRoom>();
    }
    Vec3 place() const { return PlayerGlobal::instance->object().position(); }
    static constexpr float near = 0.1f;  // he stands a little in the ground or above it
    // A passage is over only when both hold: he can be steered again and the picture is no longer
    // dark. A door that gives back just one of them leaves the player stuck.
    bool isFree() const {
        return !PlayerGlobal::instance->InputPaused() && !ScreenFade::instance->IsFaded();
    }

    // Members are destroyed in reverse order, so the store is still there while the world is being
    // taken down.
    MemoryStore store;
    PhysicsWorld world;
    ScriptedInput hands;
    // This refers to the static itself and is no copy, so after a load that brings a fresh hero it
    // names the new one.
    const Ref<PlayerGlobal>& player = PlayerGlobal::instance;
};

}  // namespace

TEST_F(Doors, LeadToADoorOfAnotherLevel) {
    DoorTrigger& gate = door({10, 0, 0}, [](DoorTrigger& d) {
        d.sceneToLoad = "gatehouse";
        d.targetDoor = "gate";
    });
    // Nothing calls the door here. Standing in its trigger has to be enough to start the passage
    // within two steps.
    player->SetPosition(gate.object().position());
    player->SetCanCollide(false);  // finds no safe place by himself
    world.steps(2);
    EXPECT_TRUE(player->InputPaused());
    EXPECT_TRUE(ScreenFade::instance->IsFadingOut());
    while (ScreenFade::instance->IsFadingOut()) world.steps(1);
    // Entering a room while the passage is under way must not lighten the picture. Two steps later
    // it is still fully dark with no fade running, and at the end the current room is the one of
    // the new level.
    room("Porch", {10, 0, 0}).EnterRoom();  // in which the door stands
    world.steps(2);
    EXPECT_TRUE(ScreenFade::instance->IsFaded()) << "it stays dark until he is there";
    EXPECT_FALSE(ScreenFade::instance->IsFading());
    world.steps(200);
    // With his collisions off he can't find this place himself, so the passage must have set it.
    // Otherwise his safe place would still be one from the level he has left.
    EXPECT_LT(distance(player->GetSafePos(), {5, 0, 2}), near);
    EXPECT_EQ(scenes::active().name, "gatehouse");
    EXPECT_LT(distance(place(), {5, 0, 2}), near);
    EXPECT_NEAR(heading(player->object().forward()), 90, 0.1f);
    EXPECT_TRUE(DoorTrigger::spawnedAtDoor);
    // The name is used up on arrival. If it stayed, it would still be there as the wanted door at
    // the next load.
    EXPECT_EQ(DoorTrigger::currentTargetDoor, "");
    EXPECT_EQ(GameRoom::currentRoom->object().name, "Gatehouse");
    EXPECT_TRUE(isFree());
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

// Covers both orders. Whoever dies once the passage has begun is still carried over and lives on
// the other side, while a door that is asked to take a dead player doesn't even begin to darken
// the screen.
TEST_F(Doors, TakeNobodyAcrossDead) {
    DoorTrigger& gate = door({10, 0, 0}, [](DoorTrigger& d) {
        d.sceneToLoad = "gatehouse";
        d.targetDoor = "gate";
    });
    // Health is brought down to 1 first, so that a single hit kills him no matter how much he had.
    const auto die = [&] {
        auto* health = player->object().get<Damageable>();
        health->currentHealth = 1;
        health->ReceiveDamage({.type = Damageable::DamageType::Hole});
    };
    gate.TakeThrough();
    die();  // while it gets dark
    AI_Brain::Pause();
    while (GameSceneManager::currentScene != "gatehouse") world.steps(1);
    EXPECT_FALSE(AI_Brain::brainsPaused) << "nobody would wake the enemies there";
    world.steps(200);
    EXPECT_EQ(scenes::active().name, "gatehouse");
    EXPECT_TRUE(player->IsAlive());

    DoorTrigger& next = door({20, 0, 0}, [](DoorTrigger& d) { d.sceneToLoad = "cell"; });
    die();
    next.TakeThrough();
    EXPECT_FALSE(ScreenFade::instance->IsFadingOut());
}

TEST_F(Doors, AreFoundByAPlayerWhoComesLater) {
    // Both names have to end at {5, 0, 2}, where "gate" led in the first test. The second pass
    // starts in the gatehouse already, so it also covers loading a level from within itself.
    for (const char* target : {"gate", "_debug"}) {
        DoorTrigger::currentTargetDoor = target;
        // With the player's scene loaded again too, the wanted door has to wait for a hero who
        // isn't there yet. The name is therefore set by hand, as no door was passed.
        GameSceneManager::instance->reloadPlayerScene = true;
        GameSceneManager::LoadScene("gatehouse", false);
        world.steps(100);
        EXPECT_LT(distance(flat(place()), {5, 0, 2}), near) << target;
        EXPECT_NEAR(heading(player->object().forward()), 90, 0.1f) << target;
        EXPECT_EQ(DoorTrigger::currentTargetDoor, "");
    }
}

TEST_F(Doors, AreWhereOneBeginsAgainUntilTheLevelsOwnIsOpen) {
    for (const bool isOpen : {false, true}) {
        // "before" is neither of the two expected results, so a spawn point that simply stayed as
        // it was fails in both passes.
        GameSave::currentSave->SetSpawnPoint("cell", "before");
        GameSave::currentSave->SetKeyState("graveyard_door", isOpen);
        GameSceneManager::LoadScene({.scene = "gatehouse", .door = "gate"});
        world.steps(100);
        // While the key of the level's own door is not set, the door he came in by counts. Once it
        // is set, the level's own door is preferred, although he came in by "gate" again.
        EXPECT_EQ(GameSave::currentSave->GetSpawnID(), isOpen ? "graveyard_door" : "gate");
        // The next pass has to enter the gatehouse from outside again, with a new record of where
        // he begins.
        GameSceneManager::LoadScene("cell", false);
        world.steps(100);
    }
}

TEST_F(Doors, LeadThroughTheLevel) {
    GameRoom& attic = room("Attic", {100, 0, 0});
    // The attic reaches from x = 90 to 110 and from z = -10 to 10, so this door stands inside it
    // but well away from {100, 0, 4}, where the player arrives.
    const Ref<SceneObject> wayBack = spawn(templates::find("shortcut_door"), {108, 0, 8});
    attic.shortcutDoor = wayBack->get<ShortcutDoor>();
    attic.shortcutDoor->keyId = "attic_door";
    attic.shortcutDoor->lockMaterialQueue = true;  // stands there unlocked
    DoorTrigger& there = door({100, 0, 0}, [](DoorTrigger&) {});
    // The link goes one way only: the door on the far side has no destination, so he can't be sent
    // back by it.
    DoorTrigger& here = door({10, 0, 0}, [&](DoorTrigger& d) { d.linkedLocalDoor = &there; });
    player->SetPosition(here.object().position());
    world.steps(2);
    EXPECT_TRUE(player->InputPaused());
    while (ScreenFade::instance->IsFadingOut()) world.steps(1);
    // A single step after the screen is dark he must be across already, with his safe place, room
    // and spawn point changed as well. Nothing of the move may be left for when the light returns.
    world.steps(1);
    EXPECT_LT(distance(place(), {100, 0, 4}), near);
    EXPECT_LT(distance(player->GetSafePos(), {100, 0, 4}), near);
    EXPECT_TRUE(attic.IsCurrentRoom()) << "before it is light again";
    EXPECT_EQ(GameSave::GetSaveData()->GetSpawnID(), "attic_door") << "who quits now begins there";
    world.steps(100);
    EXPECT_TRUE(isFree());
    EXPECT_FALSE(ScreenFade::instance->overrideFade);

    // The first passage must not use the door up, nor leave behind a state that keeps it from
    // taking him again.
    player->SetPosition(here.object().position());
    world.steps(100);
    EXPECT_LT(distance(place(), {100, 0, 4}), near) << "a second time";
}

TEST_F(Doors, ThatStandCloseTogetherLetThePlayerGo) {
    const auto add = [](float x) -> ShortcutDoor& {
        SceneObject& frame = *spawn(templates::find("shortcut_door"), {x, 0, 0});
        frame.get<ShortcutDoor>()->lockMaterialQueue = true;  // stands there unlocked
        return *frame.get<ShortcutDoor>();
    };
    // The frames stand 6 apart, and only the first is linked to the other. He has to walk into one
    // and out of its neighbour without being caught between the two.
    ShortcutDoor &here = add(50), &there = add(56);
    here.object().getInChildren<DoorTrigger>(true)->linkedLocalDoor =
        there.object().getInChildren<DoorTrigger>(true);
    player->SetPosition({50, 0, -1.4f});
    world.steps(2);
    player->SetPosition({50, 0, -1.4f});
    world.steps(60);
    here.Trigger();
    world.steps(300);
    EXPECT_TRUE(world.log.has("SITE TO SITE"));
    EXPECT_TRUE(isFree());
    // The tolerance of 1 leaves room for where his walk ends but is far below the 6 between the
    // doors, so having stayed at the first one can't pass.
    EXPECT_LT(distance(place(), {56, 0, -3.3f}), 1);
}

TEST_F(Doors, LetThroughWhoseWayIsBlocked) {
    SceneObject& frame = *spawn(templates::find("shortcut_door"), {50, 0, 0});
    auto& here = *frame.get<ShortcutDoor>();
    here.lockMaterialQueue = true;  // stands there unlocked
    frame.getInChildren<DoorTrigger>(true)->linkedLocalDoor = &door({100, 0, 0}, [](auto&) {});
    SceneObject& counter = createObject("Counter");
    // The counter fills z = -0.8 to -0.4 and x = 47 to 53, between the player at z = -1.8 and the
    // frame at z = 0. He can't reach the door on foot, yet the passage must not wait for him for
    // ever.
    counter.setPosition({50, 0, -0.6f});
    counter.setLayer("World");
    counter.add<BoxCollider>([](BoxCollider& box) { box.size = {6, 4, 0.4f}; });
    player->SetPosition({50, 0, -1.8f});
    world.steps(60);
    here.Trigger();
    world.steps(400);
    EXPECT_TRUE(isFree());
    EXPECT_LT(distance(place(), {100, 0, 4}), near);
}

TEST_F(Doors, DoNotTakeBackWhoStillHoldsTheStick) {
    // The two doors lead to each other. The second is built while the first is being prepared, so
    // each can take the other's address.
    door({50, 0, 0}, [&](DoorTrigger& d) {
        d.linkedLocalDoor =
            &door({100, 0, 0}, [&](DoorTrigger& back) { back.linkedLocalDoor = &d; });
    });
    const auto timesThrough = [&] { return world.log.count("SITE TO SITE"); };
    player->SetPosition({50, 0, 3});
    // The stick drives him from z = 3 to the door at z = 0. He arrives at z = 4 of the other door
    // with the same push, which would carry him straight back if a held stick counted.
    hands.setStick(Stick::left, {0, -1});
    world.steps(400);
    EXPECT_EQ(timesThrough(), 1);
    EXPECT_LT(distance(place(), {100, 0, 4}), near);
    // A change of direction ends the hold. He walks from x = 100 past 101, and from then on the
    // old direction may take him through again.
    hands.setStick(Stick::left, {1, 0});
    world.steps(20);
    EXPECT_GT(place().x, 101) << "he has turned it";
    player->SetPosition({100, 0, 3});
    hands.setStick(Stick::left, {0, -1});
    world.steps(100);
    EXPECT_EQ(timesThrough(), 2) << "now he means it";
}

// A door with neither a level nor a linked door must give back what it paused and only leave a
// note in the log, instead of holding him in the dark.
TEST_F(Doors, ThatLeadNowhereLetThePlayerGo) {
    player->SetPosition(door({10, 0, 0}, [](DoorTrigger&) {}).object().position());
    world.steps(100);
    EXPECT_TRUE(isFree());
    EXPECT_TRUE(world.log.has("Door without a way"));
}

TEST_F(Doors, WalkThePlayerFromRoomToRoomAndBack) {
    // The rooms cover z = -20.1 to -0.1 and z = 0.1 to 20.1. The gap of 0.2 lies in the doorway,
    // so he is never in both at once.
    const GameRoom& below = room("Below", {100, 0, -10.1f});
    GameRoom& above = room("Above", {100, 0, 10.1f});
    SceneObject& doorway = createObject("Doorway");
    doorway.setPosition({100, 0, 0});
    for (const float z : {4.0f, -4.0f})
        createObject("Arrival", &doorway).setLocalPosition({0, 0, z});
    doorway.add<BoxCollider>([](BoxCollider& box) { box.isTrigger = true; });
    doorway.add<DoorTransitionTrigger>([&](DoorTransitionTrigger& way) {
        // Only the room above is named. The way back must still end in the room below, which the
        // second pass checks.
        way.targetRoom = &above;
        way.fadeTime = 0.3f;
    });
    player->SetPosition({100, 0, -8});
    world.steps(60);
    ASSERT_TRUE(below.IsCurrentRoom());

    for (const float way : {1.0f, -1.0f}) {
        player->SetRotation(lookAlong(axis::forward * -way));  // his root faces backwards
        // He is set into the doorway from the side he comes from: z = -0.9 on the way up, 0.9 on
        // the way back. He must then end more than 4 beyond the middle, past the arrival place on
        // the other side.
        player->SetPosition({100, 0, -0.9f * way});
        world.steps(2);
        EXPECT_TRUE(player->InputPaused());
        world.steps(300);
        EXPECT_TRUE((way > 0 ? above : below).IsCurrentRoom());
        EXPECT_GT(place().z * way, 4);
        player->SetPosition({100, 0, 0.7f * way});  // to the doorway, but looking away from it
        world.steps(5);
        EXPECT_FALSE(player->InputPaused());
        player->SetPosition({100, 0, 8 * way});
        world.steps(5);
        EXPECT_TRUE(isFree());
        // The doorway's own fade time of 0.3 applies to its passage alone. Left standing, it would
        // change the fades of later room changes.
        EXPECT_EQ(GameRoom::overrideFadeTime, 0);
    }
}

TEST_F(Doors, AreGoneOnceTheirKeyIsSet) {
    for (const bool isSet : {false, true}) {
        GameSave::currentSave->SetKeyState("collapsed", isSet);
        // The Ref turns empty when its object is destroyed. The key is given to the child, but the
        // whole frame above it has to go.
        const Ref<SceneObject> frame = &createObject("Frame");
        createObject("Way", frame.get()).add<DoorTrigger>([](DoorTrigger& d) {
            d.destroyKey = "collapsed";
        });
        world.steps(1);
        EXPECT_EQ(!frame, isSet);
    }
}

// The detour needs three things together: "c_frogdead" is set, "c_met_lod" is not, and a
// ShortcutDoor sits on the parent. Each later case takes away one of them and gets the door's own
// target back.
TEST_F(Doors, OfTheGreatLeadToTheSilentServantsFirst) {
    const struct {
        std::vector<const char*> done;
        bool isShortcut;
        const char* leadsTo;
    } cases[] = {{{}, true, "gate"},
                 {{"c_frogdead"}, true, "sdoor_throne1"},
                 {{"c_frogdead"}, false, "gate"},
                 {{"c_frogdead", "c_met_lod"}, true, "gate"}};
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        for (const char* key : one.done) GameSave::currentSave->SetKeyState(key, true);
        const Ref<SceneObject> frame = &createObject("Frame");
        if (one.isShortcut) frame->add<ShortcutDoor>();
        auto& way = createObject("Gate", frame.get()).add<DoorTrigger>([](DoorTrigger& d) {
            d.sceneToLoad = "gatehouse";
            d.targetDoor = "gate";
        });
        // The trigger is called directly with the player's collider, so the target can be read at
        // once without a physics step.
        way.onTriggerEnter(*player->object().getInChildren<Collider>());
        EXPECT_EQ(DoorTrigger::currentTargetDoor, one.leadsTo);
        // The door has asked for a load after the fade. It is called off so that the next case
        // doesn't find it pending.
        GameSceneManager::instance->loadOnFadeOut = false;
        frame->destroy();
    }
}
