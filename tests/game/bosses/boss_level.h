/*
 * Sets up a world with the systems a real level runs on, together with a save and an arrival. The
 * constructor fills the shared static state first, and open then loads the scene and lets fifty
 * steps pass, so that a test starts after the arrival.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/input/input.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/virtual_camera.h"
#include "engine/ui/interface.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/core/arrival.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/touch_control_config.h"
#include "tests/game/core/memory_store.h"

/// All that a real level needs to be played in. Who opens one arrives at its door.
struct BossLevel {
    BossLevel() {
        TouchControlConfig::isInitialized = true;
        Arrival::next = {.door = Arrival::anyDoor};
        GameSave::currentSave = std::make_shared<GameSave>("slot1");
        world.add<Physics>();
        world.add<Navigation>();
        world.add<Animation>();
        world.add<VirtualCameras>();
        world.add<Interface>();
        world.add<Input>();
    }
    void open(const std::string& scene) {
        world.open(scene);
        world.steps(50);
    }

    // Declared before the world, so it is built first and destroyed last.
    MemoryStore store;
    TestWorld world;
};
