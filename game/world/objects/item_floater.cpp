/*
 * Writes the item's local height and turn anew in each frame, so it is moved by moving its parent.
 * Random starts keep neighbours out of step. A rotationSpeed of 2 makes 120 degrees a second.
 */
#include "game/world/objects/item_floater.h"

COMPONENT(ItemFloater, Component, FIELDS(yDistance, ySpeed, rotationSpeed))

void ItemFloater::onStart() {
    angle = chance().range(0.0f, 360.0f);
    ySine = chance().range(0.0f, 360.0f);
}

void ItemFloater::onFrame() {
    const float sixtieths = Clock::frameTime() * 60;
    if (rotationSpeed > 0) {
        angle = std::fmod(angle + rotationSpeed * sixtieths, 360.0f);
        object().setLocalRotation(fromEuler({0, angle, 0}));
    }
    ySine += ySpeed * sixtieths;
    object().setLocalPosition(axis::up * std::sin(ySine) * yDistance);
}
