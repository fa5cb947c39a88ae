/*
 * Finds what a shot in level flight would miss because it lies lower, and works out the point to
 * steer for. One search sweeps a box ahead and below, then tests the direct way to a candidate
 * before returning it. The other repeats that search at growing angles beside the aim and takes
 * the first result that is a homing target.
 */
#include "game/weapons/powers/low_target.h"

#include <array>

#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/actors/bullet.h"

namespace {

bool isWayFree(const Bullet& shot, const LowTarget& to) {
    constexpr float thickness = 0.25f, steepest = 1.5f;
    const Vec3 here = shot.object().position(), way = to.place - here;
    // Too steep a dive is refused: at 2 units of level distance the target may lie at most 3
    // lower.
    if (-way.y > steepest * length(flat(way))) return false;
    std::array<physics::Hit, 1> first;
    return physics::sphereSweep(here, thickness, way, length(way), first,
                                layers::meeting(shot.object().layer()),
                                physics::Triggers::ignore) &&
           Damageable::of(first[0].collider.get()) == to.target;
}

}  // namespace

std::optional<LowTarget> findLowTarget(const Bullet& shot, Vec3 way, float reach) {
    constexpr float deepest = 3, width = 0.3f, belowTop = 0.2f, aboveFloor = 0.3f;
    static const LayerMask among = LayerMask::of({"Default", "Enemy"});
    const Vec3 here = shot.object().position(), level = flat(way);
    std::array<physics::Hit, 16> hits;
    const std::size_t count =
        physics::boxSweep(here - axis::up * (deepest / 2), {width, deepest, width},
                          lookAlong(level), level, reach, hits, among, physics::Triggers::ignore);
    for (const physics::Hit& hit : std::span(hits.data(), count)) {
        Damageable* target = Damageable::of(hit.collider.get());
        if (!target || target->IsInvul() || !target->CanGetHitByDamageType(shot.damageType))
            continue;
        const Bounds box = hit.collider->bounds();
        Vec3 place = box.centre();
        // Near the top, but at least 0.3 above the bottom of the box: one from 0 to 1 gives 0.8, a
        // flat one from 0 to 0.2 gives 0.3, just over its top.
        place.y = std::max({place.y, box.max.y - belowTop, box.min.y + aboveFloor});
        const LowTarget low{target, place};
        // The height test comes first and spares the second sweep for whatever reaches up to the
        // shot.
        if (box.max.y < here.y && isWayFree(shot, low)) return low;
    }
    return std::nullopt;
}

std::optional<LowTarget> findLowEnemyBeside(const Bullet& shot, Vec3 aim, float angle,
                                            float reach) {
    constexpr int looksPerSide = 8;
    // Small angles first, both sides in turn: an `angle` of 40 looks 5 degrees aside, then 10, and
    // so on up to 40. The aim itself is not tried.
    for (int k = 1; k <= looksPerSide; ++k)
        for (const float side : {-1.0f, 1.0f}) {
            const Quat aside = turnAbout(axis::up, side * float(k) * angle / looksPerSide);
            auto low = findLowTarget(shot, aside * aim, reach);
            if (low && low->target->homingTarget) return low;
        }
    return std::nullopt;
}
