/*
 * Runs a ram that slides along its forward axis from dock to dock. Blows and the nudges of a
 * RamReturner both end in kick, which stores a velocity; the next step adds it, keeps it on the
 * axis and applies friction and the speed limit. Solid ground ahead docks the ram again.
 * SlamBlockSensor hurts whoever is in its zone when a wall enters it, and RamReturner keeps
 * nudging the ram while the player is in its trigger.
 */
#include "game/world/objects/platforms/slam_block.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(SlamBlock, Component,
          FIELDS(glowColor, hitSensors, lastDirection, maxSpeed, accel, docked)
              CALLS(HitForward, HitBack, ReturnForward, ReturnBack, storeVelocityHit, Slam))
COMPONENT(SlamBlockSensor, Component, FIELDS(worldLayer))
COMPONENT(RamReturner, Component, FIELDS(targetRam, returnForward, glowColor, maxGlowIntensity))

// --- The ram

void SlamBlock::onEnable() {
    constexpr float settleTime = 0.5f;
    // While this runs, a collision stops the ram but doesn't dock it, and brings no shake,
    // animation or sound.
    justEnabledTimer = settleTime;
}

void SlamBlock::onStart() {
    need(*this, body);
    staticPosition = object().position();
    anim = object().get<Animator>();
    for (Collider* one : object().getAll<Collider>())
        if (one->isTrigger) top = one;
    for (MeshRenderer* one : object().getAllInChildren<MeshRenderer>()) renderers.push_back(one);
    docked = true;
    setAnim(lastDirection ? "dock_forward" : "dock_backward");
}

void SlamBlock::setAnim(const char* trigger) {
    logInfo("SetAnim: ", trigger);
    if (anim) anim->setTrigger(trigger);
}

// --- It is sent off

void SlamBlock::strike(bool forward) {
    constexpr float share = 0.2f;
    // In the dock on that side there is nowhere to go. A blow the other way, or one during the
    // slide, counts.
    if (docked && lastDirection == forward) return;
    SoundEngine::Event("RamHit", &object());
    kick(forward, share);
    setAnim(forward ? "forward" : "backward");
}

bool SlamBlock::nudge(bool forward) {
    constexpr float share = 0.01f;
    if (docked && lastDirection == forward) return false;
    kick(forward, share);
    return true;
}

void SlamBlock::kick(bool forward, float share) {
    // Has to be cleared, because onStep holds a docked ram in place and takes its speed away. With
    // accel at 60 a blow then gives 12 units a second, just the default maxSpeed, and a nudge 0.6.
    docked = false;
    lastDirection = forward;
    storeVelocityHit(object().forward() * accel * (forward ? share : -share));
    limitVelocity();
    logInfo("Vel: ", glm::length(body->velocity()));
}

void SlamBlock::storeVelocityHit(Vec3 v) {
    // Stays set after the step has used it, since onCollisionEnter looks along it for the wall. A
    // second call before that step replaces the first.
    newVelocity = v;
    velocityStored = true;
}

void SlamBlock::limitVelocity() {
    constexpr float friction = 0.98f;  // what a step leaves
    // Friction comes off before the limit is checked: 12 units a second become 11.76.
    const Vec3 velocity = body->velocity() * friction;
    const float speed = glm::length(velocity);
    body->setVelocity(speed > maxSpeed ? velocity / speed * maxSpeed : velocity);
}

// --- It slides

void SlamBlock::onStep() {
    constexpr float slowest = 0.1f;
    countDown(justEnabledTimer, Clock::stepTime);
    guardSensors();
    if (std::exchange(velocityStored, false)) {
        // Whatever it has touched, it stays on its way.
        const Vec3 way = object().forward();
        // The dot product keeps only what points along the axis. A blow against the motion is set
        // off against it: sliding at 5, a blow of 12 backwards leaves -7.
        body->setVelocity(way * glm::dot(way, body->velocity() + newVelocity));
        logInfo("Add vel: ", body->velocity());
    }
    limitVelocity();
    const float speed = glm::length(body->velocity());
    // Measured after the kick was added, so that a kick can get a resting ram going. Below the
    // slowest speed it is put back to where it last slid, so that small pushes can't make it
    // creep.
    if (docked || speed < slowest) {
        body->setVelocity(Vec3(0));
        object().setPosition(staticPosition);
    } else {
        staticPosition = object().position();
    }
    glow(speed);
}

void SlamBlock::glow(float speed) {
    constexpr float fullSpeed = 9, atRest = 0.8f, follow = 10;
    static const ValueName emission = "_EmissionColor";
    // The goal is 0.8 at rest, 1.8 at 9 units a second and about 2.13 at 12.
    glowTweened = blend(glowTweened, speed / fullSpeed + atRest, follow * Clock::stepTime);
    for (Drawable& one : living(renderers)) one.properties.set(emission, glowColor * glowTweened);
}

/// Who stands on it can't strike it.
void SlamBlock::guardSensors() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const bool isOnTop = player && top && top->contains(player->object().position());
    // The layers are touched only when he steps on or off.
    if (std::exchange(playerOnTop, isOnTop) == isOnTop) return;
    for (SceneObject& one : living(hitSensors)) one.setLayer(isOnTop ? "Default" : "Enemy");
}

void SlamBlock::onCollisionEnter(const Collision& collision) {
    constexpr float length = 8;
    if (docked || !Globals::instance || !Globals::IsLayerSolid(collision.object().layer())) return;
    // A touch at the side or from behind isn't enough by itself: solid ground must also lie within
    // 8 units in the direction of the last kick.
    const auto hit = physics::ray(object().position() - axis::up, unit(newVelocity), length,
                                  Globals::instance->solidLayers);
    logInfo("Hits: ", hit ? 1 : 0);
    if (!hit) return;
    logInfo("Hit: ", hit->collider->object().name);
    doSlam(lastDirection);
}

void SlamBlock::doSlam(bool dir) {
    staticPosition = object().position();
    body->setVelocity(Vec3(0));
    if (justEnabledTimer > 0) return;
    ScreenShake::Recoil(object().forward(), 1.5f, 6, &object());
    lastDirection = dir;
    setAnim(dir ? "dock_forward" : "dock_backward");
    docked = true;
    SoundEngine::Event("RamStop", &object());
}

// --- SlamBlockSensor

void SlamBlockSensor::onTriggerEnter(Collider& other) {
    if (worldLayer.has(other.object().layer())) crush();
    Damageable* damageable = Damageable::of(&other);
    // Somebody with several colliders enters several times but must be hurt only once.
    if (damageable && std::find(dmgList.begin(), dmgList.end(), damageable) == dmgList.end())
        dmgList.push_back(damageable);
}

void SlamBlockSensor::onTriggerExit(Collider& other) {
    std::erase(dmgList, Ref<Damageable>(Damageable::of(&other)));
}

void SlamBlockSensor::crush() {
    constexpr float forPlayer = 1, forOthers = 3, poiseDamage = 10;
    // A copy, because an exit during the loop would erase from the list it walks through.
    const std::vector<Ref<Damageable>> caught = dmgList;  // the dead leave the zone
    for (Damageable& one : living(caught)) {
        // Cleared first, so that a hit just before doesn't shield him from this one.
        one.invulTimer = 0;
        one.ReceiveDamage({.damage = one.object().tag == "Player" ? forPlayer : forOthers,
                           .poise = poiseDamage,
                           .from = object().position(),
                           .at = one.object().position()});
    }
}

// --- RamReturner

void RamReturner::onStart() {
    for (MeshRenderer* one : object().getAllInChildren<MeshRenderer>()) renderers.push_back(one);
}

void RamReturner::onTriggerStay(Collider& other) {
    constexpr int afterglow = 5;
    if (!targetRam || other.object().tag != "Player") return;
    // Refreshed only while the ram can still be nudged. Once it rests in that dock the count runs
    // out within five steps and the glow fades, while a missed trigger call or two doesn't make it
    // flicker.
    if (returnForward ? targetRam->ReturnForward() : targetRam->ReturnBack())
        onPlatform = afterglow;
}

void RamReturner::onStep() {
    static const ValueName emission = "_EmissionColor";
    const bool isOn = onPlatform > 0;
    if (isOn) --onPlatform;
    // Takes a second from dark to full. At a maxGlowIntensity of 1, full means twice glowColor.
    glow = moveTowards(glow, isOn ? 1 : 0, Clock::stepTime);
    for (Drawable& one : living(renderers))
        one.properties.set(emission, glowColor * glow * (maxGlowIntensity + 1));
}
