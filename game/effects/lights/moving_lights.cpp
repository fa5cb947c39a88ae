/*
 * Moves lights or varies their brightness by phases and timers that advance with time. The
 * circling and swelling lights work out each value from a fixed base and a phase, so errors don't
 * build up, while the scrolling one adds to its position. The neon sign switches between two
 * states, each of which sets the time until the next switch.
 */
#include "game/effects/lights/moving_lights.h"

#include <numbers>

#include "engine/core/looks.h"
#include "engine/render/drawable.h"
#include "engine/render/light.h"

COMPONENT(LightWobbler, Component, FIELDS(speed, moveDistance))
COMPONENT(ForestLight, Component, FIELDS(intensity, intensityVariation, speed, offsetTime))
COMPONENT(ScrollLight, Component, FIELDS(velocity))
COMPONENT(NeonFlicker, Component,
          FIELDS(color, onIntensity, offIntensity, onTime, offTime) CALLS(on, off, flipModifer))

namespace {
constexpr float wholeTurn = 2 * std::numbers::pi_v<float>;
}

void LightWobbler::onStart() { startPos = object().localPosition(); }

void LightWobbler::onStep() {
    sineValue = repeat(sineValue - Clock::stepTime * speed, wholeTurn);
    // The starting place is the centre of the circle, so the object is always `moveDistance` away
    // from it once it moves.
    const Vec3 offset{std::sin(sineValue), std::cos(sineValue), 0};
    object().setLocalPosition(startPos + offset * moveDistance);
}

void ForestLight::onStart() {
    need(*this, lightSource);
    // An offset of 0.25 begins a quarter of a round on, which keeps lights of equal speed out of
    // step.
    timer = offsetTime * wholeTurn;
}

void ForestLight::onFrame() {
    timer = repeat(timer - Clock::frameTime() * speed, wholeTurn);
    // Intensity 1 with variation 0.3 runs between 0.7 and 1.3.
    lightSource->intensity = intensity + intensityVariation * std::sin(timer);
}

void ScrollLight::onFrame() {
    object().setPosition(object().position() + velocity * Clock::frameTime());
}

// --- NeonFlicker

void NeonFlicker::onStart() { need(*this, mesh); }

void NeonFlicker::onFrame() {
    timer -= Clock::frameTime();
    // `timer` begins at 0 and `flicker` at false, so the first frame lights the sign.
    if (timer <= 0) flicker ? off() : on();
    modTimer -= Clock::frameTime();
    if (modTimer <= 0) flipModifer();
}

void NeonFlicker::flipModifer() {
    constexpr float steady = 4;
    modTimer = looks().range(1.0f, 3.0f);
    // The exact comparison works because `modifier` only ever holds 1 or `steady`. A change counts
    // from the next `on`; the time already running isn't touched.
    modifier = modifier == steady ? 1 : steady;
}

void NeonFlicker::on() {
    flicker = true;
    // With `onTime` 1 the sign stays lit for up to 1 second, or up to 4 while `modifier` is 4.
    timer = looks().value() * onTime * modifier;
    shine(onIntensity);
}

void NeonFlicker::off() {
    flicker = false;
    timer = looks().value() * offTime;
    shine(offIntensity);
}

void NeonFlicker::shine(float intensity) {
    mesh->properties.set("_EmissionColor", color * intensity);
}
