/*
 * Tests the gate that darkens the world around it, the cracks in doors and lines, and the chain of
 * souls. Distances, blows or time drive the components, and the tests read the lights, the
 * ambience, the material properties and the points of the line. Where a component takes over the
 * shared ambience, the test also sets it from outside, to see who wins and what is given back.
 */
#include <gtest/gtest.h>

#include "engine/render/light.h"
#include "engine/render/line_renderer.h"
#include "engine/render/mesh_renderer.h"
#include "game/effects/veilgate/cracks.h"
#include "game/effects/veilgate/soul_effects.h"
#include "game/effects/veilgate/veilgate.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "tests/support/test_world.h"

TEST(Veilgate, DarkensTheWorldForWhoComesNearAndGivesItBack) {
    TestWorld world;
    surroundings().ambient = Colour::white;
    world.make<CameraMovementControl>("Rig");
    Light &sun = world.make<Light>("Sun"), &own = world.make<Light>("Own");
    auto& box = world.make<MeshRenderer>("Blackness");
    sun.intensity = 2;
    // Both start switched off, so it must be the gate that switches them on when the camera is
    // near.
    own.object().setOn(false);
    box.object().setOn(false);
    auto& gate = world.make<Veilgate>("Gate", [&](Veilgate& made) {
        made.minDistance = 10;
        made.maxDistance = 20;
        made.mainLight = &sun;
        made.veilgateLight = &own;
        made.boxMesh = &box;
    });
    // The dark grows from 0 at 20 to 1 at 10: at 15 it is half, so the sun goes from 2 to 1 and
    // the gate's own light reaches 7.5 of 15. Nearer than 10 nothing more changes. The last cases
    // walk back out and must find the old values.
    const struct {
        float away, ambient, sun, own;
    } cases[] = {
        {30, 1, 2, 0}, {15, 0.5f, 1, 7.5f}, {4, 0, 0, 15}, {15, 0.5f, 1, 7.5f}, {20, 1, 2, 0}};
    for (const auto& one : cases) {
        // The gate moves instead of the camera, which stays with its rig at the origin.
        gate.object().setPosition({0, 0, one.away});
        world.frames(1);
        EXPECT_FLOAT_EQ(surroundings().ambient.r, one.ambient) << one.away;
        EXPECT_FLOAT_EQ(sun.intensity, one.sun) << one.away;
        EXPECT_EQ(own.object().isOn(), one.own > 0) << one.away;
        EXPECT_FLOAT_EQ(own.isActive() ? own.intensity : 0, one.own) << one.away;
        EXPECT_EQ(box.object().isOn(), one.own > 0) << one.away;
    }
    gate.object().setPosition(Vec3(0));
    world.frames(1);
    surroundings().ambient = Colour::red;  // a bell has made it night
    world.frames(1);
    // Near the gate its own colour holds, even over a value that was set after it. The red is kept
    // for later: when the gate is destroyed, red comes back and not the white of the beginning.
    EXPECT_EQ(surroundings().ambient, gate.ambientColor);
    gate.object().destroy();
    world.frames(1);
    EXPECT_EQ(surroundings().ambient, Colour::red);
    EXPECT_EQ(sun.intensity, 2);
}

TEST(Veilgate, BlowsCrackItFartherAndFarther) {
    static const ValueName radius = "_Radius";
    TestWorld world;
    SceneObject& door = createObject("Door");
    SceneObject& leaf = createObject("Leaf", &door);
    auto& mesh = leaf.add<MeshRenderer>();
    const Material first = Material::make("standard"), second = Material::make("standard");
    auto& crack = door.add<PulseCrack>([&](PulseCrack& made) {
        made.matList = {first, second};
        made.maxTime = 0.5f;
    });
    world.frames(1);
    float before = 0;
    for (int blow = 1; blow <= 4; ++blow) {
        crack.Trigger();
        // Each blow takes the next material until the last one, which then stays: blows 2, 3 and 4
        // all show the second.
        EXPECT_EQ(mesh.materials[0], blow == 1 ? first : second);
        // Longer than the 0.5 seconds of maxTime, which are 25 steps, so each blow has run out
        // before the radius is compared.
        world.steps(30);
        EXPECT_GT(mesh.properties.number(radius), before);
        before = mesh.properties.number(radius);
        EXPECT_EQ(leaf.localPosition() != Vec3(0), blow > 2) << "it trembles from the third one on";
    }
}

TEST(Veilgate, ACrackRunsFromItsFootUpwardsAndCloses) {
    TestWorld world;
    auto& line = world.make<LineRenderer>("Crack");
    auto& crack = line.object().add<VeilgateCracked>(
        [](VeilgateCracked& made) { made.curve = Curve::constant(1); });
    SceneObject& singularity = createObject("Singularity");
    auto& seal = world.make<CrackSeal>("Seal", [&](CrackSeal& made) {
        made.cracks = {&crack};
        made.singularity = &singularity;
        made.singulartyCurve = Curve::constant(1);
    });
    world.steps(1);
    // Ten points from -3 upwards, 0.6 apart: the last lies at -3 + 9 * 0.6 = 2.4. The assertion
    // stops the test before a missing point would be read.
    ASSERT_EQ(line.points.size(), 10u);
    EXPECT_EQ(line.points[0], Vec3(0, -3, 0));
    EXPECT_NEAR(line.points[9].y, 2.4f, 0.01f);
    // A copy, to show that the line goes on moving although its curve is constant.
    const auto shape = line.points;
    world.steps(10);
    EXPECT_NE(line.points, shape);

    seal.alpha = 0;
    surroundings().ambient = Colour::white;
    world.steps(1);
    EXPECT_EQ(surroundings().ambient, seal.ambientColor);
    seal.CollapseSingularity();
    world.steps(200);
    // The top of the crack has come down from 2.4 to the middle, not to the foot at -3.
    EXPECT_NEAR(line.points[9].y, 0, 0.01f);
    EXPECT_NEAR(singularity.localScale().x, 0.5f, 0.01f);
}

TEST(Souls, AreDraggedByTheOneBefore) {
    TestWorld world;
    std::vector<SceneObject*> pieces;
    auto& chain = world.make<DragSoul>("Soul", [&](DragSoul& made) {
        for (int i = 0; i < 4; ++i) {
            pieces.push_back(&createObject("Piece"));
            pieces.back()->setPosition({float(-i), 0, 0});
            made.draggers.push_back(pieces.back());
        }
    });
    chain.dragValue = 0.1f;
    for (int i = 0; i < 20; ++i) {
        // The first piece jumps ahead by 1 in each step, more than the 0.75 that may lie between
        // neighbours, so the others can't lag behind but must be pulled along.
        pieces[0]->setPosition({float(i), 0, 0});
        world.steps(1);
        for (std::size_t k = 1; k < pieces.size(); ++k)
            EXPECT_LE(distance(pieces[k]->position(), pieces[k - 1]->position()), 0.7501f);
    }
    // The first ends at 19 and three gaps of at most 0.75 make 2.25, so the last is at 16.75 or
    // beyond.
    EXPECT_GT(pieces[3]->position().x, 16);
}
