/*
 * Acts as a player by making the same calls on Input and its devices as real hardware does, so
 * scripted input passes through the same queue, dead zones and interface. What is held down is
 * noted in held and fingers, and the destructor lets go of it. Without an input part nothing
 * reaches a device.
 */
#include "engine/input/scripted_input.h"

#include "engine/input/input.h"

ScriptedInput::ScriptedInput(DeviceStyle pad) : padStyle(pad) {}

// Both loops end because release() and lift() strike their entry off the list before they can
// return early. The pad goes last, since releasing its controls needs it.
ScriptedInput::~ScriptedInput() {
    while (!held.empty()) release(held.back());
    while (!fingers.empty()) lift(fingers.back());
    pullOutPad();
}

// The name of a control wins over that of an action. For an action, the first living set that has
// it with a binding decides, and its first binding is taken. An empty binding means that nothing
// fits.
Binding ScriptedInput::find(std::string_view what) {
    if (const Binding control = Binding::fromText(what)) return control;
    for (const ActionSet* set : ActionSet::living())
        if (const InputAction* action = set->find(what); action && !action->bindings().empty())
            return action->bindings().front();
    return {};
}

InputDevice* ScriptedInput::device(Binding::Source source) {
    Input* part = Input::current();
    if (!part) return nullptr;
    if (source == Binding::Source::key) return &part->keyboard();
    if (source == Binding::Source::mouse) return &part->mouse();
    // The pad is only plugged in when something first needs it.
    plugInPad();
    return pad.get();
}

void ScriptedInput::plugInPad() {
    if (pad || !Input::current()) return;
    pad = &Input::current()->attach(
        std::make_unique<InputDevice>("Scripted Pad", padStyle, DeviceClass::controller));
}

void ScriptedInput::pullOutPad() {
    if (pad && Input::current()) Input::current()->detach(*pad);
}

void ScriptedInput::press(Binding control) {
    InputDevice* on = device(control.source);
    if (!on || !control) return;
    held.push_back(control);
    // Mouse buttons go through point() at the current pointer position, so the interface can take
    // the click as it would a real one.
    if (control.source == Binding::Source::mouse)
        Input::current()->point({.kind = PointerEvent::Kind::pressed, .position = input::pointer()},
                                MouseButton(control.control));
    else
        on->press(control);
}

void ScriptedInput::release(Binding control) {
    // Removes all entries of this control, so one release ends several presses.
    std::erase(held, control);
    InputDevice* on = device(control.source);
    if (!on) return;
    if (control.source == Binding::Source::mouse)
        Input::current()->point(
            {.kind = PointerEvent::Kind::released, .position = input::pointer()},
            MouseButton(control.control));
    else
        on->release(control);
}

void ScriptedInput::tap(Binding control) {
    // Both land in the device's queue at once. The control is pressed in the next sample and
    // released in the one after.
    press(control);
    release(control);
}

bool ScriptedInput::press(std::string_view what) {
    const Binding control = choose(what);
    press(control);
    return bool(control);
}

bool ScriptedInput::release(std::string_view what) {
    const Binding control = choose(what);
    release(control);
    return bool(control);
}

bool ScriptedInput::tap(std::string_view what) { return press(what) && release(what); }

void ScriptedInput::setStick(Stick stick, Vec2 place) {
    if (InputDevice* on = device(Binding::Source::pad)) on->setStick(stick, place);
}

void ScriptedInput::movePointer(Vec2 place) {
    if (Input* part = Input::current()) part->point({.position = place});
}

void ScriptedInput::touch(int finger, Vec2 place) {
    Input* part = Input::current();
    if (!part) return;
    const bool isDown = std::find(fingers.begin(), fingers.end(), finger) != fingers.end();
    // The first touch of a finger is a press, each later one a movement, until lift() strikes it
    // off.
    if (!isDown) fingers.push_back(finger);
    part->point({.kind = isDown ? PointerEvent::Kind::moved : PointerEvent::Kind::pressed,
                 .id = finger,
                 .position = place,
                 .isTouch = true});
}

void ScriptedInput::lift(int finger) {
    Input* part = Input::current();
    // The finger is struck off even when there is no part; otherwise the destructor's loop would
    // never end.
    if (std::erase(fingers, finger) == 0 || !part) return;
    Vec2 place{0};
    // Read before point() is called, which removes the touch from this list. If the touches have
    // been let go of already, the place stays at zero.
    for (const Touch& touch : input::touches())
        if (touch.id == finger) place = touch.place;
    part->point(
        {.kind = PointerEvent::Kind::released, .id = finger, .position = place, .isTouch = true});
}
