// The frame: what runs when, routines, and references that outlive their things.

#include <gtest/gtest.h>

#include <unordered_map>

#include "tests/support/test_world.h"

namespace {

using Lines = std::vector<std::string>;

// Counts what the engine calls on it. The tests compare these counts and times with the seconds
// they let pass.
class Watch : public Component {
public:
    int steps = 0, frames = 0, starts = 0;
    float lastStepTime = 0, lastFrameTime = 0;
    std::vector<float> stepsAt;
    void onStart() override { ++starts; }
    void onStep() override {
        ++steps;
        // The same call gives the fixed length of a step in here, 0.02, and the scaled length of
        // the whole frame in onFrame.
        lastStepTime = Clock::frameTime();
        stepsAt.push_back(Clock::time());
    }
    void onFrame() override {
        ++frames;
        lastFrameTime = Clock::frameTime();
    }
};
COMPONENT(Watch, Component)

TEST(Time, StepsFollowScaledTimeAndFramesAlwaysRun) {
    TestWorld world;
    Watch& watch = world.make<Watch>();
    world.frames(10, 0.1);
    // Ten frames of 0.1 make one second, which holds 50 steps of 0.02.
    EXPECT_EQ(watch.steps, 50);
    EXPECT_FLOAT_EQ(watch.lastStepTime, 0.02f);
    EXPECT_FLOAT_EQ(watch.lastFrameTime, 0.1f);

    Clock::setTimeScale(0.5f);
    world.frames(10, 0.1);
    // At half speed the same second counts as 0.5, so 25 steps are added to the 50.
    EXPECT_EQ(watch.steps, 75);

    Clock::setTimeScale(0);
    const float unscaled = Clock::unscaledTime();
    world.frames(10, 0.1);
    EXPECT_EQ(watch.steps, 75);
    EXPECT_EQ(watch.frames, 30);
    // With time at a stop onFrame still ran in all 30 frames, but sees a length of exactly 0.
    EXPECT_EQ(watch.lastFrameTime, 0);
    EXPECT_FLOAT_EQ(Clock::unscaledTime() - unscaled, 1);
}

TEST(Time, ASlowFrameSlowsTheGame) {
    TestWorld world;
    Watch& watch = world.make<Watch>();
    world.frame(10);
    // 0.333 / 0.02 = 16.7, so 16 whole steps, where the full ten seconds would take 500.
    EXPECT_EQ(watch.steps, 16);  // a third of a second
}

// Stops time from inside a step, while the frame still has steps to come.
class Stopper : public Component {
public:
    void onStep() override { Clock::setTimeScale(0); }
};
COMPONENT(Stopper, Component)

TEST(Time, WhatIsLeftOfAFrameInWhichTimeStopsNeverComes) {
    TestWorld world;
    Watch& watch = world.make<Watch>();
    Stopper& stopper = world.make<Stopper>();
    world.frame(0.2);
    // 0.2 seconds hold ten steps. The first one stops time, so the other nine must not run.
    EXPECT_EQ(watch.steps, 1);
    stopper.setEnabled(false);
    Clock::setTimeScale(1);
    world.frame(0.02);
    // The new frame is worth one step, which makes two, with one to spare for a remainder. Nine
    // steps made up for would go far beyond.
    EXPECT_LE(watch.steps, 3);
}

TEST(Time, NoTimeScaleHangsTheGame) {
    TestWorld world;
    Watch& watch = world.make<Watch>();
    // Taken as it is, 1e30 would ask for about 1e30 steps in one frame, and the endless values and
    // NAN give no usable count at all.
    for (const float scale : {1e30f, INFINITY, -INFINITY, NAN}) {
        Clock::setTimeScale(scale);
        world.frame(0.02);
    }
    EXPECT_LT(watch.steps, 1000);
}

TEST(Time, EachStepOfAFrameHasItsOwn) {
    TestWorld world;
    Watch& watch = world.make<Watch>();
    world.frame(0.07);
    // Three whole steps fit into 0.07. Each sees the time of its own end, and the 0.01 left over
    // shows only in the time after the frame.
    EXPECT_EQ(watch.stepsAt, (std::vector{0.02f, 0.04f, 0.06f}));
    EXPECT_FLOAT_EQ(Clock::time(), 0.07f);
}

/// Copies a thing in its own step and looks when the copy starts.
class Copier : public Component {
public:
    Ref<SceneObject> original;
    int startsAtOnce = -1;
    void onStep() override {
        // -1 stands for "no copy yet", so a single copy is made however many steps follow.
        if (startsAtOnce >= 0) return;
        // Read in the same statement as the spawn: a start inside the call would already show as
        // 1.
        startsAtOnce = spawn(original, Vec3(0))->get<Watch>()->starts;
    }
};
COMPONENT(Copier, Component, FIELDS(original))

TEST(Time, ACopyStartsBeforeItsFirstStepButNotInsideTheCall) {
    TestWorld world;
    Watch& watch = world.make<Watch>("Original");
    Copier& copier = world.make<Copier>("Copier", [&](Copier& c) { c.original = &watch.object(); });
    world.steps(1);
    EXPECT_EQ(copier.startsAtOnce, 0);
    // The copy bears the name of its original, and the test takes the last one found under it.
    const Watch* copy = world.findAll("Original").back()->get<Watch>();
    EXPECT_EQ(copy->starts, 1);
    // The step that made the copy doesn't reach it any more; its first is the next one.
    EXPECT_EQ(copy->steps, 0);
    world.steps(1);
    EXPECT_EQ(copy->steps, 1);
}

// Its routines write down how far they came, so a test can compare the order after each frame.
class Teller : public Component {
public:
    Lines told;
    bool go = false;

    Routine chapter() {
        told.push_back("chapter");
        co_await nextFrame();
        told.push_back("chapter ends");
    }
    Routine story() {
        told.push_back("begins");
        co_await until([this] { return go; });
        // Waits for the whole of the inner routine: "ends" can't be told before "chapter ends".
        co_await chapter();
        told.push_back("ends");
    }
    Routine failing() {
        co_await nextFrame();
        // Comes after a wait, so it is thrown during a later frame and not inside startRoutine.
        throw std::runtime_error("lost the thread");
    }
    Routine atOnce() { co_return; }
};
COMPONENT(Teller, Component)

TEST(Routines, RunToTheirFirstWaitAtOnceAndThenOnceAFrame) {
    TestWorld world;
    Teller& teller = world.make<Teller>();
    const RoutineHandle story = teller.startRoutine(teller.story());
    EXPECT_EQ(teller.told, Lines{"begins"});
    EXPECT_TRUE(teller.startRoutine(teller.atOnce()).isFinished());
    // Routines wait for frames and not for game time, so they go on while time stands still.
    Clock::setTimeScale(0);
    world.frame(0.1);
    teller.go = true;
    world.frame(0.1);
    // One frame carries the story past its condition and into the chapter, up to the wait in
    // there.
    EXPECT_EQ(teller.told, (Lines{"begins", "chapter"}));
    EXPECT_FALSE(story.isFinished());
    world.frame(0.1);
    // The end of the chapter and the rest of the story fall into the same frame.
    EXPECT_EQ(teller.told.back(), "ends");
    EXPECT_TRUE(story.isFinished());
}

class Beginner : public Component {
public:
    int frame = 0, wentOnIn = 0;
    Routine begin() {
        frame = Clock::frameCount();
        co_await nextFrame();
        wentOnIn = Clock::frameCount();
    }
    void onFrame() override {
        // Starts the routine in the middle of a frame, where a careless wait could end within that
        // same frame. The zero in frame keeps it from being started again.
        if (frame == 0) startRoutine(begin());
    }
};
COMPONENT(Beginner, Component)

TEST(Routines, TheNextFrameIsNeverTheSameOne) {
    TestWorld world;
    const Beginner& beginner = world.make<Beginner>();
    world.frames(3);
    EXPECT_EQ(beginner.wentOnIn, beginner.frame + 1);
}

TEST(Routines, EndWithTheirOwnerAndFailAlone) {
    TestWorld world;
    Teller& doomed = world.make<Teller>("Doomed");
    const RoutineHandle story = doomed.startRoutine(doomed.story());
    Teller& clumsy = world.make<Teller>("Clumsy");
    const RoutineHandle failing = clumsy.startRoutine(clumsy.failing());
    // The story still waits for go, which nobody sets, so only the end of its owner can finish it.
    doomed.object().destroy();
    world.frames(2);
    EXPECT_TRUE(story.isFinished());
    EXPECT_TRUE(failing.isFinished());
    // A component whose routine failed can still start others.
    RoutineHandle stopped = clumsy.startRoutine(clumsy.story());
    stopped.stop();
    EXPECT_TRUE(stopped.isFinished());
    // One line with object, component and message. Neither the destroyed owner nor the stopped
    // routine adds an error.
    EXPECT_EQ(world.log.errors(), Lines{"Clumsy (Teller): lost the thread"});
}

TEST(References, TellWhatIsGoneAlsoAsKeys) {
    TestWorld world;
    // RefKey serves twice, as the hash and as the comparison.
    std::unordered_map<Ref<Watch>, int, RefKey, RefKey> table;
    std::vector<Ref<Watch>> all;
    for (int i = 0; i < 3000; ++i) {
        all.push_back(&world.make<Watch>());
        table[all.back()] = i;
        // Gone at once, so the table fills with keys whose things no longer exist. If dead
        // references counted as equal, it would end with fewer than 3000 entries.
        all.back()->object().destroyNow();
    }
    EXPECT_EQ(table.size(), 3000u);
    for (const Ref<Watch>& one : all) EXPECT_FALSE(one);
    EXPECT_EQ(table.at(all[1234]), 1234);
    // Reaching through a dead reference throws instead of touching memory that is no longer the
    // thing's.
    EXPECT_THROW(all[0]->steps++, std::runtime_error);
}

TEST(Objects, ReparentingKeepsThePlaceUnderAScaledParent) {
    TestWorld world;
    SceneObject& parent = createObject("Parent");
    parent.setPose({1, 2, 3}, fromEuler({0, 90, 0}));
    parent.setLocalScale({2, 2, 2});
    SceneObject& child = createObject("Child");
    child.setPose({5, 0, 0}, fromEuler({0, 30, 0}));
    child.setParent(&parent);
    EXPECT_LT(distance(child.position(), {5, 0, 0}), 1e-4f);
    EXPECT_LT(angleBetween(child.rotation(), fromEuler({0, 30, 0})), 0.1f);
    // The child keeps its size in the world, so under a parent of scale 2 its own scale has to
    // become 0.5.
    EXPECT_LT(distance(child.worldScale(), Vec3(1)), 1e-4f);
    parent.setPosition({2, 2, 3});
    // The parent moves by 1 along x and the child by the same 1, not by 2: the scale applies to
    // its offset, not to the parent's movement.
    EXPECT_LT(distance(child.position(), {6, 0, 0}), 1e-4f);
}

TEST(Objects, TurningLeavesTheirScaleExactlyAsItIs) {
    TestWorld world;
    SceneObject& parent = createObject("Parent");
    parent.setLocalScale({2, 2, 2});
    SceneObject& child = createObject("Child", &parent);
    child.setLocalScale({0.7f, 1, 3});
    for (int i = 0; i < 50; ++i) {
        parent.setRotation(fromEuler({0, float(i) * 7.3f, 0}));
        child.setLocalRotation(fromEuler({float(i) * 3.1f, 0, 0}));
        // Compared without tolerance, since a scale worked out again from turned axes would drift
        // by rounding.
        ASSERT_EQ(child.worldScale(), Vec3(0.7f, 1, 3) * 2.0f);
    }
}

TEST(Objects, BelowWhatIsScaledToNothingKeepTheirPlaceForLater) {
    TestWorld world;
    SceneObject& parent = createObject("Parent");
    parent.setPose({1, 2, 3}, fromEuler({10, 50, 30}));
    // Along x and z no local place can be found by dividing by the parent's scale, as that would
    // divide by zero.
    parent.setLocalScale({0, 1, 0});
    SceneObject& child = createObject("Child");
    child.setPosition({5, 4, 0});
    child.setParent(&parent);
    // Once the scale is back at 1, the child must stand where it stood before it got this parent.
    parent.setLocalScale(Vec3(1));
    EXPECT_LT(distance(child.position(), {5, 4, 0}), 1e-4f);
}

}  // namespace
