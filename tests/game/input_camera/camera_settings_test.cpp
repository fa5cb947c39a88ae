/*
 * Spawns the game camera under both values of the aa and ao settings and reads them back from its
 * effects, then checks that an AOArea only borrows the colour of the camera's corners. The
 * settings are static, so the first test puts them back at its end.
 */
#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "game/core/game_config.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/input_camera/picture/ao_area.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "tests/support/test_world.h"

TEST(CameraSettings, HoldForEveryCamera) {
    TestWorld world;
    GameConfig::didLoad = true;
    for (const bool wanted : {false, true}) {
        GameConfig::gameConfig.aa = GameConfig::gameConfig.ao = wanted;
        const Ref<SceneObject> camera = spawn(templates::find("game_camera"));
        world.steps(1);
        const auto& effects = *camera->get<PostprocessingControl>();
        EXPECT_EQ(effects.GetAAState(), wanted);
        EXPECT_EQ(effects.GetAOState(), wanted);
        camera->destroy();
        // One step after destroy, so that the next pass doesn't spawn its camera beside the old
        // one.
        world.steps(1);
    }
    GameConfig::gameConfig = {};
    GameConfig::didLoad = false;
}

TEST(AOArea, GivesTheCameraItsOwnColourBackWhenItGoes) {
    TestWorld world;
    auto& rig = world.make<CameraMovementControl>("Rig");
    const Colour own{0.1f, 0.2f, 0.3f}, brown{0.5f, 0.25f, 0.125f};
    auto& corners = createObject("View", &rig.object()).add<AmbientOcclusion>();
    corners.settings.baseColour = own;
    Collider& walker = createObject("Walker").add<SphereCollider>();
    auto& area = world.make<AOArea>("Registry", [&](AOArea& made) {
        made.color = brown;
        made.fadeTime = 0.1f;
    });
    area.onTriggerEnter(walker);
    world.steps(10);
    EXPECT_EQ(corners.settings.baseColour, brown);
    // No trigger exit is sent here, so the removal of the area alone must put the colour back.
    area.object().destroy();
    world.steps(1);
    EXPECT_EQ(corners.settings.baseColour, own);
}
