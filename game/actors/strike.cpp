/*
 * Sweeps a sphere or a box through the world and boils the hits down to a list of distinct
 * damageables, which strikePlayer then filters for the player. The raw hits live only in the
 * constructor.
 */
#include "game/actors/strike.h"

#include "engine/physics/body.h"

namespace {
using Hits = std::array<physics::Hit, 200>;
}

Strike::Strike(Vec3 from, float radius, Vec3 way, float length, LayerMask mask) {
    Hits hits;
    add({hits.data(), physics::sphereSweep(from, radius, way, length, hits, mask)});
}

Strike::Strike(Vec3 centre, Vec3 size, Quat rotation, Vec3 way, float length, LayerMask mask) {
    Hits hits;
    add({hits.data(), physics::boxSweep(centre, size, rotation, way, length, hits, mask)});
}

void Strike::add(std::span<const physics::Hit> hits) {
    for (const physics::Hit& hit : hits) {
        // Targets beyond the 64th are dropped.
        if (count == targets.size()) return;
        Damageable* struck = Damageable::of(hit.collider.get());
        const bool isKnown = std::any_of(targets.begin(), targets.begin() + std::ptrdiff_t(count),
                                         [&](const Target& one) { return one.struck == struck; });
        // The first hit of a target wins and its later colliders are passed over, so the order in
        // which the sweep delivers hits decides which collider is kept.
        if (struck && !isKnown) targets[count++] = {struck, hit};
    }
}

void strikePlayer(const SceneObject& striker, Vec3 blade, float radius) {
    constexpr float damage = 1, poiseDamage = 0.5f, force = 2;
    const Body* body = striker.get<Body>();
    // At a speed of 5 and a step of 0.02 seconds the sphere sweeps 0.1 ahead. The way is the
    // striker's forward, whatever direction he moves in; without a body the sphere stays at the
    // blade.
    const float way = body ? length(body->velocity()) * Clock::stepTime : 0;
    for (const Strike::Target& one : Strike(blade, radius, striker.forward(), way))
        if (one->object().tag == "Player")
            one->ReceiveDamage({.damage = damage,
                                .poise = poiseDamage,
                                .from = striker.position(),
                                .at = blade,
                                .force = force});
}
