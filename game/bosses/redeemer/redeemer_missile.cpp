/*
 * Adds a ground marker and reuse to the throw of HurlSpore. ThrowAt clears what the last flight
 * left and shows the marker, frames spin it below the end point, and land() hides it and starts
 * the two seconds after which the object is switched off, unless it is destroyed at once.
 */
#include "game/bosses/redeemer/redeemer_missile.h"

#include "engine/render/mesh_renderer.h"

COMPONENT(RedeemerMissile, HurlSpore, FIELDS(target, deleteObject))

void RedeemerMissile::onStart() {
    HurlSpore::onStart();
    need(*this, target);
}

void RedeemerMissile::ThrowAt(Vec3 pos) {
    HurlSpore::ThrowAt(pos);
    target->setOn(true);
    landed = false;
    mScale = 0;
    landedTimer = 0;  // it may be thrown again before it was put away
    if (mesh) mesh->setEnabled(true);
}

void RedeemerMissile::onFrame() {
    const float time = Clock::frameTime();
    HurlSpore::onFrame();
    if (countDown(landedTimer, time)) object().setOn(false);
    spinMarker(time);
}

void RedeemerMissile::spinMarker(float time) {
    constexpr float growth = 5, largest = 0.4f, spin = 100;  // a second
    constexpr float belowEnd = 0.9f;                         // a little above the ground
    mScale = blend(mScale, 1, growth * time);
    forward = turnAbout(axis::up, spin * time) * forward;
    target->setLocalScale(Vec3(largest * mScale));
    target->setPose(endPos - axis::up * belowEnd, lookAlong(forward));
}

void RedeemerMissile::land() {
    constexpr float untilPutAway = 2;
    // Only ThrowAt here clears `landed`, so a further landing needs a new throw.
    if (landed) return;
    HurlSpore::land();
    target->setOn(false);
    landedTimer = untilPutAway;
    if (deleteObject) object().destroy();
}
