/*
 * Bush tips its leaves by the player's distance until a blow cuts it, which swaps leaves for stump
 * and ends its work. BushWobble is separate: its trigger records who brushes through and restarts
 * a timer, and onFrame turns that into a fading sway about the rotation it had at the start. It
 * can also bring in a spring bone after a delay.
 */
#include "game/world/objects/plants/bush.h"

#include "engine/animation/spring_bone.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"

COMPONENT(Bush, Damageable, FIELDS(plantBase, plantTop))
COMPONENT(BushWobble, Component,
          FIELDS(wobbleSpeed, wobbleTime, wobbleStrengthCurve, maxAngle, lowOnSwitch, soundId,
                 springBlendInTime))
COMPONENT(BushGroup, ScriptGroup)

// --- Bush

void Bush::onStart() {
    Damageable::onStart();
    need(*this, plantTop);
    sparkOnHit = false;
    particles = object().getInChildren<ParticleSystem>(true);
    sphereCollider = object().get<SphereCollider>();
    currentHealth = 1;
}

/// The top is modelled along its forward axis, which points up at a pitch of -90.
void Bush::onFrame() {
    constexpr float near = 2, upright = -90, perUnit = 15;
    if (!IsAlive() || !PlayerGlobal::instance) return;
    difference = object().position() - PlayerGlobal::instance->object().position();
    const float away = glm::length(difference);
    if (away >= near) return;
    const float way = heading(difference);
    // The lean grows from nothing at a distance of 2, so it sets in without a jump: at 1.5 the
    // pitch is -82.5, at 0 it would be -60.
    plantTop->setLocalRotation(fromEuler({upright + perUnit * (near - away), way, -way}));
}

bool Bush::ReceiveDamage(const Hit&) {
    logInfo("Bush hit");
    if (IsAlive()) Cut();
    return true;
}

void Bush::Cut() {
    if (PlayerGlobal::instance)
        SoundEngine::Switch("SwordCollision", "Grass", &PlayerGlobal::instance->object());
    currentHealth = 0;
    if (plantBase) plantBase->setEnabled(true);
    plantTop->setOn(false);
    if (particles) {
        particles->object().setOn(true);
        // The burst takes over the lean that the leaves had when they were cut.
        particles->object().setLocalRotation(plantTop->localRotation());
        particles->play();
    }
    setEnabled(false);
    if (sphereCollider) sphereCollider->setEnabled(false);
}

// --- BushWobble

void BushWobble::onStart() {
    initialRot = object().rotation();
    springBone = object().getInChildren<SpringBone>();
    // The spring bone starts without weight and gets it from blendSpringIn; with a blend time of 0
    // its weight is left alone.
    if (springBone && springBlendInTime > 0) springBone->weight = 0;
    if (lowOnSwitch) maxAngle *= 0.1f;
}

void BushWobble::onTriggerStay(Collider& other) {
    constexpr float slowest = 0.1f;
    constexpr float soundsBelow = 0.75f;  // of the timer: not in every step
    const Body* body = other.body();
    const Vec3 velocity = body ? flat(body->velocity()) : Vec3(0);
    if (glm::length(velocity) <= slowest) return;
    // The level velocity turned by a right angle: an axis across the way, whose length is still
    // the speed. Moving at (3, 0, 0) gives (0, 0, -3).
    direction = {velocity.z, 0, -velocity.x};
    // Only a bush at rest starts its swing anew; one that still sways goes on from where it is,
    // without a jerk.
    if (timer <= 0) sineValue = 0;
    if (timer <= soundsBelow && !soundId.empty()) SoundEngine::Event(soundId, &object());
    timer = 1;
}

void BushWobble::onFrame() {
    if (timer > 0) sway();
    if (springBone && springBone->isEnabled() && springBlendInTime > 0) blendSpringIn();
}

void BushWobble::sway() {
    constexpr float perSpeed = 0.1f;
    timer -= Clock::frameTime() / wobbleTime;
    sineValue += Clock::frameTime() * wobbleSpeed;
    // At a speed of 5, with sine and curve both at 1, the amount is 0.5, which is 15 degrees for a
    // maxAngle of 30.
    const float amount = std::min(
        1.0f, std::sin(sineValue) * wobbleStrengthCurve(timer) * glm::length(direction) * perSpeed);
    object().setRotation(turnAbout(unit(direction), amount * maxAngle) * initialRot);
}

void BushWobble::blendSpringIn() {
    if (springDelay > 0) {
        springDelay -= Clock::frameTime();
        return;
    }
    springBlend += Clock::frameTime() / springBlendInTime;
    springBone->weight = clamp01(springBlend);
}

// --- BushGroup

void BushGroup::findScripts() {
    for (BushWobble* bush : object().getAllInChildren<BushWobble>()) scripts.push_back(bush);
}
