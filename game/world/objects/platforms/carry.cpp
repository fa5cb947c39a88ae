/*
 * Moves platforms, through their body where they have one, and tests whether a player or enemy is
 * inside a box.
 */
#include "game/world/objects/platforms/carry.h"

#include <array>

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

void carryTo(SceneObject& platform, Vec3 place) {
    if (Body* body = platform.get<Body>())
        body->moveTo(place);
    else
        platform.setPosition(place);
}

bool wouldEnclose(const BoxCollider& box, const Pose& place) {
    constexpr float skin = 0.05f;
    std::array<physics::Hit, 1> hits;
    // A sweep of length 0 tests for overlap on the spot; the box is 0.1 shorter along each axis,
    // so mere touch doesn't count.
    return physics::boxSweep(place.position + place.rotation * box.centre,
                             box.size - Vec3(skin * 2), place.rotation, -axis::up, 0, hits,
                             LayerMask::of({"Player", "Enemy"}), physics::Triggers::ignore) > 0;
}
