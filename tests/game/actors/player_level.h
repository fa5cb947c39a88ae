#pragma once
#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "engine/render/virtual_camera.h"
#include "game/actors/damageable_character.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/touch_control_config.h"
#include "game/places/level_spawn.h"
#include "tests/game/core/memory_store.h"
#include "tests/physics/physics_world.h"

/// The hero as he is in every level, on a wide floor, with a keyboard and a pad in the player's hands.
class PlayerLevel : public testing::Test {
protected:
    PlayerLevel() {
        TouchControlConfig::isInitialized = true;
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        world.add<Animation>();
        world.add<Input>();
        world.add<VirtualCameras>();
        world.open("cell");
        block("Ground", {0, -0.5f, 0}, {400, 1, 400}).keepAcrossLoads();
        world.steps(100);
    }

    static SceneObject& block(const char* name, Vec3 place, Vec3 size) {
        SceneObject& object = createObject(name);
        object.setPosition(place);
        object.setLayer("World");
        object.add<BoxCollider>([&](BoxCollider& box) { box.size = size; });
        return object;
    }
    /// An enemy who stands there and takes what comes.
    template <class T = DamageableCharacter>
    static T& target(Vec3 fromHome) {
        SceneObject& object = createObject("Target");
        object.setPosition(home + fromHome);
        object.setLayer("Enemy");
        object.add<SphereCollider>([](SphereCollider& ball) { ball.centre.y = 1; });
        return object.add<T>([](T& d) { d.maxHealth = 100; });
    }
    static constexpr Vec3 home{50, 0, 50};  // where most of it happens

    MemoryStore store;
    PhysicsWorld world;
    ScriptedInput hands;
    const Ref<PlayerGlobal>& player = PlayerGlobal::instance;
};
