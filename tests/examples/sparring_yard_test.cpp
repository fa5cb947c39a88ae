/*
 * Lets a figure walk through the sparring yard, strike at straw dummies and look at a wandering
 * light. The fixture opens the scene with all its systems, and its small helpers look the figure
 * up again at each call. Every test ends with the check in the destructor that nothing was logged
 * as an error.
 */
#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/data/data_folder.h"
#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "game/examples/fencer.h"
#include "game/examples/straw_dummy.h"
#include "game/examples/walker.h"
#include "tests/support/test_world.h"

namespace {

class SparringYard : public testing::Test {
protected:
    SparringYard() {
        // Comes before the systems and the scene, so that whatever they store or load stays in the
        // temporary folder. The folder is declared before the world and therefore outlives it.
        data::setFolder(folder.path);
        world.add<Physics>();
        world.add<Navigation>();
        world.add<Animation>();
        world.add<Input>();
        world.open("examples/sparring_yard");
    }
    ~SparringYard() override { EXPECT_EQ(world.log.errors(), std::vector<std::string>{}); }

    // Steps until the walker has arrived so many times in all, and looks after each step whether
    // he touches a wall or a dummy. The limit of 1000 steps ends the loop if he is stuck. A failed
    // assertion leaves only this helper; the calling test goes on.
    void walkTo(int stop) {
        constexpr int patience = 1000;
        for (int i = 0; i < patience && walker().arrivals < stop; ++i) {
            world.steps(1);
            std::array<physics::Hit, 1> touched;
            ASSERT_EQ(physics::sphereOverlap(figure().position() + Vec3(0, 0.6f, 0), 0.2f, touched,
                                             LayerMask::of({"World", "Enemy"})),
                      0u)
                << "walks into " << touched[0].collider->object().path();
        }
        ASSERT_EQ(walker().arrivals, stop);
    }

    SceneObject& figure() { return *world.find("Fencer"); }
    Walker& walker() { return *figure().get<Walker>(); }
    Fencer& fencer() { return *figure().get<Fencer>(); }
    int blowsOn(std::string_view dummy) { return world.find(dummy)->get<StrawDummy>()->blows; }

    TemporaryFolder folder;
    TestWorld world;
    ScriptedInput hands;
};

TEST_F(SparringYard, ABlowLandsOnceAndOnlyWhereSomethingStands) {
    world.steps(50);
    hands.tap("Attack");
    world.steps(50);
    EXPECT_EQ(fencer().hits, 0) << "into the air, on the way";

    walkTo(1);
    // The total is compared after each blow, so one that counted twice would show at once, as 2
    // instead of 1.
    for (int blow = 1; blow <= 2; ++blow) {
        world.steps(25);
        hands.tap("Attack");
        world.steps(30);
        EXPECT_EQ(blowsOn("Left"), blow);
    }
    walkTo(2);
    EXPECT_EQ(blowsOn("Left"), 2);
}

TEST_F(SparringYard, TheLightIsWatchedAndGreeted) {
    const SceneObject &head = *figure().child("Hips/Spine/Head"), &light = *world.find("Wisp");
    int watched = 0;
    for (int i = 0; i < 450; ++i) {
        world.steps(1);
        const Vec3 towards = light.position() - head.position();
        // Adds 1 for each step in which the head points less than 10 degrees away from the light.
        watched += angleBetween(head.forward(), towards) < 10;
    }
    EXPECT_GT(watched, 150) << "whenever it isn't behind";
    EXPECT_EQ(fencer().salutes, 1);
}

}  // namespace
