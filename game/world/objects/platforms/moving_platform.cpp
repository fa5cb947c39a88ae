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
    platformBelow = gSensor ? gSensor->currentMovingPlatform : nullptr;
    if (!platformBelow) return;
    Vec3 place = object().position() + platformBelow->deltaPos;
    if (platformBelow->forceYPos) place.y = platformBelow->object().position().y;
    const Vec3 angles = object().eulerAngles() + Vec3(0, platformBelow->deltaRot, 0);
    object().setPose(place, fromEuler(angles));
    if (mover) mover->AbsorbCurrentAngle();
}
