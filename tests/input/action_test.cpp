/*
 * Plays keys, mouse buttons, sticks and triggers through a scripted pair of hands and checks what
 * a set of named actions makes of them. What the hands do waits until a step samples it, or a
 * frame while time stands still, so the tests script first, then advance the world, then read the
 * actions. Later tests let an action listen for a new binding and store bindings as text.
 */
#include "engine/input/action.h"

#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "tests/support/test_world.h"

namespace {

struct Controls : ActionSet {
    InputAction left{*this, "Left", {PadControl::leftStickLeft, Key::a}};
    InputAction right{*this, "Right", {PadControl::leftStickRight, Key::d}};
    InputAction down{*this, "Down", {PadControl::leftStickDown, Key::s}};
    InputAction up{*this, "Up", {PadControl::leftStickUp, Key::w}};
    // The order matters to the tests: reset() has to bring space back to the front.
    InputAction jump{*this, "Jump", {Key::space, Key::c, PadControl::action1}};
    InputAction fire{*this, "Fire", {PadControl::rightTrigger, MouseButton::right}};
    // Members are initialised in the order of their declaration, so this has to stay below the
    // four actions it is built from.
    TwoAxisAction move{left, right, down, up};
};

class Actions : public testing::Test {
protected:
    // The members are complete by now, so Input joins the world after the controls have been
    // built.
    Actions() { world.add<Input>(); }

    /// "|" for each step in which the action is pressed, "." for the others.
    std::string steps(const InputAction& action, int count) {
        std::string seen;
        for (int i = 0; i < count; ++i) {
            world.steps(1);
            seen += action.isPressed() ? '|' : '.';
        }
        return seen;
    }

    TestWorld world;
    Controls controls;
    ScriptedInput hands;
};

TEST_F(Actions, SeeEveryTapOnce) {
    hands.tap(Key::space);
    EXPECT_EQ(steps(controls.jump, 4), "|...");

    hands.tap(Key::space);
    // Two presses need a release between them to stay two: the tap takes the first step, its
    // release the second, and the held key shows from the third on.
    hands.press(Key::space);
    EXPECT_EQ(steps(controls.jump, 4), "|.||") << "a tap and a press in one step stay two";
    hands.release(Key::space);
    hands.press(Key::space);
    EXPECT_EQ(steps(controls.jump, 3), ".||") << "letting go for a moment counts";
    hands.release(Key::space);
    EXPECT_EQ(steps(controls.jump, 1), ".");

    // Changes are spread over steps, but fifty taps must not keep the action flickering for a
    // hundred steps. One press shows and nothing follows.
    for (int i = 0; i < 50; ++i) hands.tap(Key::space);
    EXPECT_EQ(steps(controls.jump, 6), "|.....") << "a flood of taps doesn't go on afterwards";
}

TEST(Hands, LetGoOfEverythingAlsoWhenTheWorldIsGone) {
    // Declared before the world and so destroyed after it, the other way round than in the
    // fixture, while a finger and a key are still down.
    ScriptedInput hands;
    TestWorld world;
    world.add<Input>();
    hands.touch(1, {10, 10});
    hands.press(Key::space);
}

TEST_F(Actions, ChangeWithStepsAndWithFramesWhileTimeStandsStill) {
    hands.tap("Jump");
    // Shorter than a step of 0.02 seconds, so no step runs and the tap has to wait for the next
    // frame.
    world.frame(0.001);
    EXPECT_FALSE(controls.jump.isPressed()) << "no step, no sample";
    world.frame(0.02);
    EXPECT_TRUE(controls.jump.isPressed());

    // No steps come at this time scale, yet a menu in a paused game needs its input, so from here
    // on each frame takes a sample.
    Clock::setTimeScale(0);
    world.frame(0.001);
    EXPECT_FALSE(controls.jump.isPressed());
    hands.tap("Jump");
    world.frame(0.001);
    EXPECT_TRUE(controls.jump.isPressed());
    world.frame(0.001);
    EXPECT_FALSE(controls.jump.isPressed());
}

TEST_F(Actions, FollowSticksAndTriggers) {
    // Small values on both axes lie within the dead zone and have to give exactly zero.
    hands.setStick(Stick::left, {0.1f, -0.1f});
    world.steps(1);
    EXPECT_EQ(controls.move.value(), Vec2(0)) << "a worn stick doesn't move anybody";
    hands.setStick(Stick::left, {0.8f, -0.6f});
    world.steps(1);
    EXPECT_NEAR(controls.move.value().x, 0.8f, 1e-5f);
    EXPECT_NEAR(controls.move.value().y, -0.6f, 1e-5f);
    // Unlike a key, a stick doesn't queue its changes. The next step has to show where it is then,
    // not the rest it passed through.
    hands.setStick(Stick::left, {0, 0});
    hands.setStick(Stick::left, {0.8f, -0.6f});
    world.steps(1);
    EXPECT_NEAR(controls.move.value().x, 0.8f, 1e-5f) << "through its rest between two steps";
    hands.setStick(Stick::left, {0, 0});
    world.steps(2);
    hands.press("key D");
    hands.press("key W");
    world.steps(1);
    // Two keys give 1 on both axes; the diagonal isn't shortened to length 1.
    EXPECT_EQ(controls.move.value(), Vec2(1));

    // A trembling finger.
    InputDevice& pad = *input::padInUse();
    std::string seen;
    // Pressing takes a stronger pull than holding: 0.52 presses, 0.48 and 0.45 still hold, and 0.3
    // lets go. With a single threshold at 0.5 the action would flicker.
    for (float pull : {0.3f, 0.52f, 0.48f, 0.52f, 0.45f, 0.3f}) {
        pad.set(PadControl::rightTrigger, pull);
        seen += steps(controls.fire, 1);
    }
    EXPECT_EQ(seen, ".||||.");
}

TEST_F(Actions, KnowTheDeviceThatPressedThemLast) {
    const auto pressed = [&](Binding control) {
        hands.tap(control);
        // The second step lets the tap end, so that the next control starts from a released
        // action.
        world.steps(2);
        return std::pair(controls.jump.lastDeviceStyle(), controls.jump.lastDeviceClass());
    };
    EXPECT_EQ(pressed(PadControl::action1), std::pair(2, 3));
    // The name depends on the pad in use. Without one the same control is called "Action1", as the
    // test that pulls out the pad shows.
    EXPECT_EQ(Binding(PadControl::action1).name(), "A");
    EXPECT_EQ(pressed(Key::space), std::pair(0, 1));
    hands.tap(MouseButton::right);
    world.steps(1);
    EXPECT_EQ(controls.fire.lastDeviceClass(), 2);
}

TEST_F(Actions, APadThatOnlyLiesThereIsNotTheActiveDevice) {
    hands.tap(Key::space);
    world.steps(1);
    hands.plugInPad();
    world.steps(2);
    EXPECT_EQ(input::activeDevice()->deviceClass, DeviceClass::keyboard);
    hands.tap(PadControl::action1);
    world.steps(1);
    EXPECT_EQ(input::activeDevice()->deviceClass, DeviceClass::controller);
}

TEST_F(Actions, LetGoWhenThePadIsPulledOut) {
    hands.press(PadControl::action1);
    hands.setStick(Stick::left, {1, 0});
    world.steps(2);
    EXPECT_TRUE(controls.jump.isPressed());
    const Ref<InputDevice> pad = input::padInUse();
    hands.pullOutPad();
    // The reference goes empty at once, while the action needs the next step to notice.
    EXPECT_FALSE(pad);
    world.steps(1);
    EXPECT_FALSE(controls.jump.isPressed());
    EXPECT_EQ(controls.move.value(), Vec2(0));
    EXPECT_EQ(Binding(PadControl::action1).name(), "Action1");
}

// --- New bindings

TEST_F(Actions, TakeTheNextControlThatIsWantedAsTheirBinding) {
    std::string told;
    // Returning false turns the control down without ending the search, so escape leaves the
    // action listening.
    controls.onBindingFound = [&](InputAction&, Binding found) { return found != Key::escape; };
    controls.onBindingAdded = [&](InputAction& action, Binding added) {
        told += action.name + " " + added.name();
        hands.pullOutPad();  // whatever the game does when it hears of it
    };
    controls.listenOptions = {.padControls = false, .mouseButtons = false, .onePerSource = true};

    hands.press(Key::k);  // is down before, and no answer
    world.steps(1);
    // The argument is the binding that the answer replaces. K takes the place of C, and
    // onePerSource also removes space, the other key, while the pad's button stays.
    controls.jump.listen(Key::c);
    hands.tap(PadControl::action3);
    hands.tap(Key::escape);
    world.steps(2);
    EXPECT_TRUE(controls.jump.isListening());
    // A key that was held when listening began has to come up and go down again before it counts.
    hands.release(Key::k);
    hands.tap(Key::k);
    world.steps(3);
    EXPECT_EQ(told, "Jump K");
    EXPECT_FALSE(controls.isListening());
    EXPECT_EQ(controls.jump.bindings(), (std::vector<Binding>{Key::k, PadControl::action1}));

    controls.reset();
    EXPECT_EQ(controls.jump.bindings().front(), Key::space);
}

TEST_F(Actions, RefuseWhatIsTaken) {
    std::vector<Rejection> rejections;
    controls.onBindingRejected = [&](InputAction&, Binding, Rejection why) {
        rejections.push_back(why);
    };
    // A refused control ends the listening as well, and space, which was to be replaced, stays
    // bound.
    const auto listenAndPress = [&](Key key) {
        controls.jump.listen(Key::space);
        hands.tap(key);
        world.steps(2);
        EXPECT_FALSE(controls.isListening());
    };
    listenAndPress(Key::c);
    // C was refused because jump has it already. A belongs to left, which is a reason to refuse it
    // just while sharing within the set is off.
    controls.listenOptions.sharedInSet = false;
    listenAndPress(Key::a);
    EXPECT_EQ(rejections, (std::vector{Rejection::duplicateOnAction, Rejection::duplicateInSet}));
    EXPECT_TRUE(controls.jump.has(Key::space));
    controls.listenOptions.sharedInSet = true;
    listenAndPress(Key::a);
    EXPECT_TRUE(controls.jump.has(Key::a));
    EXPECT_TRUE(controls.left.has(Key::a));
}

TEST_F(Actions, WaitOnWhenAPaddleOrAKeyWithoutANumberIsPressed) {
    // The second round calls listen() while the action is still waiting from the first.
    for (const Binding unknown : {Binding(PadControl::none), Binding(Key::none)}) {
        controls.jump.listen(Key::space);
        hands.tap(unknown);
        world.steps(2);
        EXPECT_TRUE(controls.jump.isListening()) << "it couldn't be stored";
    }
}

TEST_F(Actions, KeepTheirBindingsAsText) {
    controls.jump.replace(Key::space, Key::keypadEnter);
    controls.fire.removeAll();
    controls.fire.add(MouseButton::fourth);
    const Key besideLeftShift = Key(100);  // on European keyboards
    controls.fire.add(besideLeftShift);
    // A key without a name is written with its number, which must survive the way through text
    // too.
    EXPECT_EQ(Binding(besideLeftShift).name(), "Key 100");
    const std::string stored = controls.save();

    Controls later;
    EXPECT_TRUE(later.load(stored));
    for (const InputAction* action : controls.actions())
        EXPECT_EQ(later.find(action->name)->bindings(), action->bindings()) << action->name;

    // Unknown keys and actions are skipped without failing the load. Jump keeps X, and fire, which
    // the text doesn't mention, keeps what it had.
    EXPECT_TRUE(later.load(R"({"Jump": ["key Nonsense", "key X"], "Swim": ["key Y"]})"));
    EXPECT_EQ(later.jump.bindings(), std::vector<Binding>{Key::x});
    EXPECT_TRUE(later.fire.has(MouseButton::fourth));
    for (const char* broken : {"", "[1]", "{\"Jump\": ", "AAEAAAD/"}) {
        // Empties the log so that the count below belongs to this text alone.
        world.log.forget();
        EXPECT_FALSE(later.load(broken)) << broken;
        EXPECT_EQ(world.log.errors().size(), 1u);
    }
    // A load that fails must leave the earlier bindings as they were.
    EXPECT_EQ(later.jump.bindings(), std::vector<Binding>{Key::x});
}

}  // namespace
