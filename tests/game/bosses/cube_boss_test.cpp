/*
 * Checks the cube in two ways: which side it tips to and whether it comes nearer, then how often
 * it hops at different frame rates. The first test builds a cube by hand around a bare CubeBoss,
 * while the second uses the finished template.
 */
#include "game/bosses/cube/cube_boss.h"

#include <gtest/gtest.h>

#include "engine/scene/scenes.h"
#include "tests/physics/physics_world.h"

TEST(CubeBoss, TipsOverTowardsItsTarget) {
    struct Case {
        Vec3 target;
        Vec3 top;  // where the top of the block is afterwards
    };
    // The quadrant of the target decides, not the longer distance: {9, 0, 1} tips the top towards
    // z although x is 9, and {9, 0, -1} tips it towards x.
    for (const Case& one : {Case{{0, 0, 9}, {0, 0, 1}}, Case{{9, 0, 1}, {0, 0, 1}},
                            Case{{9, 0, -1}, {1, 0, 0}}, Case{{0, 0, -9}, {1, 0, 0}},
                            Case{{-1, 0, -9}, {0, 0, -1}}, Case{{-9, 0, 1}, {-1, 0, 0}}}) {
        PhysicsWorld world;
        world.floor();
        SceneObject& cube = world.box("Cube", {0, 0.5f, 0});
        // The body itself can't turn, so the tipping is read from the child block.
        giveBody(cube).frozen = Frozen::rotation;
        SceneObject& block = createObject("Block", &cube);
        SceneObject& target = createObject("Target");
        target.setPosition(one.target);
        cube.add<CubeBoss>([&](CubeBoss& boss) { boss.target = &target; });
        world.steps(40);
        EXPECT_LT(distance(block.localRotation() * axis::up, one.top), 0.01f) << one.target.x;
        EXPECT_GT(dot(cube.position(), one.target), 1) << "it has come nearer";
    }
}

TEST(CubeBoss, HopsAgainSoonAfterItHasLanded) {
    for (double rate : {20.0, 60.0, 144.0}) {
        PhysicsWorld world;
        world.floor();
        Body& body = *spawn(templates::find("bosses/cube"), Vec3(0))->get<Body>();
        int hops = 0;
        bool rises = false;
        for (int i = 0; i < int(6 * rate); ++i) {
            world.frames(1, 1 / rate);
            // Holds the last frame's answer, so one rise counts once however many frames it lasts.
            const bool rose = std::exchange(rises, body.velocity().y > 5);
            hops += rises && !rose;
        }
        // The loop covers 6 seconds at each rate, so a hop may take 1.5 seconds at most.
        EXPECT_GE(hops, 4) << rate << " frames a second";
    }
}
