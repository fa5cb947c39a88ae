/*
 * Lets an arrow stay in the wall after its flight and come back while the bow is held. Shooting
 * remembers the arrow, and CanShoot is false as long as it is remembered. Each Held then runs one
 * step of Recall, until the arrow arrives or its time is up and it is destroyed.
 */
#include "game/bosses/lord_of_walls/returning_arrow.h"

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/actors/player_global.h"
#include "game/core/globals.h"

COMPONENT(ReturningArrow, PiercingArrow)
COMPONENT(ArrowReturnPower, _ArrowPower)

// --- The arrow

void ReturningArrow::onStart() {
    PiercingArrow::onStart();
    startScale = object().localScale();
}

bool ReturningArrow::Recall(Vec3 point) {
    constexpr float near = 2, acceleration = 30;
    constexpr float longest = 3;  // seconds: in a corner the walls hold it back
    alive = true;
    // Not set back anywhere, as the arrow is destroyed at the end of its recall.
    recalledFor += Clock::stepTime;
    const Vec3 way = point - object().position();
    if (length(way) < near || recalledFor > longest) return true;
    velocity += unit(way) * acceleration * Clock::stepTime;
    if (body) {
        // endAtWall made it kinematic, and it has to be loose again for the velocity to move it.
        body->isKinematic = false;
        body->setVelocity(velocity);
    }
    return false;
}

/// It sticks there, far enough out to come loose again.
void ReturningArrow::endAtWall() {
    constexpr float out = 0.8f;
    // Needs the velocity of the flight, so it comes before that is cleared.
    object().setPosition(deathContactPoint - unit(velocity) * out);
    velocity = Vec3(0);
    alive = false;
    if (body) {
        body->setVelocity(velocity);
        body->isKinematic = true;
    }
    object().setLocalScale(startScale);
}

// --- The bow

void ArrowReturnPower::Held() {
    if (!arrowReturnInstance) return _ArrowPower::Held();
    if (arrowReturnInstance->Recall(object().position())) {
        arrowReturnInstance->object().destroy();
        arrowReturnInstance = nullptr;
    }
}

void ArrowReturnPower::shootArrow() {
    arrowReturnInstance = arrowInstance ? arrowInstance->object().get<ReturningArrow>() : nullptr;
    keepOutOfWalls();
    _ArrowPower::shootArrow();
}

/// Where he stands beside a wall, his hand is in it: then the arrow sets out from his chest.
void ArrowReturnPower::keepOutOfWalls() {
    constexpr float chestHeight = 1.4f;
    const SceneObject* lord = object().parent();
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!arrowInstance || !lord || !player || !Globals::instance) return;
    SceneObject& arrow = arrowInstance->object();
    const Vec3 chest = lord->position() + axis::up * chestHeight;
    // This runs before the base shoots. With something solid between chest and arrow, both
    // starting point and direction are replaced, and the shot goes level toward the player.
    if (!physics::lineBlocked(chest, arrow.position(), Globals::instance->solidLayers)) return;
    arrow.setPosition(chest);
    direction = unit(flat(player->object().position() - chest));
}
