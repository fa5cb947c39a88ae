/*
 * Scales a light's intensity by its distance from the camera and switches it off where nothing is
 * left. The flickering kind first moves range and intensity towards random goals, then goes
 * through the same distance check and the same writing of the result.
 */
#include "game/effects/lights/light_distance_control.h"

#include "engine/core/looks.h"
#include "engine/render/light.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(LightDistanceControl, Component, FIELDS(fadeDistance, baseRadius))
COMPONENT(LightFlicker, LightDistanceControl,
          FIELDS(range, rangeVariation, intensity, intensityVariation, frequency,
                 forceLightFreqOverride, lerpSpeed) CALLS(flicker))

void LightDistanceControl::onStart() {
    need(*this, lightSource);
    thisIntensity = lightSource->intensity;
}

void LightDistanceControl::onFrame() {
    checkDistance();
    applyIntensity(thisIntensity);
}

void LightDistanceControl::checkDistance() {
    const auto* rig = CameraMovementControl::instance.get();
    // Without a camera rig the last multiplier stays in force.
    if (!rig) return;
    const float away = distance(rig->object().position(), object().position());
    const float bright = std::max(lightSource->range, fadeDistance);
    // With a range of 10 and the default distances, a light 57.5 away gets 1 - 17.5 / 35 = 0.5,
    // and from 75 on it is off.
    distanceMultiplier = clamp01(1 - (away - bright) / baseRadius);
}

void LightDistanceControl::applyIntensity(float intensity) {
    // Starts from the intensity passed in, not the light's own, which is already scaled and would
    // shrink again with each frame.
    lightSource->intensity = distanceMultiplier * intensity;
    lightSource->setEnabled(distanceMultiplier > 0);
}

// --- LightFlicker

void LightFlicker::onFrame() {  // instead of the base's: its intensity wavers
    timer -= Clock::frameTime();
    // The timer starts at 0, so the first frame picks goals before they are used.
    if (timer <= 0) flicker();
    const float share = Clock::frameTime() * lerpSpeed;
    lightSource->range = blend(lightSource->range, newRange, share);
    checkDistance();
    thisIntensity = blend(thisIntensity, newIntensity, share);
    applyIntensity(thisIntensity);
}

void LightFlicker::flicker() {
    constexpr float shortest = 0.3f;
    if (!forceLightFreqOverride) frequency = std::max(frequency, shortest);
    timer = frequency + looks().range(0.0f, frequency);
    // One deviation serves both, so with positive variations a wider light is also a brighter one.
    // Range 10 with variation 4 gives 8 to 12.
    const float deviation = looks().range(-0.5f, 0.5f);
    newRange = range + deviation * rangeVariation;
    newIntensity = intensity + deviation * intensityVariation;
}
