#include "game/actors/movement/animator_move.h"

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/core/globals.h"

COMPONENT(AnimatorMove, Component)

void AnimatorMove::onStart() {
    if (object().parent()) body = object().parent()->get<Body>();
}

void AnimatorMove::onRootMotion(Vec3 move, Quat) {
    constexpr float wallDistance = 1;
    SceneObject* mover = object().parent();
    if (!Globals::instance || !mover || move == Vec3(0)) return;
    const Vec3 here = mover->position();
    if (body && physics::ray(here, move, wallDistance, Globals::instance->solidLayers)) return;
    mover->setPosition(here + move);
}
