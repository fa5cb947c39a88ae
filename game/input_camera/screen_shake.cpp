#include "game/input_camera/screen_shake.h"

#include "engine/core/random.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(ScreenShake, Component, FIELDS(ShakeUnits, offsetX, offsetY))
COMPONENT(VirtualScreenShake, VirtualCameraExtension)

void ScreenShake::onStart() {
    instance = this;
    logInfo("**** SET SCREEN SHAKE CAMERA: ", object().name);
    basePos = object().localPosition();
}

// --- Asking for it

bool ScreenShake::Channel::start(float newPower, int numFrames, float finalPower) {
    if (newPower < power || numFrames <= 0) return false;
    power = newPower;
    frames = numFrames;
    damp = finalPower >= 0 ? (finalPower - newPower) / float(numFrames) : 0;
    return true;
}

void ScreenShake::SetMasterShake(float value) {
    MasterShake = value;
    logInfo("Master Screenshake set to: ", value);
}

float ScreenShake::CalculateFalloffMultiplier(Vec3 sourcePoint) {
    constexpr float fullWithin = 30, fadesOver = 30;
    const CameraMovementControl* rig = CameraMovementControl::instance.get();
    if (!rig) return 1;
    const float beyond = (distance(sourcePoint, rig->object().position()) - fullWithin) / fadesOver;
    return beyond < 0 ? 1 : clamp01(1 - beyond * beyond);
}

namespace {
float heardFrom(const SceneObject* source) {
    return source ? ScreenShake::CalculateFalloffMultiplier(source->position()) : 1;
}
}  // namespace

void ScreenShake::Shake(float p, int numFrames, float finalPower, const SceneObject* source) {
    ShakeXY(p, p, numFrames, finalPower, source);
}

void ScreenShake::ShakeXY(float xp, float yp, int numFrames, float finalPower,
                          const SceneObject* source) {
    ShakeX(xp, numFrames, finalPower, source);
    ShakeY(yp, numFrames, finalPower, source);
}

void ScreenShake::ShakeX(float power, int numFrames, float finalPower, const SceneObject* source) {
    if (instance) instance->x.start(power * heardFrom(source), numFrames, finalPower);
}

void ScreenShake::ShakeY(float power, int numFrames, float finalPower, const SceneObject* source) {
    if (instance) instance->y.start(power * heardFrom(source), numFrames, finalPower);
}

void ScreenShake::ShakeVector(Vec2 dir, float power, int numFrames, float finalPower,
                              const SceneObject* source) {
    if (!instance) return;
    if (instance->vector.start(power * heardFrom(source), numFrames, finalPower))
        instance->shakeVector = unit(dir);
}

void ScreenShake::Recoil(Vec3 dir, float power, int numFrames, const SceneObject* source) {
    if (!instance || power < 0) return;
    instance->recoil = {};
    instance->recoil.start(power * heardFrom(source), numFrames, 0);
    instance->recoilVector = unit(dir);
}

void ScreenShake::StopShake() {
    if (instance) instance->x = instance->y = {};
}

// --- Shaking

void ScreenShake::Channel::step() {
    if (frames <= 0) return;
    power += damp;
    if (--frames == 0) power = 0;
}

void ScreenShake::onStep() {
    instance = this;
    for (Channel* channel : {&x, &y, &vector, &recoil}) channel->step();
}

void ScreenShake::onFrame() {
    if (Clock::timeScale() <= 0) return;
    const auto some = [] { return chance().range(-0.5f, 0.5f); };
    const Vec2 along = shakeVector * some() * vector.power;
    const Vec2 across((x.power + offsetX) * some(), (y.power + offsetY) * some());
    const Vec3 back = object().directionToLocal(recoilVector * some() * recoil.power);
    finalOffset = (Vec3(along + across, 0) + back) * ShakeUnits;
    object().setLocalPosition(basePos + finalOffset * MasterShake);
}

void VirtualScreenShake::afterAim(CameraState& state) {
    if (!ScreenShake::instance) return;
    const Vec3 offset = state.rotation * ScreenShake::instance->GetOffset();
    state.position += offset;
    if (state.lookAt) *state.lookAt += offset;
}
