/*
 * Short rays downwards tell floor from a drop, and each step a walking character's velocity is
 * checked against them before he gets there. Velocity that leads over an edge is bent along it or
 * cut to its vertical part.
 */
#include "game/actors/movement/footing.h"

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/core/globals.h"

COMPONENT(Footing, Component)

bool isFooting(Vec3 feet) {
    constexpr float above = 1;  // ground that rises as steeply as anybody climbs
    constexpr float step = 0.9f;
    return !Globals::instance || physics::ray(feet + axis::up * above, -axis::up, above + step,
                                              Globals::instance->solidLayers);
}

bool leadsOverEdge(Vec3 feet, Vec3 way) {
    constexpr float ahead = 0.7f;
    const Vec3 step = unit(flat(way)) * ahead;
    // Whoever has no floor below him already is falling, and isn't held back.
    return step != Vec3(0) && !isFooting(feet + step) && isFooting(feet);
}

void Footing::onStart() {
    need(*this, body);
    control = object().get<CharacterMovementControl>();
}

void Footing::onStep() {
    constexpr float leaps = 2;  // upwards
    constexpr float aside = 50;
    const Vec3 speed = body->velocity(), feet = object().position();
    const bool isThrown = control && control->externalForceVelocity != Vec3(0);
    if (isThrown || body->isKinematic || speed.y > leaps || !leadsOverEdge(feet, speed)) return;
    Vec3 along(0);
    for (const float angle : {-aside, aside}) {
        const Vec3 way = unit(turnAbout(axis::up, angle) * flat(speed));
        // Keeps the share of the speed that points this way, about 0.64 at 50 degrees. If both
        // sides have floor the second wins; if neither has, he stops.
        if (!leadsOverEdge(feet, way)) along = way * dot(way, speed);
    }
    body->setVelocity({along.x, speed.y, along.z});
}
