/*
 * Keeps two sides of each control apart: what drivers have written so far, and what the last
 * sample made visible. set() touches only the first side, where it stores the latest value and
 * counts queued turns between up and down. sample() carries at most one turn per control over to
 * the second side, which is all that the queries read. Sticks have no storage of their own:
 * setStick() spreads each over four controls, one per direction, and stick() puts them together
 * again.
 */
#include "engine/input/device.h"

namespace {

// Hysteresis: pressed above the first, released below the second.
constexpr float pressPoint = 0.5f, releasePoint = 0.4f;

// Dead zones in the centre and at the rim, for worn sticks.
constexpr float stickRest = 0.2f, stickEnd = 0.95f;

// Whatever is neither keyboard nor mouse has pad controls, DeviceClass::unknown included.
Binding::Source sourceOf(DeviceClass deviceClass) {
    if (deviceClass == DeviceClass::keyboard) return Binding::Source::key;
    if (deviceClass == DeviceClass::mouse) return Binding::Source::mouse;
    return Binding::Source::pad;
}

std::size_t controlsOf(Binding::Source source) {
    if (source == Binding::Source::key) return std::size_t(Key::count);
    if (source == Binding::Source::mouse) return std::size_t(MouseButton::count);
    return std::size_t(PadControl::count);
}

struct Directions {
    PadControl up, down, left, right;
};
Directions directionsOf(Stick stick) {
    using P = PadControl;
    if (stick == Stick::left)
        return {P::leftStickUp, P::leftStickDown, P::leftStickLeft, P::leftStickRight};
    if (stick == Stick::right)
        return {P::rightStickUp, P::rightStickDown, P::rightStickLeft, P::rightStickRight};
    return {P::dPadUp, P::dPadDown, P::dPadLeft, P::dPadRight};
}

constexpr Stick allSticks[] = {Stick::left, Stick::right, Stick::dPad};

}  // namespace

// Members are initialised in the order of their declaration, so source must stay declared before
// controls, whose size depends on it.
InputDevice::InputDevice(std::string name, DeviceStyle style, DeviceClass deviceClass)
    : name(std::move(name)),
      style(style),
      deviceClass(deviceClass),
      source(sourceOf(deviceClass)),
      controls(controlsOf(source)) {}

/// Control 0 is whatever has no name here: a paddle, a key for the sound.
const InputDevice::Control* InputDevice::find(Binding control) const {
    // A binding of another source can have a number that is in range here, so the source has to
    // match too.
    const bool has =
        control.source == source && control.control > 0 && control.control < controls.size();
    return has ? &controls[control.control] : nullptr;
}

float InputDevice::value(Binding control) const {
    const Control* found = find(control);
    return found ? found->value : 0;
}

bool InputDevice::isPressed(Binding control) const {
    const Control* found = find(control);
    return found && found->pressed;
}

bool InputDevice::wentDown(Binding control) const {
    return std::find(goneDown.begin(), goneDown.end(), control) != goneDown.end();
}

bool InputDevice::wentDownInFrame(Binding control) const {
    return std::find(goneDownInFrame.begin(), goneDownInFrame.end(), control) !=
           goneDownInFrame.end();
}

// Opposite directions cancel out: right 0.7 and left 0.2 give x = 0.5.
Vec2 InputDevice::stick(Stick which) const {
    const Directions to = directionsOf(which);
    return {value(to.right) - value(to.left), value(to.up) - value(to.down)};
}

// Compares the last two samples. A stick held still hasn't moved, but isInUse() still counts it
// when one of its directions is far enough out to be pressed.
bool InputDevice::hasMoved(Stick which) const {
    return stick(which) != sticksBefore[std::size_t(which)];
}

bool InputDevice::isInUse() const {
    return isAnyPressed() || std::any_of(std::begin(allSticks), std::end(allSticks),
                                         [&](Stick stick) { return hasMoved(stick); });
}

void InputDevice::set(Binding binding, float value) {
    if (!find(binding)) return;
    Control& control = controls[binding.control];
    control.latest = clamp01(value);
    // A trigger hovering at 0.45 stays down if it was down and up if it was up.
    const bool down = control.latest >= (control.down ? releasePoint : pressPoint);
    if (down == control.down) return;
    // Whether turns is odd tells if pressed and down differ, and adding or taking one both keep
    // that true. Press, release, press make 3 turns; another release makes 2, so one whole tap is
    // left and the control ends up released.
    control.down = down;
    // At most one tap and the current state stay queued.
    control.turns += control.turns < 3 ? 1 : -1;
}

void InputDevice::setStick(Stick which, Vec2 place) {
    if (which != Stick::dPad) {
        const float way = glm::length(place);
        // Rescales what lies between the dead zones to 0 to 1: a length of 0.575 becomes 0.375 /
        // 0.75 = 0.5. The direction stays. A length of zero must not be divided by.
        const float share = clamp01((way - stickRest) / (stickEnd - stickRest));
        place = way > 0 ? place * (share / way) : place;
    }
    const Directions to = directionsOf(which);
    for (Binding one : {to.right, to.left, to.up, to.down})
        if (find(one)) controls[one.control].isStick = true;
    set(to.right, std::max(place.x, 0.0f));
    set(to.left, std::max(-place.x, 0.0f));
    set(to.up, std::max(place.y, 0.0f));
    set(to.down, std::max(-place.y, 0.0f));
}

// Goes through the queue like any release, so a press that no sample has seen yet still shows as a
// tap.
void InputDevice::releaseAll() {
    for (std::size_t i = 0; i < controls.size(); ++i) release({source, i});
}

void InputDevice::sample() {
    // Has to come before the loop, which overwrites the values that stick() reads.
    for (Stick stick : allSticks) sticksBefore[std::size_t(stick)] = this->stick(stick);
    goneDown.clear();
    pressedCount = 0;
    for (std::size_t i = 0; i < controls.size(); ++i) {
        Control& control = controls[i];
        if (control.turns > 0) {
            --control.turns;
            control.pressed = !control.pressed;
            if (control.pressed) goneDown.push_back({source, i});
        }
        // A stick that has been at rest in between still points where it does now.
        const bool isHeld = control.isStick && control.latest > 0;
        // While turns are queued, the value follows pressed, so that a tap between two samples
        // reads 1 in the first and 0 in the second, although latest is 0 already.
        control.value = control.turns > 0 && !isHeld ? float(control.pressed) : control.latest;
        pressedCount += control.pressed;
    }
    goneDownInFrame.insert(goneDownInFrame.end(), goneDown.begin(), goneDown.end());
}

void InputDevice::vibrate(float left, float right) {
    const Vec2 wanted{clamp01(left), clamp01(right)};
    // Only a change reaches the driver, and it is measured after clamping: going from 1 to 1.5
    // drives nothing.
    if (wanted == motors) return;
    motors = wanted;
    driveMotors(motors);
}
