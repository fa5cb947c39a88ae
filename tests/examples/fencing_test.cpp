/*
 * Lets the fencer strike once and checks that the blow counts exactly once. Animation, physics and
 * input run together here: the key starts the attack, and the fencer counts hits and salutes while
 * the steps go by.
 */
#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "engine/physics/physics.h"
#include "game/examples/fencer.h"
#include "tests/support/test_world.h"

TEST(Fencing, ABlowLandsWhileItsClipSaysSo) {
    TestWorld world;
    world.add<Input>();
    world.add<Physics>();
    world.add<Animation>();
    ScriptedInput hands;
    world.open("examples/fencing");
    const SceneObject& object = *world.find("Fencer");
    const Fencer& fencer = *object.get<Fencer>();
    world.steps(25);
    // Standing there without an attack must not count as a hit.
    EXPECT_EQ(fencer.hits, 0);
    hands.tap(Key::space);
    world.steps(50);
    EXPECT_EQ(fencer.hits, 1);
    EXPECT_EQ(fencer.salutes, 1);

    const SceneObject& head = *object.child("Hips/Spine/Head");
    EXPECT_LT(angleBetween(head.forward(), world.find("Bird")->position() - head.position()), 1);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}
