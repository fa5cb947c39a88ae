/*
 * Casts a ray against the solid layers that Globals names, and passes over triggers.
 */
#include "game/core/solids.h"

#include "game/core/globals.h"

std::optional<physics::Hit> findSolid(Vec3 from, Vec3 way, float length) {
    const LayerMask solid = Globals::instance ? Globals::instance->solidLayers : LayerMask();
    return physics::ray(from, way, length, solid, physics::Triggers::ignore);
}
