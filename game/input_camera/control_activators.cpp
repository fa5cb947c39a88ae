/*
 * Switches objects and the on-screen controls to suit the device. One component holds the touch
 * controls off every frame, another turns them on once when it is created, and two show one hint
 * while hiding its counterpart.
 */
#include "game/input_camera/control_activators.h"

#include "engine/input/touch_controls.h"
#include "game/input_camera/buttons.h"

COMPONENT(DisableTouchControlsOnTitleScreen, Component)
COMPONENT(StartTouchControlsOnAwake, Component)
COMPONENT(MobileControlTutorialActivator, Component, FIELDS(gamepadObject, touchObject))
COMPONENT(ControlActivator, Component, FIELDS(gamepadObject, mouseObject))

namespace {

// Either may be unset; the other is switched all the same.
void show(const Ref<SceneObject>& one, const Ref<SceneObject>& notOther) {
    if (one) one->setOn(true);
    if (notOther) notOther->setOn(false);
}

}  // namespace

void DisableTouchControlsOnTitleScreen::onFrame() {
    if (TouchManager::instance) TouchManager::instance->setControlsOn(false);
}

void StartTouchControlsOnAwake::onCreate() {
    if (TouchManager::instance) TouchManager::instance->setControlsOn(true);
}

void MobileControlTutorialActivator::onStep() {
    // Type 0 gets the touch hint, any other type the pad's.
    if (Buttons::GetDeviceType() != 0)
        show(gamepadObject, touchObject);
    else
        show(touchObject, gamepadObject);
}

void ControlActivator::onStep() { show(gamepadObject, mouseObject); }
