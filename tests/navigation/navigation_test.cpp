/*
 * Builds small grounds out of blocks, asks for paths across them and checks where these lead and
 * when the answers come. A question is put in the name of a component and answered through a
 * callback in a later step, never inside the call. New ground counts after navigation::rebuild(),
 * whereas a cut that opens or closes needs just the next step.
 */
#include "engine/navigation/navigation.h"

#include <gtest/gtest.h>

#include "engine/physics/physics.h"
#include "tests/support/maze.h"
#include "tests/support/test_world.h"

namespace {

// Has no behaviour; it is there because a question needs a component that asks it.
class Walker : public Component {};
COMPONENT(Walker, Component)

struct NavigationTest : testing::Test {
    TestWorld world;
    Walker* walker = nullptr;

    NavigationTest() {
        world.add<Physics>();
        world.add<Navigation>();
        walker = &world.make<Walker>();
    }

    /// The answer that comes within one step.
    std::optional<NavPath> findPath(Vec3 from, Vec3 to) {
        std::optional<NavPath> found;
        navigation::findPath(*walker, from, to, [&](const NavPath& path) { found = path; });
        // An immediate answer would run the callback before the caller has finished its own work.
        EXPECT_FALSE(found) << "the answer came inside the question";
        world.steps(1);
        return found;
    }
};

/// A floor of 20 by 20 with a wall across it that leaves a gap at its right end.
struct Yard : NavigationTest {
    // The top lies at y = 0. The wall reaches from x = -10 to 6 and the floor to 10, which leaves
    // a gap 4 wide.
    SceneObject& floor = addBlock({0, -0.5f, 0}, {20, 1, 20});
    SceneObject& wall = addBlock({-2, 1, 0}, {16, 2, 1});
    // The blocks are members and so exist by now; the base class has already added Physics and
    // Navigation.
    Yard() { navigation::rebuild(); }
};

TEST_F(NavigationTest, GroundTooFarOutForSmallCellsEndsNothing) {
    // At ten million, neighbouring floats lie a whole unit apart, so the edges of smaller cells
    // fall together. Rebuilding still has to come to an end.
    addBlock({1e7f, 0, 1e7f}, {100, 1, 100});
    addBlock({1e7f, 0, 1e7f}, {100, 1, 100}).setRotation(fromEuler({10, 20, 30}));
    navigation::rebuild();
    EXPECT_TRUE(findPath({0, 0, 0}, {9, 0, 9})->failed);
}

TEST_F(Yard, PathsLeadAroundWalls) {
    const auto path = findPath({-5, 0, -5}, {-5, 0, 5});
    ASSERT_TRUE(path && !path->failed);
    EXPECT_LT(distance(path->points.front(), {-5, 0, -5}), 0.3f);
    EXPECT_LT(distance(path->points.back(), {-5, 0, 5}), 0.3f);
    float farthest = -10, length = 0;
    for (std::size_t i = 0; i < path->points.size(); ++i) {
        farthest = std::max(farthest, path->points[i].x);
        if (i > 0) length += distance(path->points[i - 1], path->points[i]);
    }
    EXPECT_GT(farthest, 6);
    EXPECT_FLOAT_EQ(path->length, length);
    // The way turns half a unit beside the wall's end, at x = 6.5: 11.5 across and 4.5 along on
    // either side, plus 1 past the wall's thickness, about 25.7 in all.
    EXPECT_NEAR(length, 2 * std::hypot(11.5f, 4.5f) + 1, 1);
}

TEST_F(Yard, PathsEndAsNearAsOneCanWalk) {
    addBlock({30, -0.5f, 0}, {4, 1, 4});  // an island
    navigation::rebuild();
    const auto path = findPath({5, 0, -5}, {30, 0, 0});
    ASSERT_TRUE(path && !path->failed);
    // The floor ends at x = 10, so the path stops a little before its rim. Out of reach isn't the
    // same as failed.
    EXPECT_NEAR(path->points.back().x, 9.6f, 0.5f);
    // The island lies 3 below the first point and 8 below the second, and the search reaches 5.
    EXPECT_NEAR(navigation::nearestPoint({30, 3, 0}, 5)->y, 0, 0.15f);
    EXPECT_FALSE(navigation::nearestPoint({30, 8, 0}, 5));
}

TEST_F(Yard, WhoIsOffGetsAFailedPathAndWhoIsGoneNone) {
    walker->setEnabled(false);
    const auto path = findPath({-5, 0, -5}, {-5, 0, 5});
    ASSERT_TRUE(path);
    EXPECT_TRUE(path->failed);
    EXPECT_TRUE(path->points.empty());

    int answers = 0;
    navigation::findPath(*walker, {}, {5, 0, 5}, [&](const NavPath&) { ++answers; });
    // The question is still open here, and its callback must not run for a walker that is gone.
    walker->object().destroyNow();
    world.steps(2);
    EXPECT_EQ(answers, 0);
}

TEST_F(Yard, CutsCloseAndOpenTheGround) {
    SceneObject& block = addBlock({8, 1, 0}, {4, 2, 1});  // fills the gap
    block.add<NavMeshCut>();
    navigation::rebuild();
    const Vec3 from(0, 0, -5), to(0, 0, 5);
    // Each entry opens or closes the same gap by other means. The last one lifts the block to y =
    // 5, high above the ground.
    void (*const ways[])(SceneObject&, bool) = {
        [](SceneObject& block, bool on) { block.get<NavMeshCut>()->setEnabled(on); },
        [](SceneObject& block, bool on) { block.get<Collider>()->setEnabled(on); },
        [](SceneObject& block, bool on) { block.get<Collider>()->isTrigger = !on; },
        [](SceneObject& block, bool on) { block.setOn(on); },
        [](SceneObject& block, bool on) {
            block.setPosition({8, on ? 1.0f : 5.0f, 0});
        },
    };
    for (const auto& close : ways)
        for (bool closed : {true, false, true}) {
            close(block, closed);
            const auto path = findPath(from, to);
            ASSERT_TRUE(path && !path->failed);
            // A blocked path ends before the wall, more than 5 from its target. The index in the
            // message works because close refers to the array's element itself.
            EXPECT_EQ(distance(path->points.back(), to) > 3, closed) << &close - ways;
        }
    block.destroy();
    world.steps(1);
    EXPECT_LT(distance(findPath(from, to)->points.back(), to), 0.3f);
}

TEST_F(NavigationTest, GroundComesWithTheScene) {
    EXPECT_TRUE(findPath({0, 0, 0}, {5, 0, 0})->failed);
    world.open("walkable");
    // Opening a scene replaces the old one, so the walker is made anew.
    walker = &world.make<Walker>();
    EXPECT_FALSE(findPath({0, 0, 0}, {5, 0, 0})->failed);
    navigation::clear();
    EXPECT_TRUE(findPath({0, 0, 0}, {5, 0, 0})->failed);
}

TEST_F(NavigationTest, ACrowdIsAnsweredInTime) {
    buildMaze();
    navigation::rebuild();
    world.steps(1);
    int found = 0;
    const auto ask = [&](int count) {
        for (int i = 0; i < count; ++i)
            navigation::findPath(*walker, {2, 0, 2}, {float(i % 100), 0, 98},
                                 [&](const NavPath& path) { found += !path.failed; });
    };
    ask(50);
    world.steps(1);
    EXPECT_EQ(found, 50);
    // Leaves 40 answers for each of the 5 steps. All questions come from one walker, so a newer
    // one must not push out an older one.
    ask(200);
    world.steps(5);
    EXPECT_EQ(found, 250);
}

}  // namespace
