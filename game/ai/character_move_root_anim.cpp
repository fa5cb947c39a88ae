/*
 * Turns movement input into a walking speed and a facing. The speed rises with input, falls
 * without it and goes to the animator as "speed", while the body's horizontal velocity is normally
 * left as it is. The spider variant shares the speed and the turning, but its input handling
 * doesn't touch the animator.
 */
#include "game/ai/character_move_root_anim.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"

COMPONENT(CharacterMoveRootAnim, CharacterMovementControl,
          FIELDS(turningTime, randomisedRange, footDownModifier) CALLS(FootUp, Stop))
COMPONENT(SpiderMovementControl, CharacterMoveRootAnim)

namespace {

constexpr float slowing = 2;  // speed lost in a second without input

}  // namespace

void CharacterMoveRootAnim::onStart() {
    CharacterMovementControl::onStart();
    need(*this, anim, body);
    // With a range of 0.2 both values get their own factor between 0.8 and 1.2, so one who starts
    // quickly needn't have a high top speed.
    if (randomisedRange <= 0) return;
    acceleration *= 1 + chance().range(-randomisedRange, randomisedRange);
    maxSpeed *= 1 + chance().range(-randomisedRange, randomisedRange);
}

void CharacterMoveRootAnim::onEnable() {
    // The reference is empty until onStart has run.
    if (anim) anim->setEnabled(true);
}

void CharacterMoveRootAnim::onDisable() {
    if (anim) anim->setEnabled(false);
}

void CharacterMoveRootAnim::TakeMovementInput(Vec3 inputVector, float accelMulti) {
    inputVector *= speedMultiplier;
    // A speedMultiplier of 0 makes any input count as none, so he slows down. Otherwise the length
    // of the input doesn't affect how fast speed grows.
    if (inputVector != Vec3(0)) {
        gainSpeed();
        CharacterMovementControl::TakeMovementInput(inputVector, accelMulti);
        lookDirection(unit(inputVector));
    } else {
        loseSpeed(slowing);
    }
    showSpeed();
}

void CharacterMoveRootAnim::Decelerate(float rate) {
    loseSpeed(rate);
    showSpeed();
}

void CharacterMoveRootAnim::Stop() {
    speed = 0;
    showSpeed();
}

void CharacterMoveRootAnim::gainSpeed() {
    speed = std::min(speed + acceleration * Clock::stepTime, maxSpeed);
}

void CharacterMoveRootAnim::loseSpeed(float rate) {
    speed = std::max(speed - rate * Clock::stepTime, 0.0f);
}

void CharacterMoveRootAnim::showSpeed() { anim->setFloat("speed", speed); }

void CharacterMoveRootAnim::TurnTorwards(Vec3 p) { lookDirection(unit(p - object().position())); }

void CharacterMoveRootAnim::lookDirection(Vec3 dir) {
    if (!shouldUpdateRotation) return;
    // With a turningTime of 1 and a footDownModifier of 2, a planted foot cuts the time to 0.5 and
    // so doubles the share turned in a step.
    const float time = footUp ? turningTime : turningTime / footDownModifier;
    UpdateRotation(Clock::stepTime / time, dir, defaultRotationOffset);
}

/// Only the fall: on the ground the clips move him.
void CharacterMoveRootAnim::applyVelocity(Vec3 v, bool force) {
    const Vec3 now = body->velocity();
    body->setVelocity({now.x, v.y, now.z});
    // With force the base class is handed all of v, horizontal part included.
    if (force) CharacterMovementControl::applyVelocity(v, false);
}

// --- SpiderMovementControl

void SpiderMovementControl::TakeMovementInput(Vec3 inputVector, float /*accelMulti*/) {
    // Neither speedMultiplier nor the base class's input handling plays a part here.
    if (inputVector == Vec3(0)) return loseSpeed(slowing);
    gainSpeed();
    lookDirection(unit(inputVector));
}
