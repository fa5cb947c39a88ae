/*
 * Heals the player to full when he touches it and then removes itself, or does so unused once its
 * time has run out.
 */
#include "game/world/objects/healing/heal_box.h"

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"

COMPONENT(HealBox, Component, FIELDS(timeFromStartToExist))

void HealBox::onStep() {
    if (countDown(timeFromStartToExist, Clock::stepTime)) object().destroy();
}

void HealBox::onTriggerStay(Collider& other) {
    if (other.object().tag != "Player") return;
    if (PlayerGlobal::instance) PlayerGlobal::instance->HealToFull();
    object().destroy();
}
