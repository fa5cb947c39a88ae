#include "game/actors/movement/animator_move.h"

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/core/globals.h"

COMPONENT(AnimatorMove, Component)

void AnimatorMove::onStart() {
    if (object().parent()) body = object().parent()->get<Body>();
}

namespace {

/// Whoever is moved by his clips doesn't notice that he pushes into somebody.
bool meetsSomebody(Vec3 feet, Vec3 way) {
    constexpr float height = 0.5f, reach = 0.85f;  // from the middle of one to the skin of another
    static const LayerMask others = LayerMask::of({"Player", "Enemy"});
    return physics::ray(feet + axis::up * height, way, reach, others, physics::Triggers::ignore)
        .has_value();
}

}  // namespace

void AnimatorMove::onRootMotion(Vec3 move, Quat) {
    constexpr float wallDistance = 1;
    SceneObject* mover = object().parent();
    if (!Globals::instance || !mover || move == Vec3(0)) return;
    const Vec3 here = mover->position();
    if (body && (physics::ray(here, move, wallDistance, Globals::instance->solidLayers) ||
                 meetsSomebody(here, move)))
        return;
    mover->setPosition(here + move);
}
