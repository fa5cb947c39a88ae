#include "game/effects/props/animated_props.h"

#include <numbers>

#include "engine/core/looks.h"
#include "engine/render/camera.h"
#include "game/actors/player_global.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(BillboardRotation, Component, FIELDS(scaleWobble, scaleSpeed))
COMPONENT(BillboardAndRotate, Component, FIELDS(startAngle, rotateSpeed))
COMPONENT(RotationSine, Component, FIELDS(speed))
COMPONENT(SinWobbleScale, Component, FIELDS(wobblePower, curve, speed, randomOffset))
COMPONENT(RainControl, Component)

void BillboardRotation::onStart() { baseScale = object().localScale(); }

void BillboardRotation::onLateFrame() {
    if (const Camera* camera = PlayerGlobal::GetCamera())
        object().setRotation(lookAlong(camera->object().position() - object().position()));
    if (scaleSpeed <= 0) return;
    scale += Clock::frameTime() * scaleSpeed;
    object().setLocalScale(baseScale * (1 + scaleWobble * (0.5f * std::sin(scale) + 0.5f)));
}

void BillboardAndRotate::onLateFrame() {
    currentAngle = repeat(currentAngle + rotateSpeed * Clock::frameTime(), 360);
    object().setLocalRotation(fromEuler({0, 0, currentAngle}));
}

void RotationSine::onFrame() {
    constexpr float widest = 30;
    tween = repeat(tween + Clock::frameTime() * speed, 1);
    const float angle = widest * std::sin(2 * std::numbers::pi_v<float> * tween);
    object().setLocalRotation(fromEuler({-90, angle, 0}));
}

void SinWobbleScale::onStart() {
    startScale = object().localScale();
    timer = looks().range(0.0f, randomOffset);
}

void SinWobbleScale::onFrame() {
    timer = repeat(timer + Clock::frameTime() * speed, 1);
    object().setLocalScale(startScale + wobblePower * curve(timer));
}

void RainControl::onFrame() {
    constexpr float height = 60;
    if (const auto* rig = CameraMovementControl::instance.get())
        object().setPosition(rig->object().position() + axis::up * height);
}
