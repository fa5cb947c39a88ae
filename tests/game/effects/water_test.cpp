/*
 * Tests rings and splashes around somebody in water, the mesh of a shore, the rings of a big
 * splash, and a mirror. The Wading fixture moves a player in and out of a pool and counts the
 * copies that appear in the world by name. The shore is compared point by point, while the mirror
 * is drawn on a Stage and judged by the colours at chosen places.
 */
#include <gtest/gtest.h>

#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/effects/water/planar_realtime_reflection.h"
#include "game/effects/water/water_edge_generator.h"
#include "game/effects/water/water_motion.h"
#include "game/world/objects/water/ripples.h"
#include "game/world/objects/water/water_area.h"
#include "tests/game/actors/stand_in.h"
#include "tests/physics/physics_world.h"
#include "tests/render/stage.h"

namespace {

/// Somebody beside a pool whose surface lies at height 0.
class Wading : public testing::Test {
protected:
    // The pool is 2 high around -1, which puts its surface at 0. As a trigger it lets the player
    // in.
    Wading() {
        SceneObject& pool = world.box("Pool", {0, -1, 0}, {10, 2, 10});
        pool.setLayer("Water");
        pool.get<BoxCollider>()->isTrigger = true;
        player.object().tag = "Player";
        player.object().add<RippleSpawner>([&](RippleSpawner& made) {
            made.ripplePrefab = &ring;
            made.splashPrefab = &splash;
        });
        player.object().setPosition(beside);
        world.steps(1);
    }
    // The pattern itself is called "Ring" too and is found with its copies, hence the 1 taken off.
    // The same holds for the splashes.
    int rings() { return int(world.findAll("Ring").size()) - 1; }
    int splashes() { return int(world.findAll("Splash").size()) - 1; }
    // The place is set again before each step, so whatever a step does to the player can't carry
    // him off.
    void stay(Vec3 place, int steps) {
        for (int i = 0; i < steps; ++i) {
            player.object().setPosition(place);
            world.steps(1);
        }
    }

    // The pool reaches to 5 on each side, so 20 is well outside. Both places are equally low, so
    // only the pool makes the difference.
    static constexpr Vec3 beside{20, -0.5f, 0}, inside{0, -0.5f, 0};
    // Members are built in the order of their declaration: the world must exist before the objects
    // after it are made.
    PhysicsWorld world;
    SceneObject &ring = createObject("Ring"), &splash = createObject("Splash");
    PlayerGlobal& player = makePlayer();
};

}  // namespace

TEST_F(Wading, SplashesOnceAndLeavesRings) {
    stay(beside, 50);
    EXPECT_EQ(rings() + splashes(), 0);
    stay(inside, 101);
    EXPECT_EQ(splashes(), 1);
    // 101 steps are two seconds, so a ring comes about every half second.
    EXPECT_NEAR(rings(), 4, 1);
    // The ring lies just above the surface, not at the player's own height of -0.5.
    EXPECT_NEAR(world.findAll("Ring").back()->position().y, 0.05f, 0.001f);

    // After 15 steps outside the return counts as the same visit; after the 25 further down it is
    // a new one and splashes again.
    stay(beside, 15);  // a hop over the edge
    stay(inside, 5);
    EXPECT_EQ(splashes(), 1);
    stay(beside, 25);
    stay(inside, 5);
    EXPECT_EQ(splashes(), 2);
}

TEST_F(Wading, RestsFarFromThePlayer) {
    SceneObject& other = createObject("Enemy");
    other.add<RippleSpawner>([&](RippleSpawner& made) { made.ripplePrefab = &ring; });
    other.setPosition(inside);
    // The player stands outside the pool, so the rings can come only from the other one. At 39
    // units they still appear, at 41 no more.
    stay({39, 0, 0}, 40);
    EXPECT_GT(rings(), 0);
    const int before = rings();
    stay({41, 0, 0}, 100);
    EXPECT_EQ(rings(), before);
}

TEST_F(Wading, DropsFallOnTheWaterThatWasHitOrTheLevels) {
    WaterArea& level = world.make<WaterArea>("Deep");
    // Added to the pattern before the first splash, so that the copies have particles whose planes
    // can be read.
    splash.add<ParticleSystem>();
    auto* spawner = player.object().get<RippleSpawner>();
    // Stays out for 30 steps, long enough for the next entry to splash anew, and then reads the
    // plane from the latest splash.
    const auto plane = [&] {
        stay(beside, 30);
        stay(inside, 2);
        return world.findAll("Splash").back()->get<ParticleSystem>()->collisionPlanes.at(0)->name;
    };
    EXPECT_EQ(plane(), "Deep");
    spawner->dontUseGlobalWaterPlane = true;
    EXPECT_EQ(plane(), "Pool");
    // The spawner's flag is still set from above, so this shows that the level's wish goes before
    // it.
    level.forceUseKillPlane = true;
    EXPECT_EQ(plane(), "Deep");
}

// --- The shore

namespace {

// Makes a shore around a square with sides of 4. prepare runs after the common values are set, so
// a test can replace them, and the mesh is returned by value, apart from the surface.
MeshData shore(TestWorld& world, const std::function<void(WaterEdgeGenerator&)>& prepare) {
    auto& surface = world.make<MeshRenderer>("Shore");
    auto& edge = surface.object().add<WaterEdgeGenerator>([&](WaterEdgeGenerator& made) {
        made.pointList = {{0, 0, 0}, {0, 0, 4}, {4, 0, 4}, {4, 0, 0}};  // clockwise from above
        // The diagonal of a unit square: a corner pushed out by it moves by exactly 1 in x and in
        // z, from (0, 0, 0) to (-1, 0, -1).
        made.size = std::sqrt(2.0f);
        prepare(made);
    });
    edge.CalcNormals();
    return surface.mesh.data();
}

}  // namespace

TEST(Shore, RunsAroundAllCornersOrAlongALine) {
    TestWorld world;
    const auto near = [](Vec3 a, Vec3 b) { return distance(a, b) < 1e-4f; };

    const MeshData closed = shore(world, [](auto& made) { made.density = 2; });
    // Four points for each of the four sides make 16, and two triangles for each make 24 corners.
    // Points with an odd index lie on the outer edge, which is clear, while the even ones are
    // white.
    ASSERT_EQ(closed.points.size(), 16u);
    EXPECT_EQ(closed.corners.size(), 24u);
    EXPECT_TRUE(near(closed.points[1], {-1, 0, -1}));
    EXPECT_TRUE(near(closed.points[3], {-1, 0, 5}));
    EXPECT_TRUE(near(closed.points[15], {-1, 0, -1})) << "it ends where it began";
    // The way around is 4 * 4 = 16, which a density of 2 turns into 8.
    EXPECT_FLOAT_EQ(closed.uvs[15].x, 8);
    EXPECT_EQ(closed.colours[0], Colour::white);
    EXPECT_EQ(closed.colours[1], Colour::clear);

    const MeshData inwards = shore(world, [](auto& made) { made.clockwise = false; });
    EXPECT_TRUE(near(inwards.points[1], {1, 0, 1}));

    // Without the closing side three are left, so 12 points. Only one side meets at each end, so
    // the end is pushed out square to it by the whole size and not along a diagonal.
    const MeshData open = shore(world, [](auto& made) { made.loop = false; });
    ASSERT_EQ(open.points.size(), 12u);
    EXPECT_TRUE(near(open.points[1], {-std::sqrt(2.0f), 0, 0}));
    EXPECT_TRUE(near(open.points[11], {4 + std::sqrt(2.0f), 0, 0}));

    EXPECT_TRUE(shore(world, [](auto& made) { made.pointList.resize(1); }).points.empty());
}

// --- What moves

TEST(BigSplash, RingsFollowEachOtherUntilItStops) {
    TestWorld world;
    SceneObject& object = createObject("Splash");
    auto& splash = object.add<BigSplasher>([&](BigSplasher& made) {
        for (int i = 0; i < 4; ++i) made.rings.push_back(&createObject("Ring", &object));
        // A curve that never falls to 0 keeps each living ring visible, so the count tells how
        // many have begun.
        made.curve = Curve::constant(1);
    });
    const auto seen = [&] {
        return std::ranges::count_if(splash.rings, [](const auto& ring) {
            return ring->localScale().x > 0 && ring->localScale().y > 0;
        });
    };
    world.steps(100);
    EXPECT_EQ(seen(), 0) << "it hasn't begun";
    splash.Play();
    world.steps(55);  // the first ring comes up only in its second life
    const auto first = seen();
    world.steps(150);
    EXPECT_GT(seen(), first);
    EXPECT_EQ(seen(), 4);
    splash.Stop();
    world.steps(60);
    EXPECT_EQ(seen(), 0);
}

// --- Mirrors

TEST(Mirror, ShowsThingsWhereTheyStandHeadDown) {
    constexpr Colour orange{1, 0.5f, 0.1f};
    Stage stage;
    stage.camera.background = Colour::black;
    stage.thing({2, 3, 2}, Stage::shining(orange));
    stage.thing({-2, -3, 2}, Stage::shining(Colour{0, 0, 1}));  // below the surface
    // Turned and stretched on purpose: the image depends only on the plane's height, not on how
    // the mirror lies in it.
    auto& water = stage.thing({1, 0.5f, 0}, Material::make("mirror"), shapes::plane(Vec2(10)));
    water.object().setRotation(fromEuler({0, 30, 0}));
    water.object().setLocalScale({2, 1, 3});
    auto& mirror = water.object().add<PlanarRealtimeReflection>([](auto& made) {
        made.alwaysOn = true;
        made.m_clipPlaneOffset = 0;
    });
    // The surface is at 0.5, so a thing at height 3 has its image at 2 * 0.5 - 3 = -2, with the
    // same x and z.
    const Vec3 image{2, -2, 2}, belowSurface{-2, -3, 2};
    for (const float height : {4.0f, 9.0f, 25.0f}) {
        stage.camera.object().setPose({0, height, -12}, lookAlong({0, -height, 13}));
        stage.draw();
        stage.draw();  // the image is that of the frame before
        EXPECT_GT(stage.at(image).r, 0.6f) << height;
        EXPECT_LT(stage.at(image).b, 0.4f) << height;
        EXPECT_LT(stage.at(image + Vec3(2, 0, 0)).r, 0.2f) << height;
        // What lies under the surface must neither shine through the mirror nor be drawn into its
        // image.
        EXPECT_LT(stage.at(belowSurface).b, 0.4f) << height;
    }
    mirror.SetReflectionValue(0.01f);
    stage.draw();
    EXPECT_LT(stage.at(image).r, 0.2f);
    EXPECT_EQ(stage.log.errors(), std::vector<std::string>{});
}
