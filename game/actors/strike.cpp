#include "game/actors/strike.h"

Strike::Strike(Vec3 from, float radius, Vec3 way, float length, LayerMask mask) {
    std::array<physics::Hit, 200> hits;
    const std::size_t touched = physics::sphereSweep(from, radius, way, length, hits, mask);
    for (std::size_t i = 0; i < touched && count < targets.size(); ++i) {
        Damageable* struck = Damageable::of(hits[i].collider.get());
        const bool isKnown = std::any_of(targets.begin(), targets.begin() + std::ptrdiff_t(count),
                                         [&](const Target& one) { return one.struck == struck; });
        if (struck && !isKnown) targets[count++] = {struck, hits[i]};
    }
}
