/*
 * Scales its object along a sine around the size taken at start, and restores that size when
 * disabled.
 */
#include "game/world/objects/pulser.h"

COMPONENT(Pulser, Component, FIELDS(speed, strength))

void Pulser::onFrame() {
    sine += speed * Clock::frameTime();
    object().setLocalScale(size * (1 + std::sin(sine) * strength));
}

void Pulser::onDisable() {
    // The size is still zero before onStart, and a scale of zero would hide the object.
    if (size != Vec3(0)) object().setLocalScale(size);
}
