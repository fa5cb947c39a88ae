/*
 * Fades the camera's ambient occlusion to this area's colour on entry, and puts the camera's own
 * back when the area that is still current is destroyed.
 */
#include "game/input_camera/picture/ao_area.h"

#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(AOArea, Component, FIELDS(color, fadeTime))

void AOArea::findCamera() {
    if (const auto* rig = CameraMovementControl::instance.get())
        aoControl = rig->object().getInChildren<AmbientOcclusion>(true);
}

void AOArea::onTriggerEnter(Collider&) {
    if (!aoControl) findCamera();
    if (!aoControl || currentArea == this) return;
    startColor = aoControl->settings.baseColour;
    // Only the first area finds the camera's own colour; a later one would save that of its
    // predecessor.
    if (!currentArea) ownColor = startColor;
    currentArea = this;
    timer = 1;
}

void AOArea::onDestroy() {
    if (currentArea != this) return;
    currentArea = nullptr;
    if (aoControl) aoControl->settings.baseColour = ownColor;
}

void AOArea::onFrame() {
    if (timer <= 0 || !aoControl) return;
    timer = std::max(timer - Clock::frameTime() / fadeTime, 0.0f);
    aoControl->settings.baseColour = blend(startColor, color, 1 - timer);
}
