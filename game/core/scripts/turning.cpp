/*
 * Moves, scales and turns objects a little each frame, by sines, a curve, growing angles or the
 * direction of another object. Running values wrap round and so stay small however long the game
 * lasts. The sines count in radians, the turning angles in degrees.
 */
#include "game/core/scripts/turning.h"

#include "game/places/light_night.h"

COMPONENT(SineFloat, Component, FIELDS(sineSpeed, sineMax))
COMPONENT(SineScale, Component, FIELDS(curve, maxTime))
COMPONENT(SineRotator, Component, FIELDS(maxAngle, speed))
COMPONENT(RotateObject, Component)
COMPONENT(Rotator, Component, FIELDS(speed, axis, local, nightAffected, nightModifier, takeZStart))
COMPONENT(Spinner, Component, FIELDS(speed))
COMPONENT(DynamicRotateToAxis, Component, FIELDS(reference, targetDirection))

namespace {
constexpr float fullTurn = glm::radians(360.0f);
}

void SineFloat::onStart() {
    startPos = object().position();
    // The random start, and a pace of 70 to 100 percent of the set speed, keep neighbouring
    // objects out of step.
    sineValue = float(chance().range(0, 100));
    sineSpeed *= chance().range(0.7f, 1.0f);
}

void SineFloat::onFrame() {
    sineValue = repeat(sineValue + Clock::frameTime() * sineSpeed, fullTurn);
    // Measured from startPos and not from the last place, so errors don't add up.
    object().setPosition(startPos + axis::up * std::sin(sineValue) * sineMax);
}

void SineScale::onStart() { tween = chance().value(); }

void SineScale::onFrame() {
    if (maxTime > 0) tween = repeat(tween + Clock::frameTime() / maxTime, 1);
    object().setLocalScale(Vec3(curve(tween)));
}

void SineRotator::onFrame() {
    value = repeat(value + Clock::unscaledFrameTime() * speed, fullTurn);
    object().setRotation(turnAbout(axis::forward, maxAngle * std::sin(value)));
}

void RotateObject::onFrame() {
    constexpr float speed = 15;
    object().setRotation(turnAbout(axis::up, speed * Clock::frameTime()) * object().rotation());
}

void Rotator::onStart() {
    // onFrame replaces the whole rotation, so this one angle is all that is kept of the pose in
    // the scene.
    const Vec3 angles = object().eulerAngles();
    angle = takeZStart ? angles.z : angles.y;
}

void Rotator::onFrame() {
    const Quat turn = turnAbout(axis, angle);
    local ? object().setLocalRotation(turn) : object().setRotation(turn);
    const bool isSlower = nightAffected && LightNight::nightTime;
    // A speed of 90 with a nightModifier of 0.5 turns 45 degrees a second at night.
    angle = repeat(angle + speed * Clock::frameTime() * (isSlower ? nightModifier : 1), 360);
}

void Spinner::onFrame() {
    object().setRotation(turnAbout(axis::up, angle));
    angle = repeat(angle + speed, 360);
}

void DynamicRotateToAxis::onLateFrame() {
    if (reference) object().setRotation(lookAlong(reference->forward(), targetDirection));
}
