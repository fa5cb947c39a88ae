/*
 * Rebuilds the points of a line in every step by following a ray from surface to surface, mirrored
 * at bumpers.
 */
#include "game/enemies/accessories/generic_laser_sight.h"

#include "engine/physics/physics.h"
#include "engine/render/line_renderer.h"

COMPONENT(GenericLaserSight, Component)

void GenericLaserSight::onStart() { need(*this, lines); }

void GenericLaserSight::onStep() {
    constexpr float reach = 100, length = 30;
    constexpr int most = 5;  // surfaces
    std::vector<Vec3>& points = lines->points;
    // The ray begins one unit along the way, though the drawn line begins at the object.
    Vec3 way = -object().forward(), from = object().position() + way;
    points.assign(1, object().position());
    for (int i = 0; i < most; ++i) {
        const auto hit = physics::ray(from, way, reach);
        if (!hit) break;
        points.push_back(from = hit->point);
        if (hit->collider->object().tag != "Bumper") break;
        way = glm::reflect(way, hit->normal);
    }
    // Only if the very first ray met nothing.
    if (points.size() == 1) points.push_back(object().position() + way * length);
}
