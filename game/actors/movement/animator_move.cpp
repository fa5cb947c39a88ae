#include "game/actors/movement/animator_move.h"

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/actors/movement/footing.h"
#include "game/core/globals.h"

COMPONENT(AnimatorMove, Component)

void AnimatorMove::onStart() {
    if (object().parent()) body = object().parent()->get<Body>();
}

namespace {

bool isInTheWay(Vec3 feet, Vec3 way) {
    constexpr float height = 0.5f;  // above steps and slopes
    constexpr float wallDistance = 1;
    constexpr float othersDistance = 0.85f;  // from the middle of one to the skin of another
    // Whoever is moved by his clips doesn't notice that he pushes into somebody, into a railing, or into
    // bars that are about to rise.
    static const LayerMask others = LayerMask::of({"Player", "Enemy", "EnemyBlocker", "NoArrows"});
    const auto meets = [&](float reach, LayerMask whom) {
        return physics::ray(feet + axis::up * height, way, reach, whom, physics::Triggers::ignore)
            .has_value();
    };
    return meets(wallDistance, Globals::instance->solidLayers) || meets(othersDistance, others);
}

}  // namespace

void AnimatorMove::onRootMotion(Vec3 move, Quat) {
    SceneObject* mover = object().parent();
    if (!Globals::instance || !mover || move == Vec3(0)) return;
    const Vec3 feet = mover->position();
    if (body && (isInTheWay(feet, move) || leadsOverEdge(feet, move))) return;
    mover->setPosition(feet + move);
}
