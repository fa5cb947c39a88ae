/*
 * Measures how far a platform travels in each step and adds the same travel to a character
 * standing on it. The rider takes the platform from the ground sensor on its own object and works
 * out the travel from the last pose it saw itself, so it doesn't matter which of the two steps
 * first.
 */
#include "game/world/objects/platforms/moving_platform.h"

#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/ground_sensor.h"

COMPONENT(MovingPlatform, Component, FIELDS(externalTransform, forceYPos))
COMPONENT(MovingPlatformRider, Component)

// --- MovingPlatform

void MovingPlatform::onStart() {
    oldPos = followed().position();
    oldRot = followed().eulerAngles().y;
}

void MovingPlatform::onStep() {
    const Vec3 place = followed().position();
    const float turn = followed().eulerAngles().y;
    deltaPos = place - std::exchange(oldPos, place);
    deltaRot = angleDifference(std::exchange(oldRot, turn), turn);
}

// --- MovingPlatformRider

void MovingPlatformRider::onStart() {
    mover = object().get<CharacterMovementControl>();
    gSensor = object().get<GroundSensor>();
}

void MovingPlatformRider::onStep() {
    MovingPlatform* below = gSensor ? gSensor->currentMovingPlatform.get() : nullptr;
    const bool isNew = below != platformBelow.get();
    platformBelow = below;
    if (!below) return;
    const Vec3 there = below->followed().position();
    const float turn = below->followed().eulerAngles().y;
    const Vec3 moved = there - std::exchange(seenPos, there);
    const float turned = angleDifference(std::exchange(seenRot, turn), turn);
    // On a new platform seenPos and seenRot still belong to an earlier one, or are zero, so their
    // differences would fling the rider away. The platform's own deltas stand in for this one
    // step.
    Vec3 place = object().position() + (isNew ? below->deltaPos : moved);
    // The height is that of the platform's own object, even where externalTransform gives the
    // travel.
    if (below->forceYPos) place.y = below->object().position().y;
    const Vec3 angles = object().eulerAngles() + Vec3(0, isNew ? below->deltaRot : turned, 0);
    object().setPose(place, fromEuler(angles));
    if (mover) mover->AbsorbCurrentAngle();
}
