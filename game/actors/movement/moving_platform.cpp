/*
 * Makes a character move and turn with the platform that his ground sensor reports. Each step
 * passes the followed object to the body, adds the platform's turn since the last step to the
 * rider, and may pin his height.
 */
#include "game/actors/movement/moving_platform.h"

#include "engine/physics/body.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/ground_sensor.h"

COMPONENT(MovingPlatform, Component, FIELDS(externalTransform, forceYPos))
COMPONENT(MovingPlatformRider, Component)

void MovingPlatformRider::onStart() { need(*this, gSensor, body, mover); }

void MovingPlatformRider::onStep() {
    MovingPlatform* below = gSensor->currentMovingPlatform.get();
    const bool isNew = below != platformBelow.get();
    platformBelow = below;
    body->rideOn(below ? &below->followed() : nullptr);
    if (!below) return;
    // Starts from the present angle; otherwise he would be turned by the difference between this
    // platform and an earlier one.
    if (isNew) seenTurn = below->followed().eulerAngles().y;
    turnAlong(below->followed());
    // The height comes from the platform's own object, even if it follows another transform.
    if (below->forceYPos) keepHeight(below->object().position().y);
}

void MovingPlatformRider::turnAlong(const SceneObject& platform) {
    const float turn = platform.eulerAngles().y;
    const float turned = angleDifference(std::exchange(seenTurn, turn), turn);
    if (turned == 0) return;
    object().setRotation(turnAbout(axis::up, turned) * object().rotation());
    mover->AbsorbCurrentAngle();
}

void MovingPlatformRider::keepHeight(float height) {
    Vec3 place = object().position();
    place.y = height;
    object().setPosition(place);
}
