/*
 * Lobs an object along an arc to a target and breaks the pot it carries there. ThrowAt sets the
 * two ends of the flight and onFrame then moves it, until the flight is used up and land() runs.
 * Drop reaches the same land() early, from wherever the object is.
 */
#include "game/world/objects/pots/hurl_pot.h"

#include "game/actors/player_global.h"
#include "game/world/objects/pots/pot.h"

COMPONENT(HurlPot, Component,
          FIELDS(elevationCurve, timeInAir, maxHeight, rotationSpeed, inAir, trackingTime)
              CALLS(ThrowAt, SetTrackingTime, Drop))

void HurlPot::onStart() {
    startPos = object().position();
    thePot = object().getInChildren<Pot>();
    rotationVector = unit(Vec3(chance().range(-1.0f, 1.0f), 0, chance().range(-1.0f, 1.0f)));
    // Both draws can be 0, and a zero vector gives no axis to turn about.
    if (rotationVector == Vec3(0)) rotationVector = axis::right;
    startScale = object().localScale().x;
}

void HurlPot::ThrowAt(Vec3 pos) {
    startPos = object().position();
    endPos = pos + axis::up;
    tween = 0;
    inAir = true;
}

void HurlPot::onFrame() {
    if (startScale < 1 && scaleTween < 1) grow();
    if (inAir) fly();
}

void HurlPot::grow() {
    constexpr float growth = 2;  // a second
    scaleTween += growth * Clock::frameTime();
    object().setLocalScale(Vec3(blend(startScale, 1, scaleTween)));
}

void HurlPot::fly() {
    // Moving only the end bends the rest of the flight, as start and progress stay. When the time
    // runs out, the last place seen remains the target.
    if (trackingTime > 0) {
        countDown(trackingTime, Clock::frameTime());
        if (PlayerGlobal::instance) endPos = PlayerGlobal::instance->object().position();
    }
    // The cap makes the last value exactly 1, which the test for landing needs: 0.95 + 0.1 gives
    // 1.
    tween = std::min(tween + Clock::frameTime() / timeInAir, 1.0f);
    angle += rotationSpeed * Clock::frameTime();
    object().setPose(blend(startPos, endPos, tween) + axis::up * elevationCurve(tween) * maxHeight,
                     turnAbout(rotationVector, angle));
    if (tween == 1) land();
}

void HurlPot::land() {
    constexpr float damage = 20;
    inAir = false;
    const Vec3 here = object().position();
    landed(here);
    if (thePot) {
        // Moved out first, so that the pot and what it leaves under its parent do not go when this
        // object is destroyed.
        thePot->object().setParent(object().parent());
        thePot->ReceiveDamage({.damage = damage, .poise = damage, .from = here - axis::up});
    }
    object().destroy();
}
