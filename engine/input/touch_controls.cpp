/*
 * Turns fingers on the screen into presses and stick positions of one virtual pad. Pointer events
 * reach a TouchControl, which remembers the finger that holds it and passes its positions to
 * hold(), where a button or stick writes them to the pad from TouchManager::pad(). A control lets
 * go when that finger lifts, when it is disabled, or in the next frame after the controls are
 * switched off. The manager's static instance ties them together: while there is none, there is no
 * pad and no new touch is taken.
 */
#include "engine/input/touch_controls.h"

#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rectangle.h"

COMPONENT(TouchManager, Component, FIELDS(controlsOn))
COMPONENT(TouchControl, PointerTarget, FIELDS(offset, followsOffset, picture))
COMPONENT(TouchButton, TouchControl, FIELDS(control))
COMPONENT(TouchStick, TouchControl, FIELDS(stick, reach, centreOnFirstTouch, knob))

// --- TouchManager

void TouchManager::joinWorld() { instance = this; }

void TouchManager::leaveWorld() {
    if (ownPad && Input::current()) Input::current()->detach(*ownPad);
    // Another manager may have joined before this one leaves, and its entry must stay.
    if (instance == this) instance = nullptr;
}

bool TouchManager::areControlsAlive() {
    return instance && instance->controlsOn && input::hasTouchScreen();
}

void TouchManager::onFrame() {
    CanvasGroup* group = object().get<CanvasGroup>();
    if (!group) return;
    group->alpha = areControlsAlive() ? 1 : 0;
    group->takesPointer = areControlsAlive();
}

InputDevice* TouchManager::pad() {
    if (!instance || !Input::current()) return nullptr;
    Ref<InputDevice>& pad = instance->ownPad;
    // Attached on the first demand and then shared by the controls until leaveWorld() detaches it.
    if (!pad) {
        pad = &Input::current()->attach(std::make_unique<InputDevice>(
            "Touch Controls", DeviceStyle::unknown, DeviceClass::unknown));
        pad->keepsDefaults = true;
    }
    return pad.get();
}

// --- TouchControl

/// Whole on a narrow screen, too.
Vec2 TouchControl::place() const {
    const Vec2 middle = screen::size() * 0.5f;
    const Rectangle* own = object().get<Rectangle>();
    const Vec2 half = own ? own->extent() * Vec2(object().worldScale()) * 0.5f : Vec2(0);
    // On a screen 1000 wide, a control 200 wide may stand at most 400 from the middle, so an
    // offset of 45, which is 450 pixels, ends at 400. A control larger than the screen gets 0 and
    // stays in the middle.
    const Vec2 farthest = glm::max(middle - half, Vec2(0));
    return middle + glm::clamp(offset * offsetUnit(), -farthest, farthest);
}

Vec2 TouchControl::offsetAt(Vec2 place) const {
    return (place - screen::size() * 0.5f) / offsetUnit();
}
Vec2 TouchControl::offsetUnit() const { return screen::size() / 100.0f; }

void TouchControl::onEnable() {
    if (picture) picture->setOn(true);
}

void TouchControl::onFrame() {
    if (!TouchManager::areControlsAlive()) release();
    if (followsOffset) object().setPosition(Vec3(place(), object().position().z));
}

void TouchControl::onDisable() {
    release();
    if (picture) picture->setOn(false);
}

void TouchControl::onPointerDown(const PointerEvent& event) {
    // A second finger on a held control is ignored, so the first one keeps it.
    if (!event.isTouch || finger || !TouchManager::areControlsAlive()) return;
    InputDevice* pad = TouchManager::pad();
    if (!pad) return;
    finger = event.id;
    hold(event.position, *pad);
}

void TouchControl::onPointerDrag(const PointerEvent& event) {
    InputDevice* pad = TouchManager::pad();
    if (finger && *finger == event.id && pad) hold(event.position, *pad);
}

void TouchControl::onPointerUp(const PointerEvent& event, bool) {
    if (finger && *finger == event.id) release();
}

void TouchControl::release() {
    if (!finger) return;
    // Forgotten even when there is no pad left to tell.
    finger.reset();
    if (InputDevice* pad = TouchManager::pad()) letGo(*pad);
}

// --- TouchButton

void TouchButton::hold(Vec2, InputDevice& pad) { pad.press(control); }
void TouchButton::letGo(InputDevice& pad) { pad.release(control); }

// --- TouchStick

Vec2 TouchStick::offsetUnit() const { return Vec2(screen::size().y / 100); }

void TouchStick::onPointerDrag(const PointerEvent& event) {
    // This finger came down elsewhere or earlier. The call below then holds once more at the same
    // place, which changes nothing.
    if (centreOnFirstTouch && !isHeld()) onPointerDown(event);
    TouchControl::onPointerDrag(event);
}

void TouchStick::hold(Vec2 finger, InputDevice& pad) {
    if (!centre) centre = centreOnFirstTouch ? finger : Vec2(object().position());
    // With a screen 1000 high and a reach of 10, the end is 100 pixels away: a finger 50 to the
    // right pushes 0.5, and one 300 away gives 3, which is cut to 1 in the same direction.
    Vec2 push = (finger - *centre) / (reach * offsetUnit());
    if (const float way = glm::length(push); way > 1) push /= way;
    pad.setStick(stick, push);
    show(*centre, push);
}

void TouchStick::letGo(InputDevice& pad) {
    centre.reset();
    pad.setStick(stick, Vec2(0));
    show(Vec2(object().position()), Vec2(0));
}

void TouchStick::show(Vec2 centre, Vec2 push) const {
    const auto put = [](const Ref<SceneObject>& object, Vec2 place) {
        if (object) object->setPosition(Vec3(place, object->position().z));
    };
    put(picture, centre);
    put(knob, centre + push * reach * offsetUnit());
}
