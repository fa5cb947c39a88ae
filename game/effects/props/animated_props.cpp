/*
 * Turns, scales or moves objects a little each frame. The two billboards add up their own phase
 * from the frame time, while RainControl takes its place afresh from the camera rig.
 */
#include "game/effects/props/animated_props.h"

#include "engine/render/camera.h"
#include "game/actors/player_global.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(BillboardRotation, Component, FIELDS(scaleWobble, scaleSpeed))
COMPONENT(BillboardAndRotate, Component, FIELDS(startAngle, rotateSpeed))
COMPONENT(RainControl, Component)

void BillboardRotation::onStart() { baseScale = object().localScale(); }

void BillboardRotation::onLateFrame() {
    if (const Camera* camera = PlayerGlobal::GetCamera())
        object().setRotation(lookAlong(camera->object().position() - object().position()));
    if (scaleSpeed <= 0) return;
    scale += Clock::frameTime() * scaleSpeed;
    // The sine is brought into 0 to 1, so the size never falls below its base: a wobble of 0.2
    // starts at 1.1 and swings between 1 and 1.2.
    object().setLocalScale(baseScale * (1 + scaleWobble * (0.5f * std::sin(scale) + 0.5f)));
}

void BillboardAndRotate::onLateFrame() {
    currentAngle = repeat(currentAngle + rotateSpeed * Clock::frameTime(), 360);
    object().setLocalRotation(fromEuler({0, 0, currentAngle}));
}

void RainControl::onFrame() {
    constexpr float height = 60;
    if (const auto* rig = CameraMovementControl::instance.get())
        object().setPosition(rig->object().position() + axis::up * height);
}
