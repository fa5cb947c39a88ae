/*
 * Tests what is switched on or off as the camera moves: chunks of a level with their neighbours,
 * enemies, and objects with a range of their own. Each test puts the camera rig somewhere along x
 * and runs one step, in which the switching happens. The places are chosen just inside, just
 * outside or exactly on a limit.
 */
#include "game/rooms/level_chunk.h"

#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "game/ai/ai_brain.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/rooms/environment_mesh_control.h"
#include "game/rooms/ranged_activation_check.h"
#include "tests/physics/physics_world.h"

namespace {

/// What is on depends on where the camera looks.
class FarAndNear : public testing::Test {
protected:
    LevelChunk& chunk(float x) {
        SceneObject& box = world.box("Chunk", {x, 0, 0}, Vec3(10));
        auto& made = box.add<LevelChunk>();
        made.contents = &createObject("Contents", &box);
        return made;
    }
    void look(float x) {
        rig.SetPosition({x, 0, 0}, true);
        world.steps(1);
    }

    PhysicsWorld world;
    // Declared after the world, because it is made in it.
    CameraMovementControl& rig = world.make<CameraMovementControl>("Rig");
};

}  // namespace

TEST_F(FarAndNear, ChunksAreOnWithTheirNeighbours) {
    // With sides of 10 they reach from -5 to 5, from 4 to 14 and from 25 to 35, so 4.5 lies in
    // both of the first two.
    LevelChunk &west = chunk(0), &middle = chunk(9), &east = chunk(30);  // the first two overlap
    // An empty place among the neighbours has to be passed over.
    west.connectingChunks = {&east, nullptr};
    const auto on = [&] {
        return std::string(west.IsOn() ? "w" : "") + (middle.IsOn() ? "m" : "") +
               (east.IsOn() ? "e" : "");
    };
    look(100);
    EXPECT_EQ(on(), "");
    look(0);
    EXPECT_EQ(on(), "we");
    // When middle takes over, west goes off and takes its neighbour east along.
    look(4.5f);
    EXPECT_EQ(on(), "m") << "in both: the last one stands";
    look(8);
    EXPECT_EQ(on(), "m");
    look(100);
    EXPECT_EQ(on(), "m") << "out of all";
}

TEST_F(FarAndNear, ChunksMayStandAskew) {
    // Scaled by two it measures 4 by 4 by 16, and the turn lays its long side along x. It reaches
    // from 2 to 18 there, so 17.9 is inside, but only 2 to either side, so a z of 3 is outside.
    SceneObject& object = world.box("Chunk", {10, 0, 0}, {2, 2, 8});
    object.setRotation(turnAbout(axis::up, 90));
    object.setLocalScale(Vec3(2));
    const BoxCollider& box = *object.get<BoxCollider>();
    EXPECT_TRUE(LevelChunk::PointInOABB({17.9f, 0, 0}, box));
    EXPECT_FALSE(LevelChunk::PointInOABB({10, 0, 3}, box));
    EXPECT_FALSE(LevelChunk::PointInOABB({10, 2, 0}, box)) << "on a face";
}

TEST_F(FarAndNear, EnemiesRestFarFromTheCamera) {
    world.make<EnvironmentMeshControl>("Level");
    const SceneObject& enemy = world.make<AI_Brain>("Enemy").object();
    // The last round matters most: an enemy that has been switched off must still be noticed when
    // the camera returns.
    for (const bool near : {true, false, true}) {
        look(near ? 49 : 51);
        EXPECT_EQ(enemy.isOn(), near);
    }
    auto& brain = *enemy.get<AI_Brain>();
    brain.cullRange = 12;
    // Exactly at the range counts as too far.
    look(12);
    EXPECT_FALSE(enemy.isOn());
    look(11.9f);
    EXPECT_TRUE(enemy.isOn());
    brain.cullAtRange = false;
    look(100);
    EXPECT_TRUE(enemy.isOn());
}

TEST_F(FarAndNear, WhatIsFarAwayRests) {
    SceneObject& mill = createObject("Mill");
    SceneObject& sack = createObject("Sack", &mill);
    // The body sits on a child, and with useBodyPos the distance is measured from there and not
    // from the mill.
    sack.add<Body>().isKinematic = true;
    SceneObject& miller = createObject("Miller");
    const auto& sails = mill.add<Animator>();
    auto& check = mill.add<RangedActivationCheck>([&](RangedActivationCheck& c) {
        c.range = 10;
        c.objectList = {&miller, nullptr};
        c.useBodyPos = true;
    });
    look(9);
    EXPECT_TRUE(miller.isOn());
    look(10);
    EXPECT_FALSE(miller.isOn());
    // The mill itself stays on, but its animation stops.
    EXPECT_FALSE(sails.isEnabled());
    // The body is now at 5, so a camera at 10 is 5 away and within the range of 10.
    sack.setPosition({5, 0, 0});
    look(10);
    EXPECT_TRUE(miller.isOn());
    sack.destroy();
    // From 5, where the body was, this is 9 and still near; from the mill at 0 it would be 14 and
    // too far.
    look(14);
    EXPECT_TRUE(miller.isOn()) << "from where the body was last";

    SceneObject& sleeper = createObject("Sleeper");
    world.make<RangedActivationCheck>("Bed", [&](RangedActivationCheck& bed) {
        // Begins switched off, which must reach the listed objects before the first step.
        bed.state = false;
        bed.objectList = {&sleeper};
    });
    EXPECT_FALSE(sleeper.isOn()) << "from the start";

    check.destroyOnDeactivation = true;
    const Ref<SceneObject> gone = &mill;
    // Ten from the last place of the body, so the check switches off and, as now told, destroys
    // the mill. References to its parts must not be used after this.
    look(15);
    EXPECT_FALSE(gone);
}
