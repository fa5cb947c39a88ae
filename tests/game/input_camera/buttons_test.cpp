/*
 * Feeds scripted keys, mouse and pad into a world and checks what Buttons makes of them: taps and
 * holds, axes, names of controls, rebinding, saving and rumble. Input is set on hands first and
 * shows up only after a step or a frame has taken a sample. Much of Buttons is static, so the
 * fixture lifts a pause after each test, and restarts are played by destroying the object and
 * making another one over the same store.
 */
#include "game/input_camera/buttons.h"

#include <gtest/gtest.h>

#include "engine/data/preferences.h"
#include "engine/input/scripted_input.h"
#include "engine/render/camera.h"
#include "game/core/game_config.h"
#include "game/input_camera/controller_icons.h"
#include "game/input_camera/rumble_shake.h"
#include "tests/game/core/memory_store.h"

namespace {

class ButtonsTest : public testing::Test {
protected:
    // Input has to be in the world before Buttons is made, and the step in start lets it take its
    // first sample.
    ButtonsTest() {
        world.add<Input>();
        start();
    }
    // The pause is static and would outlive the test that set it, leaving the next one without
    // input.
    ~ButtonsTest() override { Buttons::PauseInput(false); }

    void start() {
        buttons = &world.make<Buttons>("Controls");
        world.steps(1);
    }
    /// As after closing the game and starting it again.
    void startAnew() {
        // The object is gone only after a step, and no new one may be made before that. The store
        // is kept, so what was saved is found again, but pointers got from the old buttons are no
        // longer good.
        buttons->object().destroy();
        world.steps(1);
        EXPECT_FALSE(Buttons::IsInitialised());
        start();
    }

    TestWorld world;
    MemoryStore store;
    // The scripted pad passes for one of a PlayStation 4, which is why its first action button is
    // called "Cross" below.
    ScriptedInput hands{DeviceStyle::playStation4};
    Buttons* buttons = nullptr;
};

}  // namespace

TEST_F(ButtonsTest, ATapLastsOneSample) {
    hands.press(Key::space);
    world.steps(1);
    // Space is bound to all three, and each reports the tap for itself.
    for (const char* id : {"Dodge", "MenuOk", "MouseDodge"}) EXPECT_TRUE(Buttons::Tapped(id)) << id;
    EXPECT_FALSE(Buttons::Held("Attack"));
    // It is asked for twice but may be logged only once, or a wrong name would flood the log in
    // each frame.
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(Buttons::Held("No such button"));
    EXPECT_EQ(world.log.count("There is no button called \"No such button\""), 1);
    world.steps(1);
    EXPECT_FALSE(Buttons::Tapped("Dodge"));
    EXPECT_TRUE(Buttons::Held("Dodge"));
    EXPECT_TRUE(Buttons::HeldAnyKey());

    // While time stands still, each frame is a sample.
    Clock::setTimeScale(0);
    hands.release(Key::space);
    hands.tap("Pause");
    // However short the frame, it counts as a sample while the time scale is 0: the first brings
    // the tap, the second ends it.
    world.frame(0.001);
    EXPECT_FALSE(Buttons::Held("Dodge"));
    EXPECT_TRUE(Buttons::Tapped("Pause"));
    world.frame(0.001);
    EXPECT_FALSE(Buttons::Tapped("Pause"));
}

TEST_F(ButtonsTest, APauseKeepsTheLastSample) {
    hands.press("Attack");
    hands.setStick(Stick::left, {0, 1});
    world.steps(1);
    // The sample is frozen as it is, with its tap and its axis. Three steps later "Attack" still
    // counts as tapped although it has been let go.
    Buttons::PauseInput(true);
    hands.release("Attack");
    hands.setStick(Stick::left, {0, 0});
    world.steps(3);
    EXPECT_TRUE(Buttons::Tapped("Attack"));
    EXPECT_EQ(Buttons::Axis(false), Vec2(0, 1));
    Buttons::PauseInput(false);
    world.steps(1);
    EXPECT_FALSE(Buttons::Held("Attack"));
    EXPECT_EQ(Buttons::Axis(false), Vec2(0));
}

TEST_F(ButtonsTest, SticksTurnWithTheCamera) {
    hands.press(Key::w);
    hands.press(Key::d);
    world.steps(1);
    // The plain axis keeps the length of both keys together, about 1.41, while the local one is
    // brought back to 1.
    EXPECT_EQ(Buttons::Axis3(false), Vec3(1, 0, 1));
    EXPECT_NEAR(glm::length(Buttons::LocalAxis3()), 1, 1e-5f);

    auto& camera = world.make<Camera>("Camera");
    camera.object().setRotation(fromEuler({60, 90, 0}));
    world.steps(1);
    // The factor undoes the shortening to length 1. A yaw of 90 turns forward into +x and right
    // into -z, so (1, 0, 1) becomes (1, 0, -1); the pitch of 60 must neither tilt nor shorten it.
    const Vec3 seen = Buttons::LocalAxis3() * std::sqrt(2.0f);
    EXPECT_LT(distance(seen, {1, 0, -1}), 1e-4f) << text::join(seen);

    Buttons::OverrideAxis({0, -1});
    EXPECT_EQ(Buttons::Axis(true), Vec2(0, -1));
    EXPECT_EQ(Buttons::Axis(false), Vec2(1)) << "an override is used up by one question";
}

TEST_F(ButtonsTest, NamesFollowTheDeviceInUse) {
    EXPECT_EQ(Buttons::GetDeviceType(), 0);
    hands.press(Key::v);
    world.steps(1);
    EXPECT_EQ(Buttons::GetDeviceClass(), 1);
    EXPECT_EQ(buttons->GetBindingName("Dodge"), "Space");
    hands.release(Key::v);

    // A click brings the names of the mouse, and the W after it leaves them. V, which is itself
    // bound to "Attack", brings back those of the keys.
    hands.tap(MouseButton::left);
    world.steps(2);
    hands.tap(Key::w);
    world.steps(2);
    EXPECT_EQ(buttons->GetBindingName("Attack"), "Left Button")
        << "he walks with keys all the same";
    EXPECT_EQ(buttons->GetBindingName("Shoot"), "Right Button");
    hands.tap(Key::v);
    world.steps(2);
    EXPECT_EQ(buttons->GetBindingName("Attack"), "V");

    hands.press(PadControl::action1);
    world.steps(1);
    EXPECT_EQ(Buttons::GetDeviceType(), 6);
    EXPECT_EQ(buttons->GetBindingName("Dodge"), "Cross") << "in the very step of the first press";
    EXPECT_EQ(Buttons::GetLastUsedDevice()->name, "Scripted Pad");
    // A button without a control on the pad gives "none", while an id that is no button comes back
    // unchanged.
    EXPECT_EQ(buttons->GetBindingName("SwitchWeapon"), "none");
    EXPECT_EQ(buttons->GetBindingName("leftstick"), "leftstick");

    // The pad goes while its button is still pressed. The hold must end with it, as no release
    // will ever come.
    hands.pullOutPad();
    world.steps(2);
    EXPECT_FALSE(Buttons::Held("Dodge"));
    hands.tap(Key::v);
    world.steps(1);
    EXPECT_EQ(Buttons::GetDeviceType(), 0);
}

TEST_F(ButtonsTest, BackAtTheTitleNamesAreStillThoseOfThePad) {
    hands.press(PadControl::action1);
    world.steps(2);
    hands.release(PadControl::action1);
    // The pad's button has been let go before the restart, so the name can't come from a new
    // press.
    startAnew();
    EXPECT_EQ(buttons->GetBindingName("MenuOk"), "Cross");
}

// --- Bindings

class Rebinding : public ButtonsTest {
protected:
    /// What the key-binding menu does when its row is clicked and a control is pressed.
    void rebind(const char* id, Binding::Source source, Binding pressed) {
        buttons->ListenForRebind(id, Buttons::GetKey(id, int(source)), int(source));
        EXPECT_TRUE(Buttons::IsListeningForBind());
        // One step both takes the press and ends the listening, also when the control is refused.
        hands.tap(pressed);
        world.steps(1);
        EXPECT_FALSE(Buttons::IsListeningForBind());
    }
    // Gives the live list, which changes with the next rebinding. Whoever wants to compare later
    // has to keep a copy, as the tests below do.
    const std::vector<Binding>& bindings(const char* id) {
        return buttons->FindButton(id)->action->bindings();
    }
    static constexpr auto key = Binding::Source::key, pad = Binding::Source::pad;
};

TEST_F(Rebinding, CoreControlsAreRefused) {
    const struct {
        Binding pressed;
        const char* said;
    } cases[] = {{Key::escape, "Esc..."},
                 {Key::upArrow, "Cannot bind core button"},
                 {Key::enter, "Cannot bind core button"},
                 {Key::keypadEnter, "Cannot bind core button"},
                 {PadControl::start, "Cannot bind core button"},
                 {PadControl::leftStickUp, "Cannot bind core button"},
                 {PadControl::touchPadButton, "Cannot bind core button"}};
    const std::vector<Binding> before = bindings("Attack");
    for (const auto& [pressed, said] : cases) {
        // The log is emptied for each case, since several share one message and an earlier one
        // would do for a later.
        world.log.forget();
        rebind("Attack", pressed.source, pressed);
        EXPECT_TRUE(world.log.has(said)) << pressed.name();
        EXPECT_EQ(bindings("Attack"), before);
    }
}

TEST_F(Rebinding, TheNewBindingTakesThePlaceOfItsKind) {
    // V goes and Space takes its place, while the control of the pad stays as it was.
    rebind("Attack", key, Key::space);
    EXPECT_EQ(bindings("Attack"), (std::vector<Binding>{Key::space, PadControl::action3}));
    EXPECT_TRUE(buttons->FindButton("Dodge")->action->has(Key::space)) << "both may have it";
    rebind("Dodge", pad, PadControl::leftBumper);
    EXPECT_EQ(bindings("Dodge"),
              (std::vector<Binding>{Key::space, Key::c, PadControl::leftBumper}));
    // Of the bindings of "Up" only W gives way. The stick and the arrow are core controls and
    // stay, with Space behind them.
    rebind("Up", key, Key::space);
    EXPECT_EQ(bindings("Up"),
              (std::vector<Binding>{PadControl::leftStickUp, Key::upArrow, Key::space}))
        << "the menus stay within reach: Space alone would choose and never go up";
    Buttons::ResetBinds();

    // The press that was taken does nothing else in the menus for three samples.
    EXPECT_TRUE(Buttons::WasListeningForBind());
    // "M_Up" is emptied by hand to see that it gets its control back when the wait is over. The
    // step within the last rebind was the first of the three samples, the two here are the others.
    buttons->FindButton("M_Up")->action->removeAll();
    world.steps(2);
    EXPECT_FALSE(Buttons::WasListeningForBind());
    EXPECT_EQ(bindings("M_Up"), std::vector<Binding>{PadControl::dPadUp});
    EXPECT_FALSE(bool(Buttons::GetKey("Up", 0) == Key::upArrow)) << "core bindings aren't shown";
    EXPECT_EQ(Buttons::GetKey("Up", 2), Key::w);
    EXPECT_FALSE(Buttons::GetKey("Up", 1));
}

TEST_F(Rebinding, AHintToAimNamesTheButtonThatDoes) {
    hands.tap(PadControl::action1);
    world.steps(1);
    // The hint follows what "LockMoveAim" is bound to, so the same text gives another sprite after
    // the rebinding.
    EXPECT_EQ(ControllerIcons::ParseString("BUTTON:LT"), "<sprite=7>");
    rebind("LockMoveAim", pad, PadControl::leftBumper);
    EXPECT_EQ(ControllerIcons::ParseString("BUTTON:LT"), "<sprite=6>");
}

TEST_F(Rebinding, MenuActionsTradeTheirControls) {
    // MenuOk takes Q, and the Space it gives up goes to MenuBack, so neither is left without a
    // key.
    rebind("MenuOk", key, Key::q);
    EXPECT_EQ(bindings("MenuOk"), std::vector<Binding>{Key::q});
    EXPECT_EQ(bindings("MenuBack"), std::vector<Binding>{Key::space});

    // One that is refused leaves no trade behind for the next.
    Buttons::ResetBinds();
    // C is refused as a duplicate. The K after it must then be an ordinary rebinding that keeps
    // the control of the pad.
    rebind("MenuOk", key, Key::c);
    EXPECT_TRUE(world.log.has("Binding rejected... DuplicateBindingOnAction"));
    rebind("MenuOk", key, Key::k);
    EXPECT_EQ(bindings("MenuOk"), (std::vector<Binding>{Key::k, PadControl::action1}));
}

TEST_F(Rebinding, CanBeCalledOff) {
    // Once listening has stopped, K is an ordinary press and the old key stays. An unknown id is
    // logged and doesn't start listening at all.
    buttons->ListenForRebind("Attack", Key::v, 2);
    buttons->StopListening();
    hands.tap(Key::k);
    world.steps(2);
    EXPECT_EQ(bindings("Attack").front(), Key::v);
    buttons->ListenForRebind("Jump", {}, 2);
    EXPECT_TRUE(world.log.has("Key: 'Jump' not found"));
    EXPECT_FALSE(Buttons::IsListeningForBind());
}

TEST_F(Rebinding, BindingsAndSwappedSticksOutliveTheGame) {
    // A copy, because swapping changes the list itself, and the old order is needed at the end.
    const std::vector<Binding> left = bindings("Left");
    preferences::set("SwapSticks", 1);
    buttons->SwapSticks(true, true);
    // A second call with the same wish must not swap the sticks back.
    buttons->SwapSticks(true, true);
    const std::vector<Binding> swapped = bindings("Left");
    EXPECT_EQ(swapped.front(), PadControl::rightStickLeft);
    rebind("Attack", key, Key::k);
    // Saved before the restart, as the new object has nothing but the store to read from.
    buttons->SaveBindings();

    startAnew();
    EXPECT_TRUE(buttons->IsSticksSwapped());
    EXPECT_EQ(bindings("Left"), swapped);
    EXPECT_EQ(bindings("Attack").front(), Key::k);
    hands.setStick(Stick::right, {-1, 0});
    world.steps(1);
    EXPECT_EQ(Buttons::Axis(false), Vec2(-1, 0));

    buttons->SwapSticks(false, false);
    EXPECT_EQ(bindings("Left"), left);
    // A stored text that can't be read as bindings must not stop the start: the defaults hold,
    // with V for "Attack".
    preferences::set("Bindings", "no bindings at all");
    startAnew();
    EXPECT_EQ(bindings("Attack").front(), Key::v);
}

TEST_F(ButtonsTest, ThePadIsStillOnceARumbleHasEnded) {
    // With a curve that is 1 throughout, the vibration equals the strength asked for and can be
    // compared exactly.
    RumbleShake& rumble =
        world.make<RumbleShake>("Rumble", [](RumbleShake& r) { r.constant = Curve::constant(1); });
    GameConfig::gameConfig.rumbleFlag = true;
    hands.tap("Dodge");
    world.steps(2);
    const InputDevice* pad = Buttons::GetLastUsedDevice();
    ASSERT_TRUE(pad);
    rumble.Rumble(0.5f, 0.2f, RumbleShake::RumbleCurve::Constant);
    world.steps(5);
    EXPECT_EQ(pad->vibration(), Vec2(0.5f));
    rumble.Rumble(0.2f, 1, RumbleShake::RumbleCurve::Constant);
    EXPECT_EQ(pad->vibration(), Vec2(0.5f)) << "a weaker one waits";
    // Fifteen steps after the first rumble began the pad is still, so the weaker one has not taken
    // over for its longer time either.
    world.steps(10);
    EXPECT_EQ(pad->vibration(), Vec2(0));

    rumble.Rumble(1, 2, RumbleShake::RumbleCurve::Constant);
    GameConfig::gameConfig.rumbleFlag = false;
    world.steps(1);
    EXPECT_EQ(pad->vibration(), Vec2(0)) << "the player has switched it off";
    // The configuration is static and is put back for the tests that follow.
    GameConfig::gameConfig = {};
}

TEST_F(ButtonsTest, APadThatIsLaidDownWhileItShakesIsStillAfterwards) {
    RumbleShake& rumble =
        world.make<RumbleShake>("Rumble", [](RumbleShake& r) { r.constant = Curve::constant(1); });
    GameConfig::gameConfig.rumbleFlag = true;
    hands.tap(PadControl::action1);
    world.steps(2);
    // The pad is remembered here, because after the key press the last used device is another one
    // and the old pad couldn't be asked any more.
    const InputDevice* pad = Buttons::GetLastUsedDevice();
    rumble.Rumble(1, 0.2f, RumbleShake::RumbleCurve::Constant);
    EXPECT_EQ(pad->vibration(), Vec2(1));
    hands.press(Key::w);
    world.steps(15);
    EXPECT_NE(Buttons::GetLastUsedDevice(), pad);
    EXPECT_EQ(pad->vibration(), Vec2(0));
    GameConfig::gameConfig = {};
}
