/*
 * Looks for something to hurt in spheres and boxes around weapons. SphereHitbox strikes in steps
 * while its timer runs, WeaponBox and WeaponHitbox when they are called, and MovingHitbox by
 * itself, in steps or on a collision. Apart from SphereHitbox, which takes whoever is in its arc,
 * they hurt the player only.
 */
#include "game/actors/hitters/weapon_hitboxes.h"

#include "engine/physics/collision.h"
#include "game/actors/strike.h"

COMPONENT(SphereHitbox, Component, FIELDS(offset, radius, arc, damageType) CALLS(Check))
COMPONENT(WeaponBox, Component, FIELDS(size, layers))
COMPONENT(WeaponHitbox, Component, FIELDS(radius))
COMPONENT(MovingHitbox, Component, FIELDS(fixedCheck, maxCooldown, radius, canDamage))

namespace {

using DamageType = Damageable::DamageType;

constexpr float reach = 0.1f;

bool isPlayer(const Strike::Target& one) { return one->object().tag == "Player"; }

}  // namespace

void SphereHitbox::onStep() {
    constexpr float length = 0.01f;
    if (hitCheckTimer <= 0) return;
    countDown(hitCheckTimer, Clock::stepTime);
    const Vec3 centre = (offset ? *offset : object()).position();
    for (const Strike::Target& one : Strike(centre, radius, object().forward(), length)) {
        // Height is taken out, so the arc lies flat on the ground: an arc of 90 lets through 45
        // degrees to either side.
        const Vec3 way = flat(one.hit.collider->object().position() - centre);
        if (object().isBelow(one->object()) || angleBetween(object().forward(), way) > arc / 2)
            continue;
        one->ReceiveDamage(
            {.from = centre, .at = one->object().position(), .type = damageType, .force = 2});
    }
}

// --- Only the player

bool WeaponBox::CheckHit() const {
    // Room for one hit is enough, since it only matters whether there is one. Nothing is hurt
    // here, and whatever is in the layers counts, not just the player.
    std::array<physics::Hit, 1> hit;
    return physics::boxSweep(object().position(), size, object().rotation(), object().forward(),
                             reach, hit, layers) > 0;
}

void WeaponBox::TryDamagePlayer(Vec3 origin) {
    for (const Strike::Target& one : Strike(object().position(), size, object().rotation(),
                                            object().forward(), reach, layers)) {
        logInfo("WeaponHit: ", one->object().name);
        if (isPlayer(one)) one->ReceiveDamage({.from = origin, .at = one.hit.point});
    }
}

// Without an origin the hit comes from here and lands at the touched point; with one it comes from
// there and lands at this centre.
int WeaponHitbox::CheckHitPlayer() { return strike(object().position(), false); }
int WeaponHitbox::CheckHitPlayer(Vec3 origin) { return strike(origin, true); }

int WeaponHitbox::strike(Vec3 origin, bool hitsOwnPlace) {
    constexpr float poise = 0.5f;
    const Vec3 centre = object().position();
    int hits = 0;
    for (const Strike::Target& one : Strike(centre, radius, object().forward(), reach)) {
        if (!isPlayer(one)) continue;
        one->ReceiveDamage({.poise = poise,
                            .from = origin,
                            .at = hitsOwnPlace ? centre : one.hit.point,
                            .force = 2});
        // Counts a strike on the player even when he refuses it.
        ++hits;
    }
    return hits;
}

void MovingHitbox::onStart() {
    // The collider wins over the radius set by the scene.
    if (const auto* sphere = object().get<SphereCollider>()) radius = sphere->radius;
}

void MovingHitbox::onStep() {
    // Only the check in steps waits for the cooldown; a collision can hurt in the meantime. The
    // step in which it runs out doesn't strike yet.
    if (cooldown > 0) {
        countDown(cooldown, Clock::stepTime);
        return;
    }
    if (!fixedCheck || !canDamage) return;
    for (const Strike::Target& one : Strike(object().position(), radius)) {
        if (!isPlayer(one)) continue;
        hurt(*one.struck);
        // Starts only after the player was struck, so while he is out of reach the check goes on
        // in each step.
        cooldown = maxCooldown;
    }
}

void MovingHitbox::onCollisionEnter(const Collision& collision) { touch(collision.other); }

void MovingHitbox::touch(const Collider& other) {
    Damageable* touched = Damageable::of(&other);
    if (canDamage && touched && other.object().tag == "Player") hurt(*touched);
}

void MovingHitbox::hurt(Damageable& player) {
    const Vec3 here = object().position();
    player.ReceiveDamage({.poise = 5, .from = here});
}
