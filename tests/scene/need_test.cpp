/*
 * Checks need(), which a component calls at its start to name the references it can't work
 * without. An empty one that isn't a scene field is looked for on the object and below it; fields
 * that the scene should have set are only checked.
 */
#include <gtest/gtest.h>

#include "tests/support/test_world.h"

namespace {

class Lamp : public Component {};
COMPONENT(Lamp, Component)

class Guard : public Component {
public:
    Ref<Lamp> lamp;         // its own
    Ref<Lamp> signal;       // set by the scene
    Ref<SceneObject> post;  // set by the scene
    int steps = 0;

    void onStart() override { need(*this, lamp, signal, post); }
    void onStep() override { ++steps; }
};
COMPONENT(Guard, Component, FIELDS(signal, post))

TEST(Need, FindsAPartOnTheObjectOrBelowIt) {
    // The lamp sits on the guard's own object in the first round and on a child in the second.
    for (const bool isBelow : {false, true}) {
        TestWorld world;
        auto& guard = world.make<Guard>();
        Lamp& lamp = isBelow ? createObject("Hand", &guard.object()).add<Lamp>()
                             : guard.object().add<Lamp>();
        guard.signal = &world.make<Lamp>("Tower");
        guard.post = &guard.object();
        world.steps(1);
        EXPECT_EQ(guard.lamp, &lamp);
        // The field keeps the lamp it was given, although another is closer.
        EXPECT_NE(guard.signal, &lamp);
        EXPECT_EQ(guard.steps, 1);
        EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
    }
}

TEST(Need, WhoLacksSomethingStaysOffAndSaysSoOnce) {
    TestWorld world;
    auto& guard = world.make<Guard>("Gate");
    guard.object().add<Lamp>();  // doesn't stand in for the field
    // Three steps but one line in the log: the guard is disabled in its start hook, before its
    // first step.
    world.steps(3);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{"Gate (Guard): needs signal, post"});
    EXPECT_FALSE(guard.isEnabled());
    EXPECT_EQ(guard.steps, 0);
}

}  // namespace
