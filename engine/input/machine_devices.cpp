/*
 * Translates SDL's events into calls on Input and its devices. SDL calls see() for each event as
 * it is queued, and see() merely stores a copy under the mutex. Once a frame Input::takeEvents()
 * calls passOn(), which takes the whole store and forwards it in order. Input owns the pads; here
 * they are only looked up by SDL's instance id, and fingers by SDL's finger id. When the window
 * loses the focus, everything held is let go.
 */
#include "engine/input/machine_devices.h"

#include <SDL.h>

#include "engine/core/log.h"
#include "engine/input/raw_input.h"
#include "engine/render/screen.h"

// Owns its SDL handle: plugIn() opens it, the destructor closes it once Input drops the device.
struct MachineDevices::Pad final : InputDevice {
    Pad(SDL_GameController* handle, DeviceStyle style)
        : InputDevice(SDL_GameControllerName(handle) ? SDL_GameControllerName(handle) : "Pad",
                      style, DeviceClass::controller),
          handle(handle) {}
    ~Pad() override {
        // The handle is still valid here; after closing, nothing could stop the motors.
        SDL_GameControllerRumble(handle, 0, 0, 0);
        SDL_GameControllerClose(handle);
    }

    void driveMotors(Vec2 strengths) override {
        // Times out after a minute, in case nothing stops it.
        constexpr Uint32 longest = 60'000;
        // vibrate() has clamped the strengths to 0 to 1, so they fit into 16 bits: 0.5 becomes
        // 32767.
        SDL_GameControllerRumble(handle, Uint16(strengths.x * 0xFFFF), Uint16(strengths.y * 0xFFFF),
                                 longest);
    }

    SDL_GameController* const handle;
    // SDL tells one axis at a time, but the dead zone needs both, so the other one has to be
    // remembered.
    Vec2 sticks[2]{};  // as the system tells it
};

namespace {

DeviceStyle styleOf(SDL_GameController* pad) {
    switch (SDL_GameControllerGetType(pad)) {
        case SDL_CONTROLLER_TYPE_XBOXONE: return DeviceStyle::xboxOne;
        case SDL_CONTROLLER_TYPE_PS3: return DeviceStyle::playStation3;
        case SDL_CONTROLLER_TYPE_PS4: return DeviceStyle::playStation4;
        case SDL_CONTROLLER_TYPE_PS5: return DeviceStyle::playStation5;
        case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_PRO:
        case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_LEFT:
        case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_RIGHT:
        case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_PAIR: return DeviceStyle::nintendoSwitch;
        // Most unknown pads have these labels.
        default: return DeviceStyle::xbox360;
    }
}

// Buttons that aren't listed, such as the guide button, become none.
PadControl controlOf(int button, DeviceStyle style) {
    switch (button) {
        case SDL_CONTROLLER_BUTTON_A: return PadControl::action1;
        case SDL_CONTROLLER_BUTTON_B: return PadControl::action2;
        case SDL_CONTROLLER_BUTTON_X: return PadControl::action3;
        case SDL_CONTROLLER_BUTTON_Y: return PadControl::action4;
        case SDL_CONTROLLER_BUTTON_BACK: return PadControl::back;
        // The same button has three names, depending on what is printed on the pad. Just one of
        // them is set, so on a PlayStation 4 pad it is options that goes down, not start.
        case SDL_CONTROLLER_BUTTON_START:
            if (style == DeviceStyle::xboxOne || style == DeviceStyle::xboxSeries)
                return PadControl::menu;
            if (style == DeviceStyle::playStation4 || style == DeviceStyle::playStation5)
                return PadControl::options;
            return PadControl::start;
        case SDL_CONTROLLER_BUTTON_LEFTSTICK: return PadControl::leftStickButton;
        case SDL_CONTROLLER_BUTTON_RIGHTSTICK: return PadControl::rightStickButton;
        case SDL_CONTROLLER_BUTTON_LEFTSHOULDER: return PadControl::leftBumper;
        case SDL_CONTROLLER_BUTTON_RIGHTSHOULDER: return PadControl::rightBumper;
        case SDL_CONTROLLER_BUTTON_DPAD_UP: return PadControl::dPadUp;
        case SDL_CONTROLLER_BUTTON_DPAD_DOWN: return PadControl::dPadDown;
        case SDL_CONTROLLER_BUTTON_DPAD_LEFT: return PadControl::dPadLeft;
        case SDL_CONTROLLER_BUTTON_DPAD_RIGHT: return PadControl::dPadRight;
        case SDL_CONTROLLER_BUTTON_TOUCHPAD: return PadControl::touchPadButton;
        default: return PadControl::none;
    }
}

MouseButton buttonOf(int button) {
    switch (button) {
        case SDL_BUTTON_LEFT: return MouseButton::left;
        case SDL_BUTTON_RIGHT: return MouseButton::right;
        case SDL_BUTTON_MIDDLE: return MouseButton::middle;
        case SDL_BUTTON_X1: return MouseButton::fourth;
        case SDL_BUTTON_X2: return MouseButton::fifth;
        default: return MouseButton::none;
    }
}

/// Some drivers tell every finger on a laptop's touch pad. It moves the mouse all the same.
bool isTouchPad(SDL_TouchID device) {
    const SDL_TouchDeviceType type = SDL_GetTouchDeviceType(device);
    return type == SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE || type == SDL_TOUCH_DEVICE_INDIRECT_RELATIVE;
}

bool concernsUs(const SDL_Event& event) {
    switch (event.type) {
        // Keys repeated by the system are no new presses. Text fields get their repeated letters
        // through SDL_TEXTINPUT.
        case SDL_KEYDOWN: return !event.key.repeat;
        case SDL_KEYUP:
        case SDL_MOUSEMOTION:
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
        case SDL_MOUSEWHEEL:
        case SDL_TEXTINPUT:
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
        case SDL_CONTROLLERDEVICEADDED:
        case SDL_CONTROLLERDEVICEREMOVED:
        case SDL_CONTROLLERAXISMOTION:
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP: return true;
        // The only window event let through, which is why passOn() lets go of everything without
        // looking at the kind again.
        case SDL_WINDOWEVENT: return event.window.event == SDL_WINDOWEVENT_FOCUS_LOST;
        default: return false;
    }
}

}  // namespace

bool MachineDevices::areThere() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }

bool MachineDevices::hasTouchScreen() {
    for (int i = 0; i < SDL_GetNumTouchDevices(); ++i)
        if (!isTouchPad(SDL_GetTouchDevice(i))) return true;
    return false;
}

MachineDevices::MachineDevices(Input& input) : input(input) {
    // Made right away, so that both are attached before the first pad and before any key is
    // pressed.
    input.keyboard();
    input.mouse();
    // Has to come before the pads are started: the events that announce those already plugged in
    // would be missed otherwise.
    SDL_AddEventWatch(see, this);
    // Pads that are already plugged in are told of like new ones.
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)
        logInfo("Playing without pads: ", SDL_GetError());
}

MachineDevices::~MachineDevices() {
    // The order matters. SDL must not call see() with a destroyed object, and the pads have to be
    // detached while their part of SDL still runs, because their destructors use it.
    SDL_DelEventWatch(see, this);
    for (const auto& [id, pad] : pads)
        if (pad) input.detach(*pad);
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

// May run on whichever thread queues the event, hence no work here beyond the copy. The text of
// SDL_TEXTINPUT lies within the event, so the copy is complete. SDL ignores what an event watch
// returns.
int MachineDevices::see(void* self, SDL_Event* event) {
    auto& devices = *static_cast<MachineDevices*>(self);
    if (concernsUs(*event)) {
        const std::lock_guard lock(devices.mutex);
        devices.seen.push_back(*event);
    }
    return 0;
}

void MachineDevices::passOn() {
    // An input method, as Korean has one, would keep the keys with which the player walks.
    const bool isTyping = input::isTextWanted();
    // SDL is only told when the wish changes, not every frame.
    if (isTyping != bool(SDL_IsTextInputActive()))
        isTyping ? SDL_StartTextInput() : SDL_StopTextInput();
    {
        // Locked just for the swap. Handling events under the lock would make other threads wait,
        // and an event raised by a handler on this thread would come to see() and wait for the
        // same mutex forever. As it is, such an event is kept for the next frame.
        const std::lock_guard lock(mutex);
        taken.swap(seen);
    }
    for (const SDL_Event& event : taken) passOn(event);
    // Must be empty before the next swap, or the old events would get back into seen and be
    // handled twice.
    taken.clear();
}

void MachineDevices::passOn(const SDL_Event& event) {
    const auto pad = [&](std::int32_t id) -> Pad* {
        // Looked up with find(), as the index operator would add an empty entry for an unknown id.
        const auto found = pads.find(id);
        return found == pads.end() ? nullptr : found->second.get();
    };
    switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            // Scancodes name the place of a key, not its letter, so bindings stay put when the
            // keyboard layout changes. A number beyond the known keys is dropped by
            // InputDevice::set().
            input.keyboard().set(Key(event.key.keysym.scancode), event.type == SDL_KEYDOWN);
            break;
        case SDL_MOUSEMOTION:
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: passOnMouse(event); break;
        case SDL_MOUSEWHEEL: input::turnWheel(event.wheel.preciseY); break;
        case SDL_TEXTINPUT: input::type(event.text.text); break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: passOnFinger(event); break;
        // SDL gives a device index here, but an instance id when the pad is removed. Only the
        // latter is a key of pads.
        case SDL_CONTROLLERDEVICEADDED: plugIn(event.cdevice.which); break;
        case SDL_CONTROLLERDEVICEREMOVED:
            // Detaching destroys the pad, so its entry goes right after. An unknown id does
            // nothing in either line.
            if (Pad* gone = pad(event.cdevice.which)) input.detach(*gone);
            pads.erase(event.cdevice.which);
            break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            // The state is 1 for pressed and 0 for released, which serves directly as the value.
            if (Pad* on = pad(event.cbutton.which))
                on->set(controlOf(event.cbutton.button, on->style), event.cbutton.state);
            break;
        case SDL_CONTROLLERAXISMOTION:
            // The range is -32768 to 32767, so the far end comes out slightly below -1;
            // InputDevice clamps it.
            if (Pad* on = pad(event.caxis.which))
                moveAxis(*on, event.caxis.axis, float(event.caxis.value) / SDL_JOYSTICK_AXIS_MAX);
            break;
        case SDL_WINDOWEVENT: letGoOfAll(); break;
        default: break;
    }
}

void MachineDevices::passOnMouse(const SDL_Event& event) {
    // SDL also reports touches as mouse events: ignored.
    if (event.type == SDL_MOUSEMOTION) {
        if (event.motion.which == SDL_TOUCH_MOUSEID) return;
        input.point({.position = screen::fromWindow({event.motion.x, event.motion.y})});
        return;
    }
    const SDL_MouseButtonEvent& button = event.button;
    const MouseButton pressed = buttonOf(button.button);
    // Input::point() takes MouseButton::none for a movement, so an unknown button must not get
    // there.
    if (button.which == SDL_TOUCH_MOUSEID || pressed == MouseButton::none) return;
    input.point({.kind = event.type == SDL_MOUSEBUTTONDOWN ? PointerEvent::Kind::pressed
                                                           : PointerEvent::Kind::released,
                 .position = screen::fromWindow({button.x, button.y})},
                pressed);
}

void MachineDevices::passOnFinger(const SDL_Event& event) {
    const SDL_TouchFingerEvent& finger = event.tfinger;
    if (isTouchPad(finger.touchId)) return;
    if (event.type == SDL_FINGERDOWN) {
        // The smallest free number from 1 on: with 1 and 2 on the screen, lifting 1 gives the next
        // finger 1 again.
        int free = 1;
        while (std::any_of(fingers.begin(), fingers.end(),
                           [&](const auto& known) { return known.second == free; }))
            ++free;
        fingers[finger.fingerId] = free;
    }
    const auto known = fingers.find(finger.fingerId);
    // After letGoOfAll() a finger that still rests on the screen is unknown, and stays ignored
    // until it comes down anew.
    if (known == fingers.end()) return;

    // SDL tells finger positions as shares of the window: 0.5 in a window 1280 wide is 640.
    int width = 0, height = 0;
    if (SDL_Window* window = SDL_GetWindowFromID(finger.windowID))
        SDL_GetWindowSize(window, &width, &height);
    PointerEvent told{
        .id = known->second,
        .position = screen::fromWindow({finger.x * float(width), finger.y * float(height)}),
        .isTouch = true};
    if (event.type == SDL_FINGERDOWN) told.kind = PointerEvent::Kind::pressed;
    if (event.type == SDL_FINGERUP) {
        told.kind = PointerEvent::Kind::released;
        // The number has been copied into the event by now, so the entry can go and the number is
        // free again.
        fingers.erase(known);
    }
    input.point(told);
}

void MachineDevices::plugIn(int index) {
    SDL_GameController* handle = SDL_GameControllerOpen(index);
    if (!handle) return;  // already disconnected
    const std::int32_t id = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(handle));
    // SDL counts how often a pad is opened. Closing takes back only this call, and the pad already
    // attached keeps working.
    if (pads.contains(id)) return SDL_GameControllerClose(handle);
    auto pad = std::make_unique<Pad>(handle, styleOf(handle));
    // Noted before the pointer is moved away, and before the listeners of deviceAttached run.
    pads[id] = pad.get();
    input.attach(std::move(pad));
}

void MachineDevices::moveAxis(Pad& pad, int axis, float value) {
    Vec2& left = pad.sticks[0];
    Vec2& right = pad.sticks[1];
    switch (axis) {
        case SDL_CONTROLLER_AXIS_LEFTX: left.x = value; break;
        // In SDL y grows downwards, here upwards.
        case SDL_CONTROLLER_AXIS_LEFTY: left.y = -value; break;
        case SDL_CONTROLLER_AXIS_RIGHTX: right.x = value; break;
        case SDL_CONTROLLER_AXIS_RIGHTY: right.y = -value; break;
        // Triggers have no dead zone: they go from 0 to 1 and count as pressed from the middle on.
        case SDL_CONTROLLER_AXIS_TRIGGERLEFT: pad.set(PadControl::leftTrigger, value); return;
        case SDL_CONTROLLER_AXIS_TRIGGERRIGHT: pad.set(PadControl::rightTrigger, value); return;
        default: return;
    }
    // Both are written, whichever moved. After releaseAll() this also brings back a stick that the
    // player still holds, as pad.sticks isn't cleared there.
    pad.setStick(Stick::left, left);
    pad.setStick(Stick::right, right);
}

/// The releases go to whoever has the focus now.
void MachineDevices::letGoOfAll() {
    input.letGoOfPointers();
    fingers.clear();
    // Covers every attached device, scripted ones included.
    for (InputDevice* device : input::devices()) device->releaseAll();
}
