/*
 * Checks how lights and the ambience change and how they return to their former state. Most tests
 * build a few objects in a TestWorld, let frames or steps pass and read the Light, the material
 * property or surroundings().ambient. That ambience is shared by the light controls, the cutscene
 * and the dimmed room, so several tests let two of them overlap, or change it from outside
 * meanwhile. The steps are 0.02 seconds long, so 25 of them are half a second.
 */
#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "game/effects/lights/dimmed_room.h"
#include "game/effects/lights/light_control.h"
#include "game/effects/lights/light_distance_control.h"
#include "game/effects/lights/light_rotation_area.h"
#include "game/effects/lights/light_settings.h"
#include "game/effects/lights/moving_lights.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/story/cutscenes/soul_scenes.h"
#include "tests/game/actors/stand_in.h"
#include "tests/support/test_world.h"

namespace {

Light& addLight(SceneObject& to, float range, float intensity) {
    return to.add<Light>([&](Light& light) {
        light.range = range;
        light.intensity = intensity;
    });
}

}  // namespace

TEST(Lights, FadeOutFarFromTheCamera) {
    TestWorld world;
    world.make<CameraMovementControl>("Rig");
    SceneObject& lamp = createObject("Lamp");
    const Light& light = addLight(lamp, 50, 2);
    lamp.add<LightDistanceControl>();
    // With a range of 50 the light is full up to 50 and gone at 85. At 67.5, half of those 35
    // units are passed, so 2 becomes 1. The last two cases come back from far away: the fade must
    // start from the first intensity, not from what is left of it.
    const struct {
        float away, intensity;
    } cases[] = {{10, 2}, {50, 2}, {67.5f, 1}, {85, 0}, {300, 0}, {67.5f, 1}, {0, 2}};
    for (const auto& one : cases) {
        lamp.setPosition({one.away, 0, 0});
        world.frames(1);
        EXPECT_FLOAT_EQ(light.intensity, one.intensity) << one.away;
        EXPECT_EQ(light.isEnabled(), one.intensity > 0) << one.away;
    }
}

TEST(Lights, FlickerAroundTheirValueAlsoAfterBeingFar) {
    TestWorld world;
    world.make<CameraMovementControl>("Rig");
    SceneObject& torch = createObject("Torch");
    const Light& light = addLight(torch, 6, 4);
    // A variation of 2 is the whole width of the flicker, about 1 to each side of 4, hence the
    // bounds 2.9 and 5.1 below.
    const auto& flicker = torch.add<LightFlicker>([](LightFlicker& made) {
        made.range = 6;
        made.intensity = 4;
        made.rangeVariation = made.intensityVariation = 2;
        made.frequency = 0.1f;
    });
    for (const bool wasFar : {false, true}) {
        if (wasFar) {
            torch.setPosition({200, 0, 0});
            world.frames(60);
            EXPECT_FALSE(light.isEnabled());
            torch.setPosition(Vec3(0));
            // The light needs time to come back before it is measured; otherwise the low values of
            // its return would count as flicker.
            world.frames(180);
        }
        float least = 100, most = 0;
        for (int i = 0; i < 600; ++i) {
            world.frames(1);
            least = std::min(least, light.intensity);
            most = std::max(most, light.intensity);
        }
        EXPECT_GE(least, 2.9f);
        EXPECT_LE(most, 5.1f);
        // A light that stood still at 4 would pass both bounds, so it must also be seen to move.
        EXPECT_GT(most - least, 0.5f);
    }
    // The 0.1 given above has been raised to 0.3.
    EXPECT_FLOAT_EQ(flicker.frequency, 0.3f) << "a light that jumps more often hurts the eyes";
}

TEST(Lights, FlamesFadeAsOthersDoHoweverManyFramesThereAre) {
    TestWorld world;
    world.make<CameraMovementControl>("Rig");
    SceneObject& torch = createObject("Torch");
    // At this distance half of the light is left, so 4 becomes 2.
    torch.setPosition({57.5f, 0, 0});
    const Light& light = addLight(torch, 6, 4);
    torch.add<LightFlicker>([](LightFlicker& made) {
        made.range = 6;
        made.intensity = 4;
    });
    for (const int rate : {20, 144}) {
        // Three seconds at either rate: 60 frames at 20, 432 at 144. A fade that was applied again
        // to its own result in each frame would end darker with more frames.
        world.frames(3 * rate, 1 / float(rate));
        EXPECT_NEAR(light.intensity, 2, 0.01f) << rate;
    }
}

TEST(Lights, ChangeWithTheHeightOfWhoClimbsAndGoBackAfterHim) {
    TestWorld world;
    // From black to white, the red part of the ambience is the share of the change itself.
    surroundings().ambient = Colour::black;
    Light& sun = world.make<Light>("Sun", [](Light& made) { made.colour = Colour::white; });
    Light& evening = world.make<Light>("Evening", [](Light& made) {
        made.colour = Colour::red;
        made.object().setRotation(fromEuler({0, 90, 0}));
    });
    SceneObject& player = makePlayer().object();
    player.tag = "Player";
    auto& body = player.add<SphereCollider>();
    auto& area = world.make<LightRotationArea>("Climb", [&](LightRotationArea& made) {
        made.lowHeight = 10;
        made.maxHeight = 20;
        made.sourceLight = &sun;
        made.targetLight = &evening;
        made.targetAmbience = Colour::white;
    });
    world.frames(1);
    // The area is told directly who enters, so the player can be set to any height without having
    // to stay inside a collider.
    area.onTriggerEnter(body);
    const auto turned = [&] { return angleBetween(sun.object().rotation(), noTurn); };
    // The share is the height's place between 10 and 20, held within 0 and 1: (15 - 10) / 10 is
    // 0.5, while 5 gives 0 and 40 gives 1.
    const struct { float height, share; } climb[] = {{5, 0}, {15, 0.5f}, {40, 1}};
    for (const auto& one : climb) {
        player.setPosition({0, one.height, 0});
        // The light follows slowly, so it gets many frames to arrive before it is compared.
        world.frames(1200);
        EXPECT_NEAR(turned(), 90 * one.share, 1) << one.height;
        // White and red differ in green and blue only, so green falls from 1 to 0 as the share
        // grows.
        EXPECT_NEAR(sun.colour.g, 1 - one.share, 0.02f) << one.height;
        EXPECT_NEAR(surroundings().ambient.r, one.share, 0.02f) << one.height;
    }
    area.onTriggerExit(body);
    // The way back takes about 150 frames: half of the 90 degrees is left after 75, and nothing
    // after 80 more.
    world.frames(75);
    EXPECT_NEAR(turned(), 45, 1);
    world.frames(80);
    EXPECT_EQ(sun.colour, Colour::white);
    EXPECT_EQ(surroundings().ambient, Colour::black);
    // Once all is given back, the area must stop writing the ambience, or it would undo what
    // others set.
    surroundings().ambient = Colour::red;
    world.frames(1);
    EXPECT_EQ(surroundings().ambient, Colour::red) << "the level's again";
}

TEST(Lights, DipTheAmbienceAndBringItBack) {
    TestWorld world;
    surroundings().ambient = Colour::white;
    auto& control = world.make<LightControl>();
    world.frames(1);
    const auto expect = [](float brightness) {
        EXPECT_NEAR(surroundings().ambient.r, brightness, 0.02f);
    };
    // Down to half within one second, then back within two. After 25 steps half of the way from 1
    // to 0.5 is done: 0.75.
    control.DipAmbience(0.5f, 1, 2);
    world.steps(25);
    expect(0.75f);
    world.steps(25);
    expect(0.5f);
    control.DipAmbience(Colour::black, 1, 1);  // begins anew, from the light of the scene
    world.steps(25);
    // Halfway from white to black. Had the second dip started from the 0.5 of the first, 0.25
    // would be seen here.
    expect(0.5f);
    world.steps(25);
    expect(0);
    world.steps(52);
    expect(1);

    // A value above 1 brightens, as a flash does. It rises for 5 steps and falls for 50, so the
    // ambience is set below while it is falling, and the end must be the new 0.4 and not the old
    // 1.
    control.DipAmbience(2, 0.1f, 1);
    world.steps(25);
    surroundings().ambient = Colour::white * 0.4f;  // night falls meanwhile
    world.steps(52);
    expect(0.4f);
}

TEST(Lights, AreAsBeforeWhenASoulWasTakenInAFlash) {
    TestWorld world;
    surroundings().ambient = Colour::white * 0.4f;
    auto& storm = world.make<LightControl>();
    auto& scene = world.make<SoulAbsorbCutscene>("Taken", [](SoulAbsorbCutscene& made) {
        made.keyholeRenderer = &made.object().add<MeshRenderer>();
    });
    world.frames(1);
    storm.DipAmbience(2, 0.1f, 1);
    // The flash is past its peak but far from over, so the ambience is well above 0.4 when the
    // cutscene takes hold of it. Keeping that passing value would leave the scene too bright
    // afterwards.
    world.steps(10);
    scene.StartCutscene();
    world.steps(100);
    EXPECT_EQ(surroundings().ambient, Colour::black);
    scene.object().setOn(false);
    EXPECT_NEAR(surroundings().ambient.r, 0.4f, 0.01f);

    storm.DipAmbience(2, 0.1f, 1);
    world.steps(10);
    // The same trap for DimmedRoom: remember() is called in the middle of a flash, yet dim(0) must
    // lead back to 0.4.
    DimmedRoom room;
    room.remember(storm.object());
    room.dim(1);
    world.steps(100);
    room.dim(0);
    EXPECT_NEAR(surroundings().ambient.r, 0.4f, 0.01f) << "nor after a shrine's dark";
}

TEST(Lights, OfASignGoOutForMomentsOnly) {
    static const ValueName emission = "_EmissionColor";
    TestWorld world;
    auto& mesh = world.make<MeshRenderer>("Sign");
    mesh.object().add<NeonFlicker>([](NeonFlicker& made) { made.onIntensity = 2; });
    world.frames(1);
    EXPECT_EQ(mesh.properties.colour(emission).r, 2);
    int lit = 0, changes = 0;
    float before = 2;
    for (int i = 0; i < 3000; ++i) {
        world.frames(1);
        const float now = mesh.properties.colour(emission).r;
        lit += now > 0;
        // std::exchange gives the value of the frame before and stores the new one, so each
        // difference between neighbouring frames counts once.
        changes += now != std::exchange(before, now);
    }
    // Lit for more than two thirds of the 3000 frames, while the next check makes sure that it
    // does go on and off.
    EXPECT_GT(lit, 2000);
    EXPECT_GT(changes, 20);
}

TEST(Lights, OfAHiddenRoofOnlyItsShadowIsLeft) {
    TestWorld world;
    auto& roof = world.make<MeshRenderer>("Roof");
    auto& hider = world.make<ShadowsOnlyRoomSwitch>("Hidden", [&](auto& made) {
        // Off from the beginning, so the roof still has its own mode in the first check. The null
        // in the list must do no harm when the switch is used.
        made.object().setOn(false);
        made.meshes = {&roof, nullptr};
    });
    EXPECT_EQ(roof.shadowCasting, ShadowCasting::on);
    for (const bool below : {true, false, true}) {
        hider.object().setOn(below);
        // Switching off sets twoSided; it doesn't restore the mode that the roof had at first.
        EXPECT_EQ(roof.shadowCasting, below ? ShadowCasting::only : ShadowCasting::twoSided);
    }
}
