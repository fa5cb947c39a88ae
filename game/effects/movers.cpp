/*
 * Keeps objects floating, turning or changing size, from a phase or angle that advances with time.
 * The floating kinds share one sine step and the turning kinds mostly share helpers that write a
 * whole rotation, so other changes to the same position or rotation are overwritten. The sizes are
 * worked out from a stored scale or straight from a curve. Where a start value is random, copies
 * of an object don't move in step.
 */
#include "game/effects/movers.h"

#include "engine/core/looks.h"
#include "game/actors/player_global.h"
#include "game/rooms/light_night.h"

COMPONENT(SineFloat, Component, FIELDS(sineSpeed, sineMax))
COMPONENT(FloatingBouy, Component, FIELDS(speed, distance))
COMPONENT(PaintingFloat, Component, FIELDS(tweenSpeed, sineSpeed, sineMax))
COMPONENT(ItemFloater, Component, FIELDS(yDistance, ySpeed, rotationSpeed))
COMPONENT(Rotator, Component, FIELDS(speed, axis, local, nightAffected, nightModifier, takeZStart))
COMPONENT(Spinner, Component, FIELDS(speed))
COMPONENT(SineRotator, Component, FIELDS(maxAngle, speed))
COMPONENT(RotationSine, Component, FIELDS(speed))
COMPONENT(RotateObject, Component)
COMPONENT(DynamicRotateToAxis, Component, FIELDS(reference, targetDirection))
COMPONENT(Pulser, Component, FIELDS(speed, strength))
COMPONENT(SineScale, Component, FIELDS(curve, maxTime))
COMPONENT(SinWobbleScale, Component, FIELDS(wobblePower, curve, speed, randomOffset))

namespace {
constexpr float fullTurn = glm::radians(360.0f);
}

// --- What floats

Vec3 Floating::floatAround(Vec3 place, float speed, float height) {
    // Only the phase is kept from frame to frame. The offset is added to the `place` passed in,
    // never to the current position, so the object can't drift away.
    wave = repeat(wave + Clock::frameTime() * speed, fullTurn);
    return place + axis::up * std::sin(wave) * height;
}

void SineFloat::onStart() {
    startPos = object().position();
    // Any number of radians will do as a start, since the first step wraps it into one turn.
    wave = float(chance().range(0, 100));
    // Changes the field itself, once, so that copies drift apart in speed as well as in phase.
    sineSpeed *= chance().range(0.7f, 1.0f);
}

void SineFloat::onFrame() { object().setPosition(floatAround(startPos, sineSpeed, sineMax)); }

// Local position, so that it follows its parent.
void FloatingBouy::onFrame() { object().setLocalPosition(floatAround(startPos, speed, distance)); }

void PaintingFloat::onFrame() {
    if (const PlayerGlobal* player = PlayerGlobal::instance.get()) {
        const Vec3 way = unit(flat(player->object().position() - object().position()));
        const float share = Clock::frameTime() * tweenSpeed;
        object().setRotation(lookAlong(blend(object().forward(), way, share)));
    }
    object().setPosition(floatAround(startPos, sineSpeed, sineMax));
}

void ItemFloater::onStart() {
    angle = chance().range(0.0f, 360.0f);
    wave = chance().range(0.0f, 360.0f);
}

void ItemFloater::onFrame() {
    constexpr float sixtieths = 60;  // a second
    if (rotationSpeed > 0) {
        // A `rotationSpeed` of 2 makes 2 * 60 = 120 degrees a second, whatever the frame rate.
        angle = repeat(angle + rotationSpeed * sixtieths * Clock::frameTime(), 360);
        object().setLocalRotation(turnAbout(axis::up, angle));
    }
    // It floats around the parent's origin; a local position set in the level is overwritten.
    object().setLocalPosition(floatAround(Vec3(0), ySpeed * sixtieths, yDistance));
}

// --- What turns

void Turning::turn(Vec3 axis, float degrees, bool local) {
    // The angle is used before it advances, so the first frame shows the start angle itself.
    const Quat to = turnAbout(axis, angle);
    local ? object().setLocalRotation(to) : object().setRotation(to);
    angle = repeat(angle + degrees, 360);
}

void Turning::swing(Vec3 axis, float widest, float radians) {
    wave = repeat(wave + radians, fullTurn);
    object().setRotation(turnAbout(axis, widest * std::sin(wave)));
}

void Rotator::onStart() {
    const Vec3 angles = object().eulerAngles();
    // Only one of the object's angles is carried over. It should belong to the axis of the turn,
    // or the object jumps in the first frame.
    angle = takeZStart ? angles.z : angles.y;
}

void Rotator::onFrame() {
    const bool isSlower = nightAffected && LightNight::nightTime;
    turn(axis, speed * Clock::frameTime() * (isSlower ? nightModifier : 1), local);
}

void RotationSine::onFrame() {
    constexpr float widest = 30;
    wave = repeat(wave + Clock::frameTime() * speed * fullTurn, fullTurn);
    // The fixed -90 degrees keep it lying flat, while the other angle swings 30 degrees to each
    // side.
    object().setLocalRotation(fromEuler({-90, widest * std::sin(wave), 0}));
}

void RotateObject::onFrame() {
    constexpr float speed = 15;
    // Multiplies the present rotation instead of replacing it, which is why it can work together
    // with another turn. On the left, the step is about the world's up.
    object().setRotation(turnAbout(axis::up, speed * Clock::frameTime()) * object().rotation());
}

void DynamicRotateToAxis::onLateFrame() {
    if (reference) object().setRotation(lookAlong(reference->forward(), targetDirection));
}

// --- What changes its size

void Pulser::onFrame() {
    sine += speed * Clock::frameTime();
    // With `strength` 0.1 the size runs from 0.9 to 1.1 of the stored one.
    object().setLocalScale(size * (1 + std::sin(sine) * strength));
}

void Pulser::onDisable() {
    // A size of 0 means that `onStart` hasn't stored one yet; writing it would make the object
    // vanish.
    if (size != Vec3(0)) object().setLocalScale(size);
}

void SineScale::onStart() { tween = chance().value(); }

void SineScale::onFrame() {
    // With a `maxTime` of 0 or less the size stays at its random point on the curve, and nothing
    // is divided by 0.
    if (maxTime > 0) tween = repeat(tween + Clock::frameTime() / maxTime, 1);
    object().setLocalScale(Vec3(curve(tween)));
}

void SinWobbleScale::onStart() {
    startScale = object().localScale();
    // An offset of 3 gives up to 3 wobbles, of which the first frame keeps only the fraction.
    timer = looks().range(0.0f, randomOffset);
}

void SinWobbleScale::onFrame() {
    timer = repeat(timer + Clock::frameTime() * speed, 1);
    object().setLocalScale(startScale + wobblePower * curve(timer));
}
