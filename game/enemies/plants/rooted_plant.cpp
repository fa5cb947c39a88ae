/*
 * Gives rooted plants their shared start of an attack, their turning and their end. beginAttack
 * resets the turn, and turnToPlayer, called once a step, speeds it up again.
 */
#include "game/enemies/plants/rooted_plant.h"

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"

COMPONENT(RootedPlant, AI_Brain, FIELDS(rotationTime, weaponHitbox))

void RootedPlant::onStart() {
    AI_Brain::onStart();
    angle = object().eulerAngles().y;
    crumbling.take(object());
}

void RootedPlant::beginAttack(std::string_view clip) {
    attacking = true;
    endAim = false;
    accel = 0;
    trigger(clip);
}

void RootedPlant::turnToPlayer() {
    constexpr float ramp = 2;  // a second
    const float time = Clock::stepTime;
    // Reaches full pace after half a second, so each attack begins with a slow turn.
    if (accel < 1) accel += ramp * time;
    const Vec3 way = toPlayer();
    angle = blendAngle(angle, heading(way), time / rotationTime * accel);
    object().setRotation(turnAbout(axis::up, angle));
}

// --- The end

void RootedPlant::wither() {
    trigger("die");
    // A dead plant no longer stands in the way.
    for (Collider* one : object().getAllInChildren<Collider>()) one->setEnabled(false);
}

void RootedPlant::crumble() {
    constexpr float time = 1.2f;
    // 2.4 seconds until the decay reaches 2.
    crumbling.goOn(Clock::stepTime / time);
}
