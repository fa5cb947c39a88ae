/*
 * Takes an eye through sleeping, waking, watching and death. onStep() reads the keys and sets the
 * state; onLateFrame() turns the eye and sets its glow to match. Waking from closed lids waits
 * until the clip calls Anim_WokeUp(), and watch() then unlocks startedKey. On the way to sleep the
 * eye first turns back to startAngle, and then the sleep clip starts. Death is final.
 */
#include "game/world/objects/traps/eye_laser.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/render/drawable.h"
#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/rooms/ranged_activation_check.h"
#include "game/world/objects/traps/trap_laser.h"

COMPONENT(EyeLaser, Component,
          FIELDS(startKey, endKey, eyeBone, rotationTime, extraElevationAngle, glowColor, maxGlow,
                 awake, alive) CALLS(Anim_WokeUp))

void EyeLaser::onStart() {
    need(*this, anim, laserBeam, startedKey, eyeBone);
    anim->keepStateWhenOff = true;
    for (Drawable* one : object().getAllInChildren<Drawable>()) renderers.push_back(one);
    for (Body* one : object().getAllInChildren<Body>()) bodies.push_back(one);
    eyePlace = eyeBone->localPosition();
    angle = startAngle = eyeBone->eulerAngles().y;
}

// --- Awake, asleep, dead

void EyeLaser::onStep() {
    constexpr float recoilSpeed = 2, recoilWay = 0.5f;
    if (!alive) return freezeWreck();
    // Checked before startKey, so an unlocked end key wins. die() clears alive, and later steps go
    // to freezeWreck() instead.
    if (endKey && endKey->IsUnlocked()) return die();
    if (startKey) startKey->IsUnlocked() ? wake() : sleep();
    // The first shot after watch() pushes the eye back by 0.5, which is used up after 0.25 s.
    if (!recoiled && laserBeam->IsLaserFiring()) {
        recoiled = true;
        recoil = recoilWay;
    }
    countDown(recoil, recoilSpeed * Clock::stepTime);
}

void EyeLaser::wake() {
    if (std::exchange(awake, true)) return;
    if (std::exchange(sleepanim, false)) return anim->setTrigger("wake");
    watch();  // its lids are still open
}

void EyeLaser::Anim_WokeUp() {
    // It may have gone back to sleep or died while the clip ran; then startedKey must stay locked.
    if (!awake || !alive) return;
    angle = startAngle = eyeBone->eulerAngles().y;
    logInfo("UNLOCK ANIM FINISHED");
    watch();
}

void EyeLaser::watch() {
    recoiled = false;
    action = true;
    startedKey->Unlock();
}

void EyeLaser::sleep() {
    if (!std::exchange(awake, false)) return;
    action = false;
    startedKey->Lock();
    logInfo("SET BACK TO SLEEP");
}

void EyeLaser::die() {
    constexpr float apart = 2.5f, upwards = 4;
    alive = awake = action = false;
    startedKey->Lock();
    anim->setEnabled(false);
    if (auto* check = object().get<RangedActivationCheck>()) check->ClearAnimator();
    for (Body& one : living(bodies)) {
        one.isKinematic = false;
        one.setVelocity(unit(flat(chance().onSphere())) * apart + axis::up * upwards);
    }
}

/// It stays where it lies.
void EyeLaser::freezeWreck() {
    constexpr float untilStill = 2;
    if (deadTimer >= untilStill) return;
    deadTimer += Clock::stepTime;
    // Passed in one step alone, that in which the timer reaches 2 s; after it the check above
    // returns.
    if (deadTimer < untilStill) return;
    for (Body& one : living(bodies)) one.isKinematic = true;
}

// --- Where it looks

void EyeLaser::onLateFrame() {
    if (alive) {
        if (action)
            followPlayer();
        else if (!awake && !sleepanim)
            fallAsleep();
    }
    updateGlow();
}

void EyeLaser::followPlayer() {
    constexpr float tiltTime = 0.2f;
    if (!PlayerGlobal::instance) return;
    const Vec3 way = PlayerGlobal::instance->object().position() - eyeBone->position();
    // 0 is level and 90 straight down: a player 45 degrees below gives 135 - 90 = 45, and an
    // extraElevationAngle of 10 leaves 35. A way of zero length has no angle.
    const float below = way == Vec3(0) ? 0 : angleBetween(way, axis::up) - 90;
    // A share of what is left, so the turn slows down as it closes in; rotationTime must not be 0.
    angle = blendAngle(angle, heading(way), Clock::frameTime() / rotationTime);
    elevationAngle =
        blendAngle(elevationAngle, below - extraElevationAngle, Clock::frameTime() / tiltTime);
    showEye();
}

/// Back to where it woke, then its lids close.
void EyeLaser::fallAsleep() {
    constexpr float speed = 2, closeEnough = 5;
    angle = blendAngle(angle, startAngle, speed * Clock::frameTime() / rotationTime);
    showEye();
    if (std::abs(angleDifference(angle, startAngle)) >= closeEnough) return;
    // Ends the calls from onLateFrame() and tells wake() that the clip is needed. Woken before
    // this point, the eye watches again at once.
    sleepanim = true;
    anim->setTrigger("sleep");
}

void EyeLaser::showEye() {
    // The rotation goes first, as the recoil runs back along the forward axis that it has just
    // set.
    eyeBone->setRotation(fromEuler({elevationAngle, angle, 0}));
    eyeBone->setLocalPosition(eyePlace - eyeBone->localRotation() * axis::forward * recoil);
}

void EyeLaser::updateGlow() {
    constexpr float rise = 2, fall = 0.5f;  // a second
    const float before = glowPower;
    // With a maxGlow of 2 it takes 1 s to light up and 4 s to fade.
    glowPower = awake ? moveTowards(glowPower, maxGlow, rise * Clock::frameTime())
                      : moveTowards(glowPower, 0, fall * Clock::frameTime());
    if (glowPower == before) return;
    for (Drawable& one : living(renderers))
        one.properties.set("_EmissionColor", glowColor * glowPower);
}
