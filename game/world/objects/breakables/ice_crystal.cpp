/*
 * Runs a cycle of cracking, shattering, waiting and growing on two kinds of progress, one for the
 * whole crystal and one for each shard. A blow lowers the common value, and the frame update
 * multiplies both to get each shard's height. While the crystal is gone its collider is a trigger,
 * which lets bodies in and counts them so that it doesn't close around them.
 */
#include "game/world/objects/breakables/ice_crystal.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"

COMPONENT(IceCrystal, DamageSingle, FIELDS(growCurve, growWaitTime, oneHitKill, regrow, tween))

static constexpr float growTime = 1.5f;  // seconds

void IceCrystal::onStart() {
    maxHealth = 999;  // it never dies
    DamageSingle::onStart();
    need(*this, theCollider);
    particles = object().getInChildren<ParticleSystem>();
    for (MeshRenderer* one : object().getAllInChildren<MeshRenderer>())
        shards.push_back({&one->object(), one->object().localScale(), 1});
}

// --- Blows

bool IceCrystal::ReceiveDamage(const Hit& hit) {
    constexpr float hardEnough = 0.65f, whole = 0.9f, cracked = 0.6f;
    // Once shattered, it takes no blow until it is back to 0.65.
    if (regrow && tween < hardEnough) return false;
    if (!DamageSingle::ReceiveDamage(hit)) return false;
    currentHealth = maxHealth;
    splinter(hit.from);
    // A full crystal at 1 drops to 0.6; the next blow finds 0.6, not above 0.9, and shatters it.
    if (tween > whole && !oneHitKill)
        tween = cracked;
    else
        shatter();
    return true;
}

void IceCrystal::splinter(Vec3 towards) {
    constexpr float aside = 90;
    constexpr int count = 10;
    if (!particles) return;
    const float way = heading(towards - object().position());
    particles->object().setRotation(turnAbout(axis::up, way - aside));
    particles->emit(count);
}

void IceCrystal::shatter() {
    constexpr float delay = 0.15f;
    waitTimer = growWaitTime;
    // Shard 2 starts at -0.3 and needs 0.45 seconds of growth to reach 0.
    for (std::size_t i = 0; i < shards.size(); ++i) shards[i].tween = -delay * float(i);
    tween = 0;
    regrow = true;
    theCollider->isTrigger = true;
}

// --- It grows again

void IceCrystal::onTriggerEnter(Collider&) { ++triggerCount; }
void IceCrystal::onTriggerExit(Collider&) { --triggerCount; }

void IceCrystal::onFrame() {
    DamageSingle::onFrame();
    if (waitTimer > 0)
        waitToGrow(Clock::frameTime());
    else
        grow(Clock::frameTime());
    for (const Shard& one : shards)
        if (one.part)
            one.part->setLocalScale(one.baseScale *
                                    Vec3(1, growCurve(std::max(tween * one.tween, 0.0f)), 1));
}

void IceCrystal::waitToGrow(float time) {
    // The timer stands still while a body is inside, as the count is checked first.
    if (triggerCount > 0 || !countDown(waitTimer, time)) return;
    theCollider->isTrigger = false;
    triggerCount = 0;
}

void IceCrystal::grow(float time) {
    if (regrow) {
        tween = std::min(tween + time / growTime, 1.0f);
        regrow = tween < 1;
    }
    for (Shard& one : shards) one.tween = std::min(one.tween + time / growTime, 1.0f);
}
