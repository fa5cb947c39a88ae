/*
 * Crumbles from its start at half a unit a second, so it is destroyed after about four seconds.
 */
#include "game/enemies/plants/ragdoll_plant.h"

COMPONENT(RagdollPlant, Component)

void RagdollPlant::onStart() { crumbling.take(object()); }

void RagdollPlant::onFrame() {
    constexpr float pace = 0.5f;  // a second
    if (crumbling.goOn(pace * Clock::frameTime())) object().destroy();
}
