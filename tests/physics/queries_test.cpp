/*
 * Checks the physics queries, which are rays, sweeps and overlaps, against a fixed row of objects
 * along the x axis. A query fills a buffer owned by the caller and returns how many hits it wrote,
 * and names() turns that part into object names to compare. Further tests cover changes made
 * without a step in between, memory use, queries during scene loading and a world without Physics.
 */
#include <gtest/gtest.h>

#include <array>

#include "tests/physics/physics_world.h"
#include "tests/support/allocations.h"

using physics::Hit;
using physics::Triggers;

// Bullet has an allocator of its own.
void btAlignedAllocSetCustom(void* (*allocate)(std::size_t), void (*release)(void*));

namespace {

using Names = std::vector<std::string>;

// The count must not exceed the buffer, since first() does not allow more than the span holds.
Names names(std::span<const Hit> hits, std::size_t count) {
    Names all;
    for (const Hit& hit : hits.first(count)) all.push_back(hit.collider->object().name);
    return all;
}

/// From left to right: a crate, a zone, a ball, a wall of another layer, a pillar.
class Queries : public testing::Test {
protected:
    // Seen from the left, the faces lie at x 1.5, 3.5, 5.5, 7.9 and 9.5. The room spans -5 to 15
    // and encloses them all, so queries along the row start inside it.
    Queries() {
        world.box("Crate", {2, 0, 0});
        world.box("Zone", {4, 0, 0}).get<Collider>()->isTrigger = true;
        world.ball("Ball", {6, 0, 0});
        world.box("Wall", {8, 0, 0}, {0.2f, 4, 4}).setLayer("World");
        SceneObject& pillar = createObject("Pillar");
        pillar.setPosition({10, 0, 0});
        pillar.add<CapsuleCollider>();
        world.box("Room", {5, 0, 0}, {20, 9, 9}).setLayer("Volumes");
    }
    PhysicsWorld world;
    std::array<Hit, 10> hits;
};

TEST_F(Queries, RaysReportEachColliderOnceFromNearToFar) {
    // The direction has length 2 on purpose: distances still come back in world units, not in
    // multiples of the direction.
    const auto ray = [&](auto... wanted) {
        return names(hits, physics::rayAll({0, 0, 0}, {2, 0, 0}, 100, hits, wanted...));
    };
    EXPECT_EQ(ray(), (Names{"Crate", "Zone", "Ball", "Wall", "Pillar"}));
    for (std::size_t i = 0; i < 5; ++i) {
        const float expected[] = {1.5f, 3.5f, 5.5f, 7.9f, 9.5f};
        EXPECT_NEAR(hits[i].distance, expected[i], 1e-3);
        EXPECT_NEAR(hits[i].point.x, expected[i], 1e-3);
        EXPECT_NEAR(hits[i].normal.x, -1, 1e-3);
    }
    EXPECT_EQ(ray(LayerMask::of({"World", "Volumes"})), Names{"Wall"});  // it starts in the room
    EXPECT_EQ(ray(layers::seen(), Triggers::ignore), (Names{"Crate", "Ball", "Wall", "Pillar"}));
    // From the middle of the crate, a length of 4 reaches x 6, which takes in the ball's face at
    // 5.5 but not the wall at 7.9.
    EXPECT_EQ(names(hits, physics::rayAll({2, 0, 0}, {1, 0, 0}, 4, hits)),
              (Names{"Zone", "Ball"}));  // not what holds the start
    // The ball's top is at 0.5, so 9 - 0.5 = 8.5. The room's top at 4.5 lies in between, so the
    // default mask must leave its layer out.
    EXPECT_EQ(physics::ray({6, 9, 0}, {0, -1, 0})->distance, 8.5f);
    // A direction of zero length finds nothing, and a length of 1.4 ends just short of the crate
    // at 1.5.
    EXPECT_FALSE(physics::ray({0, 0, 0}, {0, 0, 0}));
    EXPECT_FALSE(physics::ray({0, 0, 0}, {1, 0, 0}, 1.4f));
    // The wall is 4 high around 0, so it blocks at height 1 and leaves height 3 free.
    EXPECT_TRUE(physics::lineBlocked({7, 1, 0}, {9, 1, 0}));
    EXPECT_FALSE(physics::lineBlocked({7, 3, 0}, {9, 3, 0}));
}

TEST_F(Queries, SweepsReportWhatTheyTouchAtTheStart) {
    for (const float length : {0.0f, 3.0f}) {
        SCOPED_TRACE(length);
        // The sphere spans x 2 to 3.6 and so begins in both the crate and the zone. Such hits have
        // distance 0 and give the nearest point of the collider. The ball's face at 5.5 is 5.5 -
        // 3.6 = 1.9 away.
        const std::size_t count = physics::sphereSweep({2.8f, 0, 0}, 0.8f, {1, 0, 0}, length, hits);
        EXPECT_EQ(names(hits, count),
                  length == 0 ? (Names{"Crate", "Zone"}) : (Names{"Crate", "Zone", "Ball"}));
        EXPECT_EQ(hits[0].distance, 0);
        EXPECT_EQ(hits[0].point, Vec3(2.5f, 0, 0));
        EXPECT_EQ(hits[1].point, Vec3(3.5f, 0, 0));
        if (length == 0) continue;
        EXPECT_NEAR(hits[2].distance, 1.9f, 0.01);
    }
    // The box size is given in full edges. At height 0.9 its underside is at 0.4, below the
    // crate's top at 0.5; at 1.1 it is at 0.6 and clear. Turned by 45 degrees its corner reaches
    // 0.71 down, to 0.39, and touches again.
    const auto box = [&](Vec3 centre, Quat rotation, float length) {
        return names(hits,
                     physics::boxSweep(centre, {1, 1, 1}, rotation, {0, -1, 0}, length, hits));
    };
    EXPECT_EQ(box({2, 0.9f, 0}, noTurn, 0), Names{"Crate"});
    EXPECT_EQ(box({2, 1.1f, 0}, noTurn, 0), Names{});
    EXPECT_EQ(box({2, 1.1f, 0}, turnAbout(axis::forward, 45), 0), Names{"Crate"});  // a corner
    EXPECT_EQ(box({2, 3, 0}, noTurn, 2.5f), Names{"Crate"});
    EXPECT_NEAR(hits[0].distance, 2, 0.01);
    EXPECT_NEAR(hits[0].normal.y, 1, 0.01);
    // Overlaps are sorted by distance too: the ball is 0.3 from the centre and the zone 0.7.
    EXPECT_EQ(names(hits, physics::sphereOverlap({5.2f, 0, 0}, 1, hits)), (Names{"Ball", "Zone"}));
}

TEST_F(Queries, BuffersKeepTheNearestAndAreNeverOverrun) {
    // A mark just behind the three places handed over; it must survive although five colliders lie
    // on the ray.
    hits[3].distance = 77;
    EXPECT_EQ(names(hits, physics::rayAll({11, 0, 0}, {-1, 0, 0}, 100, std::span(hits).first(3))),
              (Names{"Pillar", "Wall", "Ball"}));
    EXPECT_EQ(hits[3].distance, 77);
    EXPECT_EQ(physics::rayAll({0, 0, 0}, {1, 0, 0}, 100, {}), 0u);
    EXPECT_EQ(physics::sphereOverlap({5, 0, 0}, 100, {}), 0u);
}

TEST_F(Queries, SeeChangesOfTheSameStep) {
    const auto below = [] {
        const auto hit = physics::ray({50, 9, 0}, {0, -1, 0});
        return hit ? hit->collider->object().name : "";
    };
    SceneObject& crate = *world.find("Crate");
    // Lets the simulation take up the crate at its old place first, so that the checks below,
    // which run without a step, depend on queries noticing the change themselves.
    world.steps(3);
    crate.setPosition({50, 0, 0});
    EXPECT_EQ(below(), "Crate");
    EXPECT_TRUE(crate.get<Collider>()->contains({50, 0, 0}));
    world.box("Lid", {50, 2, 0});
    EXPECT_EQ(below(), "Lid");
    world.find("Lid")->setLayer("NoRaycast");
    EXPECT_EQ(below(), "Crate");
    crate.setOn(false);
    EXPECT_EQ(below(), "");

    // A child moves with its parent, also when that is a body.
    SceneObject& boss = createObject("Boss");
    giveBody(boss);
    crate.setParent(&boss);
    crate.setOn(true);
    EXPECT_EQ(below(), "Crate");
    boss.setPosition({-50, 0, 0});
    EXPECT_EQ(below(), "");
}

long bulletAllocations = 0;

TEST_F(Queries, TakeNoMemory) {
    // Counts each request and passes it to malloc, which is why free is the matching release.
    btAlignedAllocSetCustom([](std::size_t size) { return ++bulletAllocations, std::malloc(size); },
                            std::free);
    const auto askAll = [&] {
        for (int i = 0; i < 100; ++i) {
            const Vec3 from(chance().range(0.0f, 10.0f), 1, 0);
            physics::rayAll(from, {1, -0.1f, 0}, physics::endless, hits);
            physics::lineBlocked(from, Vec3(0));
            physics::sphereSweep(from, 1, {1, 0, 0}, 5, hits);
            physics::boxSweep(from, {1, 1, 1}, noTurn, {1, 0, 0}, 5, hits);
            physics::sphereOverlap(from, 2, hits);
        }
    };
    askAll();  // the first ones may still take up what has changed
    // Both counts are taken after the first round, so only what repeated queries allocate would
    // show.
    const long before = allocationCount(), bulletBefore = bulletAllocations;
    askAll();
    EXPECT_EQ(allocationCount(), before);
    EXPECT_EQ(bulletAllocations, bulletBefore);
    // Null for both brings back Bullet's default allocator, so later tests do not run through the
    // counter.
    btAlignedAllocSetCustom(nullptr, nullptr);
}

/// Looks around when it comes alive.
class Scout : public Component {
public:
    static inline int sawFloor = 0;
    // Adds one for each scout that sees the floor from its own creation hook, so the test can
    // expect exactly 1.
    void onCreate() override { sawFloor += physics::lineBlocked({0, 5, 0}, {0, -5, 0}); }
};
COMPONENT(Scout, Component)

TEST(QueriesWhileLoading, AnswerInCreationHooksAndWhenTheSceneIsLoaded) {
    PhysicsWorld world;
    Scout::sawFloor = 0;
    bool loadedSawFloor = false;
    // The listener stands at x 90, well away from the line at x 0 that it checks.
    scenes::loaded.join(&world.box("Listener", {90, 0, 0}), [&](Scene&) {
        loadedSawFloor = physics::lineBlocked({0, 5, 0}, {0, -5, 0});
    });
    world.open("physics_room", LoadMode::additive);  // the scout stands before the floor in it
    EXPECT_EQ(Scout::sawFloor, 1);
    EXPECT_TRUE(loadedSawFloor);
    EXPECT_EQ(world.log.errors(), Names{});
    EXPECT_EQ(world.find("Crate")->get<Body>()->frozen, Frozen::positionY | Frozen::rotation);
}

// Without Physics the world queries come back empty, but a collider can still answer for its own
// shape.
TEST(QueriesWithoutPhysics, FindNothing) {
    TestWorld world;
    createObject("Box").add<BoxCollider>();
    Hit hit;
    EXPECT_FALSE(physics::ray({0, 5, 0}, {0, -1, 0}));
    EXPECT_EQ(physics::sphereSweep({0, 0, 0}, 1, {0, 1, 0}, 1, std::span(&hit, 1)), 0u);
    EXPECT_TRUE(world.find("Box")->get<Collider>()->contains({0.4f, 0, 0}));
}

}  // namespace
