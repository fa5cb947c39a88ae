/*
 * Plays the examples with a moving character for many steps and watches his position after each of
 * them. The fixture supplies physics and input, and push sets the stick anew before every step it
 * runs. One test looks for the worst values of a long random run, the other compares the
 * character's place with that of the lift he stands on.
 */
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/input_camera/buttons.h"
#include "tests/support/test_world.h"

namespace {

class Character : public testing::Test {
protected:
    Character() {
        world.add<Physics>();
        world.add<Input>();
    }
    void push(Vec2 stick) {
        Buttons::OverrideAxis(stick);
        world.steps(1);
    }
    TestWorld world;
    ScriptedInput hands;
};

/// Runs, rolls, falls and dives in all directions: he must never leave the yard, nor stand in a wall
/// or in the floor.
TEST_F(Character, NeverLeavesTheYard) {
    world.open("examples/sparring_yard");
    SceneObject& hero = *spawn(templates::find("runner"), Vec3(0, 0, -2));
    float lowest = 0, farthest = 0, fastest = 0;
    for (int move = 0; move < 1500; ++move) {
        const Vec3 way = direction(chance().range(0.0f, 360.0f));
        // Every third time he is dropped, and may dive.
        if (move % 3 == 0)
            hero.setPosition(hero.position() + axis::up * chance().range(1.0f, 5.0f));
        for (int i = 0; i < 20; ++i) {
            // Every sixth move is dropped as well as dodging, so the dodge comes while he is in
            // the air.
            if (i == 2 && move % 2 == 0) hands.tap("Dodge");
            const Vec3 before = hero.position();
            push({way.x, way.z});
            fastest = std::max(fastest, distance(before, hero.position()) / Clock::stepTime);
            lowest = std::min(lowest, hero.position().y);
            // Measures how far he is beyond the limits, 7.6 to the sides and 5.6 to the front and
            // back. At x = 7.7 that is 0.1; inside it is negative and the 0 from the start stays.
            farthest = std::max(
                {farthest, std::abs(hero.position().x) - 7.6f, std::abs(hero.position().z) - 5.6f});
        }
    }
    EXPECT_GT(lowest, -0.15f);
    EXPECT_LT(farthest, 0.15f);
    // Makes sure that the run contained really fast movement, without which the limits would prove
    // little. The lifting above happens before the position is noted, so it doesn't count as
    // speed.
    EXPECT_GT(fastest, 60);
}

TEST_F(Character, RidesTheLiftOutOfThePit) {
    world.open("examples/lift");
    SceneObject &hero = *world.find("Runner"), &lift = *world.find("Lift");
    hero.setPosition({-1.5f, -1, 0});
    // He needs a moment to come to rest before his place on the lift is taken as the measure.
    world.steps(10);
    const Vec3 place = hero.position() - lift.position();
    for (int i = 0; i < 390; ++i) {
        world.steps(1);
        EXPECT_LT(distance(hero.position() - lift.position(), place), 0.1f) << "step " << i;
    }
    EXPECT_GT(place.y, 0);
}

}  // namespace
