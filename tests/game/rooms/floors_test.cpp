/*
 * Tests how a floor's material decides its sound and dust, and how the floor pieces of a level are
 * merged into one collider for each material. The lookups are static and use the level in the
 * world, with fixed names to fall back on. The merging is checked from outside, by casting rays
 * down and asking which object they hit.
 */
#include <gtest/gtest.h>

#include "engine/render/mesh_renderer.h"
#include "game/rooms/environment_mesh_control.h"
#include "tests/physics/physics_world.h"

namespace {

Material named(const std::string& name) { return Material::find(name); }

/// One flat triangle for each material.
SharedTriangles floorWith(int parts) {
    auto floor = std::make_shared<Triangles>();
    floor->points = {{0, 0, 0}, {0, 0, 1}, {1, 0, 0}};
    for (int i = 0; i < parts; ++i) {
        // The parts share the three points but have corners of their own: part 0 takes corners 0
        // to 2, part 1 takes 3 to 5. They lie exactly on one another.
        floor->parts.push_back({std::uint32_t(i) * 3, 3});
        floor->corners.insert(floor->corners.end(), {0, 1, 2});
    }
    return floor;
}

}  // namespace

TEST(Floors, AreKnownByTheirMaterial) {
    EXPECT_EQ(EnvironmentMeshControl::GetSoundID("grass"), "Stone") << "no level";
    TestWorld world;
    world.make<EnvironmentMeshControl>("Environment", [](EnvironmentMeshControl& level) {
        level.materials = {{named("grass"), "Grass", "leaves"}, {named("stone"), "Slab", "grit"}};
    });
    // For the sound it is enough that the name contains a known material, so "old stone" sounds
    // like stone. The dust asks for the exact name, so "grass (Instance)" gets the fallback.
    const struct {
        const char *floor, *sound, *dust;
    } cases[] = {{"grass", "Grass", "leaves"},
                 {"grass (Instance)", "Grass", "dust"},
                 {"old stone", "Slab", "dust"},
                 {"ice", "Stone", "dust"}};
    for (const auto& one : cases) {
        EXPECT_EQ(EnvironmentMeshControl::GetSoundID(one.floor), one.sound);
        EXPECT_EQ(EnvironmentMeshControl::GetParticleID(one.floor), one.dust);
    }
}

TEST(Floors, OfOneKindBecomeOneCollider) {
    PhysicsWorld world;
    SceneObject& level = createObject("Environment");
    // Moved and scaled on purpose: the merged floors become children of the level and must still
    // lie where the pieces lay.
    level.setPosition({0, 7, 0});
    level.setLocalScale(Vec3(3));
    const auto floor = [&](float x, std::vector<Material> materials, const char* layer = "World") {
        SceneObject& made = createObject("Piece");
        made.setLayer(layer);
        made.setPosition({x, 0, 0});
        if (!materials.empty()) made.add<MeshRenderer>().materials.all = materials;
        made.add<MeshCollider>([&](MeshCollider& collider) {
            // A piece without materials still has one part, which ends up under "none".
            collider.mesh = floorWith(std::max(1, int(materials.size())));
        });
        return std::ref(made);
    };
    floor(0, {named("grass"), named("stone")});
    floor(10, {named("stone")});
    floor(20, {});
    // This piece and the next two stay as they are: one is on another layer, one has a body and
    // one is a trigger.
    floor(30, {named("stone")}, "EnemyBlocker");
    giveBody(floor(40, {named("stone")}), true);
    SceneObject& water = floor(50, {named("stone")});
    water.get<MeshCollider>()->isTrigger = true;
    const SceneObject& unseen = floor(60, {named("Collider")});

    level.add<EnvironmentMeshControl>().GenerateMeshColliders();  // once is enough
    world.steps(1);
    // One child each for grass, stone, none and Collider.
    ASSERT_EQ(level.children().size(), 4);
    const auto below = [](float x) {
        // Starts one above the floor and reaches one below it. The offsets of 0.2 put it inside
        // the triangle, clear of the edges.
        const auto hit = physics::ray({x + 0.2f, 1, 0.2f}, -axis::up, 2, LayerMask::all());
        return hit ? hit->collider->object().name : "nothing";
    };
    EXPECT_EQ(below(10), "stone");
    EXPECT_EQ(below(20), "none");
    EXPECT_EQ(below(30), "Piece");
    EXPECT_EQ(below(40), "Piece");
    EXPECT_EQ(below(50), "Piece");
    EXPECT_EQ(below(60), "Collider");
    // What bears the material "Collider" still holds the player up but is not drawn.
    EXPECT_FALSE(unseen.get<MeshRenderer>()->isEnabled());
    // Four merged colliders and the three pieces left alone, so those of the merged pieces are
    // gone.
    EXPECT_EQ(world.all<MeshCollider>().size(), 7u);
}
