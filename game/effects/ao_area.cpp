/*
 * Fades the base colour of the camera's ambient occlusion to the area's own when something enters.
 * Entering the current area again changes nothing.
 */
#include "game/effects/ao_area.h"

#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(AOArea, Component, FIELDS(color, fadeTime))

void AOArea::onStart() {
    if (const auto* rig = CameraMovementControl::instance.get())
        aoControl = rig->object().getInChildren<AmbientOcclusion>(true);
}

void AOArea::onTriggerEnter(Collider&) {
    if (currentArea == this) return;
    currentArea = this;
    // The camera rig may not have been there at the start, so it is looked for again.
    if (!aoControl) onStart();
    if (!aoControl) return;
    startColor = aoControl->settings.baseColour;
    timer = 1;
}

void AOArea::onFrame() {
    if (timer <= 0 || !aoControl) return;
    timer = std::max(timer - Clock::frameTime() / fadeTime, 0.0f);
    aoControl->settings.baseColour = blend(startColor, color, 1 - timer);
}
