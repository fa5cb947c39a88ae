/*
 * Pins down when the hooks of a component run and in which order, and what switching, destroying,
 * sending messages and copying do to them. Diarist writes a line into the global diary from each
 * hook, with its object's name in front. A test lets something happen, takes the diary, which
 * empties it, and compares the lines gathered since the last time.
 */
#include <gtest/gtest.h>

#include "tests/support/test_world.h"

namespace {

std::vector<std::string> diary;

/// Writes down which of its hooks run.
class Diarist : public Component {
public:
    Ref<Diarist> friendOfMine;
    bool destroysItselfInStep = false;
    // Read in onCreate, so it has to be set in the callback given to add(); setting it on the
    // finished component comes too late.
    bool startsSwitchedOff = false;

    void onCreate() override {
        note("create");
        if (startsSwitchedOff) setEnabled(false);
    }
    void onEnable() override { note("enable"); }
    void onStart() override { note("start"); }
    void onStep() override {
        note("step");
        if (destroysItselfInStep) {
            object().destroy();
            // The second call must change nothing: the hooks for disabling and destroying still
            // run once.
            object().destroy();
        }
    }
    void onFrame() override { note("frame"); }
    void onLateFrame() override { note("late"); }
    void onDisable() override { note("disable"); }
    void onDestroy() override { note("destroy"); }
    void onApplicationStart() override { note("application starts"); }
    void onFocus(bool gained) override { note(gained ? "focus" : "no focus"); }
    void onQuit() override { note("quit"); }
    void Greet(int times) { note(text::join("greeted ", times)); }
    void Fail() { throw std::runtime_error("oh no"); }

    void note(std::string_view what) { diary.push_back(text::join(object().name, ' ', what)); }
};
COMPONENT(Diarist, Component, FIELDS(friendOfMine, destroysItselfInStep) CALLS(Greet, Fail))

using Lines = std::vector<std::string>;

// Hands over the lines and leaves an empty diary, so the next comparison sees only what came after
// this one.
Lines takeDiary() { return std::exchange(diary, {}); }

TEST(Life, HooksRunInTheirOrder) {
    diary.clear();
    TestWorld world;
    SceneObject& object = world.make<Diarist>("A").object();
    EXPECT_EQ(takeDiary(), (Lines{"A create", "A enable"}));
    // The start hook waits for the first step, while creation and enabling already ran inside
    // make().
    world.steps(1);
    EXPECT_EQ(takeDiary(), (Lines{"A start", "A step", "A frame", "A late"}));
    object.setOn(false);
    // Switching off what is off already is no second event: the diary below has a single "A
    // disable". Nor does the start hook run again after switching on.
    object.setOn(false);
    world.steps(1);
    object.setOn(true);
    world.steps(1);
    EXPECT_EQ(takeDiary(), (Lines{"A disable", "A enable", "A step", "A frame", "A late"}));
    object.get<Diarist>()->destroysItselfInStep = true;
    // A reference that notices the end of its target. Destroying waits for the end of the frame,
    // so "frame" and "late" still come after the step that asked for it.
    const Ref<Diarist> seen = object.get<Diarist>();
    world.steps(1);
    EXPECT_EQ(takeDiary(), (Lines{"A step", "A frame", "A late", "A disable", "A destroy"}));
    EXPECT_FALSE(seen);
}

TEST(Life, WhoEndsInAStepTakesNoOtherInALongFrame) {
    diary.clear();
    TestWorld world;
    world.make<Diarist>("A").destroysItselfInStep = true;
    // The object lives on until the frame ends, so the steps that are left in a long frame have to
    // pass over it themselves.
    world.frame(0.06);
    EXPECT_EQ(std::ranges::count(takeDiary(), "A step"), 1);
}

TEST(Life, SwitchesWorkWithinTheCallAndStartsWaitForAllOfThem) {
    diary.clear();
    TestWorld world;
    SceneObject& parent = createObject("Parent");
    Diarist& diarist =
        createObject("A", &parent).add<Diarist>([](Diarist& d) { d.setEnabled(false); });
    parent.setOn(false);
    // The component is on now, but its parent is off, and a component is enabled only when all
    // switches above it are on too.
    diarist.setEnabled(true);
    world.steps(1);
    EXPECT_EQ(takeDiary(), Lines{"A create"});
    parent.setOn(true);
    EXPECT_EQ(takeDiary(), Lines{"A enable"});
    // Off again before a step came: enabled and disabled without a start. The start hook is still
    // owed and comes with the first step that finds everything on.
    parent.setOn(false);
    EXPECT_EQ(takeDiary(), Lines{"A disable"});
    // A parent that is off leaves the switches below it alone, so switching it on again restores
    // what was there.
    EXPECT_TRUE(diarist.object().isOn() && diarist.isEnabled());
    world.steps(1);
    EXPECT_EQ(takeDiary(), Lines{});
    parent.setOn(true);
    world.steps(1);
    EXPECT_EQ(takeDiary(), (Lines{"A enable", "A start", "A step", "A frame", "A late"}));
}

TEST(Life, NobodyIsEnabledWhoSwitchedHimselfOffOrIsBeingDestroyed) {
    diary.clear();
    TestWorld world;
    createObject("A").add<Diarist>([](Diarist& d) { d.startsSwitchedOff = true; });
    EXPECT_EQ(takeDiary(), Lines{"A create"});
    SceneObject& dying = createObject("B");
    dying.setOn(false);
    dying.add<Diarist>();
    // Throws away whatever adding wrote, since only what follows destroy() matters here.
    takeDiary();
    dying.destroy();
    // Switching on an object that is waiting for its end must not enable its components once more.
    dying.setOn(true);
    EXPECT_EQ(takeDiary(), Lines{});
}

TEST(Life, WhatConcernsTheWholeProgramIsTold) {
    TestWorld world;
    world.make<Diarist>("A");
    world.steps(1);
    diary.clear();
    world.runHook(Hook::applicationStart);
    world.runHook(Hook::focus, false);
    world.runHook(Hook::focus, true);
    world.runHook(Hook::quit);
    EXPECT_EQ(takeDiary(), (Lines{"A application starts", "A no focus", "A focus", "A quit"}));
}

TEST(Life, OrderStaysTheSameWhenSomeoneIsSwitchedOffAndOn) {
    TestWorld world;
    for (const char* name : {"A", "B", "C"}) world.make<Diarist>(name);
    world.steps(1);
    // A misses one step. If switching on put it at the end of the line, the next steps would read
    // B, C, A.
    world.find("A")->setOn(false);
    world.steps(1);
    world.find("A")->setOn(true);
    diary.clear();
    world.steps(1);
    // All steps come before the first frame hook, so the first three lines are the steps.
    EXPECT_EQ(Lines(diary.begin(), diary.begin() + 3), (Lines{"A step", "B step", "C step"}));
}

TEST(Life, MessagesAndFailuresInThem) {
    diary.clear();
    TestWorld world;
    SceneObject& object = world.make<Diarist>("A").object();
    takeDiary();
    // The result is the number of components that took the message. The float 2.0 is turned into
    // the int that Greet wants.
    EXPECT_EQ(object.send("Greet", 2.0f), 1);
    EXPECT_EQ(object.send("Nothing"), 0);
    EXPECT_EQ(takeDiary(), Lines{"A greeted 2"});
    object.send("Fail", 3);  // which it doesn't want
    // A text can't become a number, so Greet isn't called and the log says why.
    object.send("Greet", std::string("you"));
    // Without Receiver::required a message that nobody answers is no error, as with "Nothing"
    // further up.
    object.send("Nothing", {}, Receiver::required);
    EXPECT_EQ(world.log.errors(),
              (Lines{"A (Diarist): Fail: oh no",
                     "A (Diarist): Greet: called with an argument of another kind",
                     "A: nothing here answers to \"Nothing\""}));
}

TEST(Life, CopiesPointIntoThemselves) {
    TestWorld world;
    Diarist& original = world.make<Diarist>("A");
    SceneObject& below = createObject("Below", &original.object());
    // The reference leads from the copied object into its own child. In the copy it has to lead to
    // the copied child and not back to the original.
    original.friendOfMine = &below.add<Diarist>();
    const Ref<SceneObject> copy = spawn(Ref(&original.object()), Vec3(1, 2, 3));
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->get<Diarist>()->friendOfMine, copy->child("Below")->get<Diarist>());
    EXPECT_EQ(copy->position(), Vec3(1, 2, 3));

    // Also below itself, and only once.
    const Ref<SceneObject> inner = spawn(copy, copy->child("Below"));
    // The copy is put below a part of what is being copied. What was there before counts, so the
    // inner "Below" is empty and the copy doesn't contain itself.
    EXPECT_EQ(inner->child("Below")->children().size(), 0);
}

TEST(Life, NewChildrenStandWhereTheirParentDoes) {
    TestWorld world;
    SceneObject& parent = createObject("Parent");
    parent.setPosition({1, 2, 3});
    // Equal world places mean that a new child starts without an offset of its own, not at the
    // world's origin.
    EXPECT_EQ(createObject("Child", &parent).position(), Vec3(1, 2, 3));
}

}  // namespace
