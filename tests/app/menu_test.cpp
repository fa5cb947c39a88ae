/*
 * Works a menu of three buttons by keys, pad, pointer and touch while the game's time stands
 * still. Scripted input plays the hands, a small component moves the choice and clicks, and each
 * click adds the button's name to a string that is compared at the end.
 */
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/input/scripted_input.h"
#include "engine/render/screen.h"
#include "engine/ui/button.h"
#include "engine/ui/interface.h"
#include "tests/support/test_world.h"

namespace {

struct MenuActions : ActionSet {
    InputAction up{*this, "Up", {Key::upArrow, PadControl::dPadUp}};
    InputAction down{*this, "Down", {Key::downArrow, PadControl::dPadDown}};
    InputAction confirm{*this, "Confirm", {Key::enter, PadControl::action1}};
};

/// The least that a menu has to do for keys and pads.
class KeyMenu : public Component {
public:
    void onFrame() override {
        const std::vector<Button*> buttons = object().getAllInChildren<Button>();
        const int move = int(actions.down.isPressed()) - int(actions.up.isPressed());
        // The choice stops at both ends instead of going round. There must be at least one button,
        // or the upper bound would lie below the lower.
        chosen = std::clamp(chosen + move, 0, int(buttons.size()) - 1);
        for (int i = 0; i < int(buttons.size()); ++i)
            buttons[std::size_t(i)]->setChosen(i == chosen);
        if (actions.confirm.isPressed()) buttons[std::size_t(chosen)]->Click();
    }

private:
    MenuActions actions;
    int chosen = 0;
};
COMPONENT(KeyMenu, Component)

TEST(MenuOfThreeButtons, IsWorkedByKeysPadPointerAndTouchWhileTimeStandsStill) {
    screen::setResolution(1920, 1080, false);
    TestWorld world;
    world.add<Interface>();
    world.add<Input>();
    world.open("languages");
    SceneObject& menu = *world.find("Menu");
    menu.add<KeyMenu>();
    std::string clicks;
    for (Button* button : menu.getAllInChildren<Button>())
        button->clicked.join(button, [&, button] { clicks += button->object().name + '.'; });
    // Frames go on while time is halted, so the menu must not depend on the passing of time.
    Clock::setTimeScale(0);
    world.frames(2);

    ScriptedInput hands;
    const auto tap = [&](Binding control) {
        hands.tap(control);
        // One frame to see the press and one to see the release.
        world.frames(2);
    };
    // From the first button, "Continue", one press down leads to "New journey", and the pad's
    // press to "Options".
    tap(Key::downArrow);
    tap(Key::enter);
    tap(PadControl::dPadDown);
    tap(PadControl::action1);

    const auto placeOf = [&](const char* name) { return Vec2(menu.child(name)->position()); };
    hands.movePointer(placeOf("Continue"));
    tap(MouseButton::left);
    hands.touch(1, placeOf("Options"));
    world.frames(2);
    hands.lift(1);
    world.frames(2);
    // The scale belongs to the clock and not to this test, so it is put back for the tests that
    // follow.
    Clock::setTimeScale(1);
    EXPECT_EQ(clicks, "New journey.Options.Continue.Options.");
}

}  // namespace
