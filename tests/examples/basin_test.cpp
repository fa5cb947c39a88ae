#include "game/examples/basin.h"

#include <gtest/gtest.h>

#include "engine/physics/physics.h"
#include "tests/support/test_world.h"

TEST(Basin, CountsWhatFallsIn) {
    TestWorld world;
    world.add<Physics>();
    world.open("examples/basin");
    world.steps(140);
    EXPECT_EQ(world.find("Basin")->get<Basin>()->caught, 4);
}
