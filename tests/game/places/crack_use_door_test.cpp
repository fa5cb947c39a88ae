/*
 * Takes the player through a crack in a wall, first in from a saved spawn point, then out to a
 * linked door. While he passes, his input is paused and the solid collider is off; once he is in,
 * the collider is back and the way's door is off. Trigger asks for the way out, and how near he
 * stands decides whether it begins.
 */
#include "game/places/crack_use_door.h"

#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/touch_control_config.h"
#include "game/places/door_trigger.h"
#include "tests/game/core/memory_store.h"

TEST(CrackUseDoor, LetsThePlayerInAndOut) {
    MemoryStore store;
    TouchControlConfig::isInitialized = true;  // nothing fades before
    TestWorld world;
    for (const char* scene : {"_GAMEMANAGER", "_PLAYER"}) world.open(scene, LoadMode::additive);
    const Ref<PlayerGlobal>& player = PlayerGlobal::instance;
    GameSave::currentSave = std::make_shared<GameSave>("slot1");
    GameSave::currentSave->SetSpawnPoint("level", "crack");
    world.steps(1);

    SceneObject& wall = createObject("Wall");
    auto& way = createObject("Way", &wall).add<DoorTrigger>();
    auto& solid = createObject("Solid", &wall).add<BoxCollider>();
    wall.setPosition({50, 0, 0});
    auto& crack = wall.add<CrackUseDoor>([&](CrackUseDoor& c) {
        // Has to match the name given to SetSpawnPoint, which is how the arrival finds this wall.
        c.doorId = "crack";
        c.solid = &solid;
        c.doorTrigger = &way;
    });
    ArrivalPlace::takePlayerIn({});
    world.steps(2);
    EXPECT_LT(distance(player->object().position(), {50, 0, 0}), 1) << "he was saved here";
    EXPECT_TRUE(player->InputPaused());
    EXPECT_FALSE(solid.object().isOn());
    world.steps(60);
    EXPECT_FALSE(player->InputPaused());
    EXPECT_TRUE(solid.object().isOn());
    EXPECT_FALSE(way.object().isOn());

    crack.Trigger();
    // At distance 6 the request comes to nothing; at distance 1, further down, the passage starts
    // within Trigger, without a step.
    player->SetPosition({50, 0, 6});
    world.steps(1);
    EXPECT_FALSE(player->InputPaused()) << "he has rolled away as he pressed";

    player->SetPosition({50, 0, 1});
    crack.Trigger();
    EXPECT_TRUE(player->InputPaused());
    EXPECT_FALSE(solid.object().isOn());
    EXPECT_TRUE(way.object().isOn());

    SceneObject& beyond = createObject("Beyond");
    createObject("Arrival", &beyond);
    beyond.setPosition({80, 0, 0});
    way.linkedLocalDoor = &beyond.add<DoorTrigger>();
    world.steps(400);
    // The crack is 30 away from the linked door, so a place within 5 of that door shows that he
    // was taken across.
    EXPECT_LT(distance(player->object().position(), {80, 0, 0}), 5) << "nothing leads him in";
    EXPECT_FALSE(crack.IsTriggered()) << "he can't come back";
    EXPECT_TRUE(solid.object().isOn());
}
