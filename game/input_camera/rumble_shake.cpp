#include "game/input_camera/rumble_shake.h"

#include "engine/input/device.h"
#include "game/core/game_config.h"
#include "game/input_camera/buttons.h"

COMPONENT(RumbleShake, Component, FIELDS(linear, slow, fast, constant))

void RumbleShake::setCurve(RumbleCurve c) {
    switch (c) {
        case RumbleCurve::Linear: currCurve = &linear; break;
        case RumbleCurve::Slow: currCurve = &slow; break;
        case RumbleCurve::Fast: currCurve = &fast; break;
        case RumbleCurve::Constant: currCurve = &constant; break;
    }
}

void RumbleShake::Rumble(float str, float t, RumbleCurve c) {
    constexpr float shortest = 0.1f;
    if (!GameConfig::CanRumble()) return;
    const bool isBusy = maxTime > currTime;
    if (isBusy && (t < maxTime || str < currStrength)) return;
    setCurve(c);
    rumbleSide = 0;
    currTime = 0;
    currStrength = str;
    maxTime = t > 0 ? t : shortest;
    apply();
}

void RumbleShake::onFrame() {
    if (!currCurve || currTime >= maxTime) return;
    currTime += Clock::unscaledFrameTime();
    apply();
}

void RumbleShake::apply() const {
    InputDevice* pad = Buttons::GetLastUsedDevice();
    if (!pad || !GameConfig::CanRumble()) return;
    const Curve& curve = currCurve ? *currCurve : linear;
    const float strength = curve(clamp01(currTime / maxTime)) * currStrength * rumbleMultiplier;
    if (strength <= 0) return pad->stopVibration();
    pad->vibrate(strength * std::min(1 - rumbleSide, 1.0f),
                 strength * std::min(1 + rumbleSide, 1.0f));
}

void RumbleShake::StopAll() {
    if (InputDevice* pad = Buttons::GetLastUsedDevice()) pad->stopVibration();
    currTime = maxTime = 1;
    currCurve = &linear;
    apply();
}

void RumbleShake::SetRumbleMultiplier(float value) {
    logInfo("Set Rumble Modifier: ", value);
    rumbleMultiplier = value;
}

void RumbleShake::onDestroy() {
    if (InputDevice* pad = Buttons::GetLastUsedDevice()) pad->stopVibration();
}
