/*
 * Tests three separate effects: a field of stars made from a seed, a figure with bones that is
 * turned into a still mesh, and areas that recolour the dark corners of the picture. Each test
 * builds its objects by hand, lets the component work and compares what it left in the scene or in
 * the camera's settings.
 */
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/shapes.h"
#include "game/effects/props/skinned_meshes.h"
#include "game/effects/props/starfield.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/input_camera/picture/ao_area.h"
#include "tests/support/test_world.h"

TEST(Starfield, IsTheSameForTheSameSeed) {
    TestWorld world;
    SceneObject& star = createObject("Star");
    const auto sky = [&](int seed) {
        auto& field = world.make<Starfield>("Sky", [&](Starfield& made) {
            made.seed = seed;
            made.maxStars = 30;
            made.prefabStar = &star;
            // The whole size, with the field in the middle: 10 wide means from -5 to 5, as the
            // check of the places below expects.
            made.bounds = {10, 20, 30};
            made.minScale = 0.5f;
        });
        field.Generate();
        field.Generate();  // anew, not twice as many
        std::vector<Vec3> places;
        for (const SceneObject& one : field.object().children()) {
            places.push_back(one.position());
            EXPECT_TRUE((Bounds{{-5, -10, -15}, {5, 10, 15}}.contains(one.position())));
            EXPECT_TRUE(one.localScale().x >= 0.5f && one.localScale().x <= 1);
        }
        return places;
    };
    // Each call makes a new field, so equal places can come only from the seed and not from stars
    // left over from before.
    const auto first = sky(7);
    EXPECT_EQ(first.size(), 30u);
    EXPECT_EQ(sky(7), first);
    EXPECT_NE(sky(8), first);
}

TEST(SkinnedMeshBaker, LeavesAStatueInThePoseOfTheFigure) {
    TestWorld world;
    SceneObject& figure = createObject("Figure");
    SceneObject& bones = createObject("Armature", &figure);
    auto& animator = figure.add<Animator>();
    SceneObject& skin = createObject("Skin", &figure);
    // Raised by 1, so that a statue put at the figure's feet instead of at the skin's place would
    // be noticed.
    skin.setLocalPosition({0, 1, 0});
    skin.add<SkinnedMeshRenderer>([](SkinnedMeshRenderer& made) {
        made.mesh = Mesh::make(shapes::box(Vec3(1)));
        made.materials = Material::make("standard");
    });
    // Added last, when the skin, the bones and the animator that it has to switch off are already
    // there.
    figure.add<SkinnedMeshBaker>();
    world.frames(1);
    const SceneObject* statue = figure.child("_bakedMesh");
    ASSERT_TRUE(statue);
    EXPECT_EQ(statue->position(), Vec3(0, 1, 0));
    EXPECT_FALSE(statue->get<MeshRenderer>()->mesh.data().points.empty());
    // Nothing of the moving figure may remain beside the statue, or it would be drawn twice or go
    // on being animated.
    EXPECT_FALSE(skin.isOn() || bones.isOn() || animator.isEnabled());
}

TEST(AOArea, ColoursTheCornersOfThePictureOnceForEachVisit) {
    TestWorld world;
    SceneObject& rig = world.make<CameraMovementControl>("Rig").object();
    auto& corners = createObject("Camera", &rig).add<AmbientOcclusion>();
    corners.settings.strength = 0.3f;
    // The return type is written out because a plain lambda would return a copy of the area
    // instead of a reference.
    const auto area = [&](Colour colour) -> AOArea& {
        return world.make<AOArea>("Area", [&](AOArea& made) { made.color = colour; });
    };
    AOArea &swamp = area(Colour::white), &cellar = area(Colour::black);
    auto& body = world.make<SphereCollider>("Player");
    const auto brightness = [&] { return corners.settings.baseColour.r; };
    world.steps(1);
    swamp.onTriggerEnter(body);
    world.steps(25);
    EXPECT_NEAR(brightness(), 0.5f, 0.01f);
    // Entering again halfway must not start the change anew: after 51 steps in all the corners are
    // fully white, with the one step above 50 leaving room for the end.
    swamp.onTriggerEnter(body);  // his other collider
    world.steps(26);
    EXPECT_EQ(brightness(), 1);
    cellar.onTriggerEnter(body);
    world.steps(25);
    EXPECT_NEAR(brightness(), 0.5f, 0.01f);
    world.steps(26);
    EXPECT_EQ(brightness(), 0);
    // Only the colour belongs to the areas; the strength stays as it was set.
    EXPECT_EQ(corners.settings.strength, 0.3f);
}
