// The machine's own devices by way of the system's events, with a screen and a pad that the system
// only pretends to have.
#include <SDL.h>
#include <gtest/gtest.h>

#include <optional>

#include "engine/input/input.h"
#include "engine/input/raw_input.h"
#include "tests/support/test_world.h"

namespace {

class MachineInput : public testing::Test {
protected:
    void SetUp() override {
        // Hints have to be set before SDL_Init, which picks the video driver. The second one lets
        // pad events through although no window has the focus.
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
        ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO), 0) << SDL_GetError();
        world->add<Input>();
        step();
    }
    void TearDown() override {
        // The world goes first, so that Input can give back its devices while SDL is still
        // running.
        world.reset();
        SDL_Quit();
    }

    /// As the window does it.
    void step() {
        SDL_Event event;
        // The loop hands nothing on, but polling is needed: it makes SDL gather device changes and
        // empties the queue before the world steps.
        while (SDL_PollEvent(&event)) {
        }
        world->steps(1);
    }

    static void send(SDL_Event event, Uint32 type) {
        // SDL_PushEvent copies the event, so a local one will do, and callers needn't fill in the
        // type themselves.
        event.type = type;
        SDL_PushEvent(&event);
    }

    // Optional because a plain member would outlive TearDown and with it SDL_Quit.
    std::optional<TestWorld> world{std::in_place};
};

TEST_F(MachineInput, HearsKeysAndMouseButtons) {
    SDL_Event key{}, button{};
    key.key.keysym.scancode = SDL_SCANCODE_SPACE;
    button.button.button = SDL_BUTTON_RIGHT;
    send(key, SDL_KEYDOWN);
    send(button, SDL_MOUSEBUTTONDOWN);
    step();
    EXPECT_TRUE(input::wentDown(Key::space));
    EXPECT_TRUE(input::isPressed(MouseButton::right));
    // No event arrives in this step. A key stays pressed until something releases it.
    step();
    EXPECT_TRUE(input::isPressed(Key::space));

    // No release was sent for the key or the button; losing the focus alone has to let go of both.
    SDL_Event focus{};
    focus.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    send(focus, SDL_WINDOWEVENT);
    step();
    EXPECT_FALSE(input::isAnythingPressed()) << "who has the focus now hears the release";
}

TEST_F(MachineInput, AnInputMethodHasTheKeysOnlyWhileSomebodyTypes) {
    step();
    EXPECT_FALSE(SDL_IsTextInputActive()) << "the player can't walk";
    // Asking for typed text is what turns text input on, from the next step.
    input::takeTyped();
    step();
    EXPECT_TRUE(SDL_IsTextInputActive());
}

TEST_F(MachineInput, ATouchIsNoMouseAsWell) {
    SDL_Event button{};
    button.button.button = SDL_BUTTON_LEFT;
    // SDL marks the mouse events that it makes up from touches with this id. Counting them would
    // report one finger twice.
    button.button.which = SDL_TOUCH_MOUSEID;
    send(button, SDL_MOUSEBUTTONDOWN);
    step();
    EXPECT_FALSE(input::isPressed(MouseButton::left));
}

TEST_F(MachineInput, CallsTheButtonsOfASwitchPadWhatIsPrintedOnThem) {
    SDL_VirtualJoystickDesc pad{};
    pad.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    pad.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    pad.naxes = SDL_CONTROLLER_AXIS_MAX;
    pad.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
    pad.vendor_id = 0x057e;
    pad.product_id = 0x2009;  // whose letters lie otherwise than on others
    const int index = SDL_JoystickAttachVirtualEx(&pad);
    ASSERT_GE(index, 0) << SDL_GetError();
    step();
    // SDL counts how often a joystick is opened, so the close below gives back just this use of
    // it.
    SDL_Joystick* hardware = SDL_JoystickOpen(index);
    std::string names;
    for (const int button : {SDL_CONTROLLER_BUTTON_A, SDL_CONTROLLER_BUTTON_B,
                             SDL_CONTROLLER_BUTTON_X, SDL_CONTROLLER_BUTTON_Y}) {
        // The buttons stay down, so wentDown() finds just the newest one in each round, and the
        // names come out in the order of pressing.
        SDL_JoystickSetVirtualButton(hardware, button, SDL_PRESSED);
        step();
        for (const PadControl one :
             {PadControl::action1, PadControl::action2, PadControl::action3, PadControl::action4})
            if (input::wentDown(one)) names += Binding(one).name();
    }
    EXPECT_EQ(input::padInUse()->style, DeviceStyle::nintendoSwitch);
    EXPECT_EQ(names, "ABXY");
    SDL_JoystickClose(hardware);
    SDL_JoystickDetachVirtual(index);
    step();
}

TEST_F(MachineInput, GoesOnWhenThePadIsPulledOut) {
    // The machine may have devices of its own, so the test compares with this count instead of a
    // fixed number.
    const std::size_t before = input::devices().size();
    const int index = SDL_JoystickAttachVirtual(
        SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(index, 0) << SDL_GetError();
    step();
    ASSERT_EQ(input::devices().size(), before + 1);
    const Ref<InputDevice> pad = input::devices().back();
    EXPECT_EQ(pad->deviceClass, DeviceClass::controller);
    // Nothing is expected of it but that the call returns and the pad can still be pulled out
    // afterwards.
    pad->vibrate(1);

    SDL_Joystick* hardware = SDL_JoystickOpen(index);
    SDL_JoystickSetVirtualButton(hardware, SDL_CONTROLLER_BUTTON_A, SDL_PRESSED);
    // SDL counts this axis downwards, so its minimum means a stick pushed up, which the engine
    // reports as y = 1.
    SDL_JoystickSetVirtualAxis(hardware, SDL_CONTROLLER_AXIS_LEFTY, SDL_JOYSTICK_AXIS_MIN);
    step();
    EXPECT_TRUE(pad->isPressed(PadControl::action1));
    EXPECT_EQ(pad->stick(Stick::left), Vec2(0, 1)) << "up is up";
    EXPECT_EQ(input::padInUse(), pad.get());

    SDL_JoystickClose(hardware);
    SDL_JoystickDetachVirtual(index);
    step();
    EXPECT_FALSE(pad);
    EXPECT_EQ(input::devices().size(), before);
    EXPECT_FALSE(input::isAnythingPressed());
    // One more step after the removal, to touch whatever might still hold on to the pad.
    step();
}

}  // namespace
