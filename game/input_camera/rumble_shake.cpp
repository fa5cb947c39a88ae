#include "game/input_camera/rumble_shake.h"

#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "game/actors/player_global.h"
#include "game/core/game_config.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(RumbleShake, Component, FIELDS(linear, slow, fast, constant))

namespace {

/// The player may have laid down the pad that shakes, and used the keyboard since.
void stopAllBut(const InputDevice* pad) {
    for (InputDevice* device : input::devices())
        if (device != pad) device->stopVibration();
}

}  // namespace

void RumbleShake::setCurve(RumbleCurve c) {
    switch (c) {
        case RumbleCurve::Linear: currCurve = &linear; break;
        case RumbleCurve::Slow: currCurve = &slow; break;
        case RumbleCurve::Fast: currCurve = &fast; break;
        case RumbleCurve::Constant: currCurve = &constant; break;
    }
}

void RumbleShake::Rumble(float str, float t, RumbleCurve c) {
    if (!GameConfig::CanRumble()) return;
    const bool isBusy = maxTime > currTime;
    if (isBusy && (t < maxTime || str < currStrength)) return;
    rumbleSide = 0;
    start(str, t, c);
}

void RumbleShake::RumbleRanged(float maxStr, Vec3 pos, float t, float fallOffDist, RumbleCurve c) {
    const Camera* camera = PlayerGlobal::GetCamera();
    const CameraMovementControl* rig = CameraMovementControl::instance.get();
    if (!GameConfig::CanRumble() || !rig || !camera) return;
    const Vec3 way = pos - rig->GetFocusPos();
    rumbleSide = glm::dot(unit(way), camera->object().right());
    const float share = 1 - glm::length(way) / fallOffDist;
    if (share > 0) start(share * maxStr, t, c);
}

void RumbleShake::start(float str, float t, RumbleCurve c) {
    constexpr float shortest = 0.1f;
    setCurve(c);
    currTime = 0;
    currStrength = str;
    maxTime = t > 0 ? t : shortest;
    apply();
}

void RumbleShake::onFrame() {
    if (!currCurve || currTime >= maxTime) return;
    currTime += Clock::unscaledFrameTime();
    // The pad would go on where a curve ends above 0, and where rumble is switched off meanwhile.
    if (currTime >= maxTime || !GameConfig::CanRumble()) return StopAll();
    apply();
}

void RumbleShake::apply() const {
    InputDevice* pad = Buttons::GetLastUsedDevice();
    if (!pad || !GameConfig::CanRumble()) return;
    stopAllBut(pad);
    const Curve& curve = currCurve ? *currCurve : linear;
    const float strength = curve(clamp01(currTime / maxTime)) * currStrength * rumbleMultiplier;
    if (strength <= 0) return pad->stopVibration();
    pad->vibrate(strength * std::min(1 - rumbleSide, 1.0f),
                 strength * std::min(1 + rumbleSide, 1.0f));
}

void RumbleShake::StopAll() {
    stopAllBut(nullptr);
    currTime = maxTime;
}

void RumbleShake::SetRumbleMultiplier(float value) {
    logInfo("Set Rumble Modifier: ", value);
    rumbleMultiplier = value;
}

void RumbleShake::onDestroy() { stopAllBut(nullptr); }

void rumble(float strength, float seconds, RumbleShake::RumbleCurve curve) {
    if (RumbleShake::instance) RumbleShake::instance->Rumble(strength, seconds, curve);
}

void rumbleFrom(Vec3 place, float strength, float seconds, float fallOffDist,
                RumbleShake::RumbleCurve curve) {
    if (RumbleShake::instance)
        RumbleShake::instance->RumbleRanged(strength, place, seconds, fallOffDist, curve);
}
