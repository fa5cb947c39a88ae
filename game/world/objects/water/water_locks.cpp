/*
 * Two things in water that depend on keys. WaterLevel counts its keys anew each frame, so it can
 * also stand at heights in between. WaterPusher only switches active in doLock and doUnlock;
 * onStep makes particles, foam and current follow it, and pushes the bodies that the trigger calls
 * have listed.
 */
#include "game/world/objects/water/water_locks.h"

#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "game/actors/player/input_lock.h"
#include "game/effects/water/water_motion.h"

COMPONENT(WaterLevel, BaseLock, FIELDS(maxHeight, raiseSpeed, currentAdditionalHeight))
COMPONENT(WaterPusher, BaseLock, FIELDS(force, active))

// --- WaterLevel

void WaterLevel::onStart() {
    BaseLock::onStart();
    startHeight = object().position().y;
}

float WaterLevel::shareOfKeys() const {
    int stages = 0, set = 0;
    for (BaseKey& one : living(key)) {
        ++stages;
        set += one.IsUnlocked();
    }
    // With one of four keys unlocked this is 0.25, so a maxHeight of 4 lifts the water by 1.
    // Without keys it is 0 instead of a division by zero.
    return stages > 0 ? float(set) / float(stages) : 0;
}

void WaterLevel::onFrame() {
    BaseLock::onFrame();
    const float target = shareOfKeys() * maxHeight;
    // Only the rise is gradual: if a key is locked again, the target drops and the water with it
    // in the same frame.
    currentAdditionalHeight =
        std::min(currentAdditionalHeight + raiseSpeed * Clock::frameTime(), target);
    const Vec3 place = object().position();
    object().setPosition({place.x, startHeight + currentAdditionalHeight, place.z});
}

// --- WaterPusher

void WaterPusher::onStart() {
    BaseLock::onStart();
    for (ParticleSystem* one : object().getAllInChildren<ParticleSystem>())
        particles.push_back(one);
    foam = object().get<FoamControl>();
}

void WaterPusher::doLock() {
    BaseLock::doLock();
    active = true;
}

void WaterPusher::doUnlock() {
    BaseLock::doUnlock();
    active = false;
}

void WaterPusher::onTriggerEnter(Collider& other) {
    // A body with several colliders can enter several times but must be pushed once a step.
    Body* body = other.body();
    if (body && std::find(bodies.begin(), bodies.end(), body) == bodies.end())
        bodies.push_back(body);
}

void WaterPusher::onTriggerExit(Collider& other) {
    std::erase_if(bodies, [&](const Ref<Body>& one) { return !one || one == other.body(); });
}

void WaterPusher::onStep() {
    for (ParticleSystem& one : living(particles)) {
        if (one.isPlaying() == active) continue;
        if (active)
            one.play();
        else
            one.stop();
    }
    if (foam) active ? foam->TurnOn() : foam->TurnOff();
    if (!active) return;
    for (Body& one : living(bodies)) push(one);
}

void WaterPusher::push(Body& body) const {
    constexpr float lockTime = 0.1f;
    const Vec3 way = -object().forward() * force;
    InputLock* lock = body.object().get<InputLock>();
    if (!lock) return body.addForce(way);
    // Renewed at each step, so input stays locked while the current moves him and comes back
    // shortly after.
    lock->Lock(lockTime);
    body.object().setPosition(body.object().position() + way);
}
