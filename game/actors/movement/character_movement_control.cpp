/*
 * Input is added to a stored velocity, and the steps turn that into motion: they ease the speed
 * settings, apply friction and the limit, then choose between standing and falling and set the
 * body's velocity. Falls, blows and ice stay in vectors of their own and are joined only at that
 * last moment, so friction and the limit don't touch them. Turning runs apart from this, in the
 * frames, and follows the same stored velocity.
 */
#include "game/actors/movement/character_movement_control.h"

#include "engine/physics/body.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player/player_animation.h"
#include "game/actors/player_global.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory.h"

COMPONENT(CharacterMovementControl, Component,
          FIELDS(maxSpeed, acceleration, slowDownMultiplier, characterHeight, useRootMotion,
                 rotationSpeed, shouldUpdateRotation, speedMultiplier, limitVelocityToMaxSpeed,
                 spawnInTime, overrideGravity, gravity, speedTurnThreshold, defaultRotationOffset,
                 targetRotationSpeed, targetMaxSpeed, alwaysAbsorbAngle))

void CharacterMovementControl::onStart() {
    constexpr float meantForRate = 30, stepRate = 1 / Clock::stepTime;
    slowDownMultiplier = std::pow(slowDownMultiplier, stepRate / meantForRate);
    body = object().get<Body>();
    groundSensor = object().get<GroundSensor>();
    animControl = object().getInChildren<PlayerAnimation>();
    // Turning goes on from the yaw the object already has; from 0 the first turn would make it
    // jump.
    AbsorbCurrentAngle();
}

// --- What others ask for

void CharacterMovementControl::TakeMovementInput(Vec3 inputVector, float accelMulti) {
    if (EnchantController::instance)
        accelMulti = EnchantController::instance->MovementSpeedModifier(accelMulti);
    accelerate(inputVector, accelMulti * Inventory::GetSpeedModifier());
}

void CharacterMovementControl::TakeMovementInput_Cutscene(Vec3 inputVector, float accelMulti) {
    accelerate(inputVector, accelMulti);
    // Cancels extra friction that SlowDown has asked for.
    slowDown = 1;
    // Limited here as well, so that the limit holds even while CanLimitVelocity says no.
    const float limit = getMaxSpeed();
    if (glm::length(velocity) > limit) velocity = unit(velocity) * limit;
}

void CharacterMovementControl::accelerate(Vec3 inputVector, float accelMulti) {
    constexpr float meant = 0.1f;  // shorter input doesn't turn the character
    constexpr float inTheAir = 0.8f;
    // Noted before the freeze is checked: a frozen character still remembers which way was meant.
    if (glm::length(inputVector) > meant) lastInput = unit(inputVector);
    if (freezeTimer > 0) return;
    velocity += inputVector * acceleration * (IsOnGround() ? 1 : inTheAir) * accelMulti;
}

void CharacterMovementControl::ReleasedArrow() { freezeTimer = 0.2f; }

void CharacterMovementControl::SetVelocity(Vec3 v) { velocity = v; }

void CharacterMovementControl::SetVelocity(Vec3 v, bool force) {
    SetVelocity(v);
    // applyVelocity ignores `force` in this class; it is passed on for classes that override it.
    if (force) applyVelocity(v, force);
}

float CharacterMovementControl::getMaxSpeed() const {
    float speed = maxSpeed;
    if (EnchantController::instance)
        speed = EnchantController::instance->MovementSpeedModifier(speed);
    if (PlayerGlobal::instance) speed *= PlayerGlobal::instance->speedMultiplier;
    return speed * Inventory::GetSpeedModifier();
}

bool CharacterMovementControl::IsOnGround() const {
    return !groundSensor || groundSensor->IsOnGround();
}

// --- Each step

void CharacterMovementControl::onStep() {
    constexpr float step = Clock::stepTime;
    constexpr float maxSpeedEase = 2, rotationSpeedEase = 0.5f;  // shares a second
    constexpr float landingRecovery = 0.2f;                      // a step
    if (targetMaxSpeed > -1) maxSpeed = blend(maxSpeed, targetMaxSpeed, maxSpeedEase * step);
    countDown(freezeTimer, step);
    if (targetRotationSpeed > 0)
        rotationSpeed = blend(rotationSpeed, targetRotationSpeed, rotationSpeedEase * step);
    // 20 steps are 0.4 seconds. The body is released once, when the count reaches 0; a count that
    // starts at 0 releases nothing.
    if (spawnInTime > 0 && --spawnInTime == 0 && body) body->isKinematic = false;
    // After a landing it goes 0, 0.2, 0.36, 0.49, so the run comes back gradually.
    if (speedLimiter < 1) speedLimiter += (1 - speedLimiter) * landingRecovery;
    if (CanLimitVelocity()) limitVelocity();
    if (overrideGravity) updateVerticalSpeed();
}

void CharacterMovementControl::limitVelocity() {
    // Reading slowDown also resets it: SlowDown(0.5) halves the speed that is kept, for one step.
    const float friction = slowDownMultiplier * std::exchange(slowDown, 1.0f);
    // The vertical part escapes friction, though it counts in the length that is limited below.
    velocity.x *= friction;
    velocity.z *= friction;
    const float limit = getMaxSpeed();
    if (glm::length(velocity) > limit) velocity = unit(velocity) * limit;
}

void CharacterMovementControl::updateVerticalSpeed() {
    constexpr float clearlyInTheAir = 2.5f;  // above the floor
    constexpr float airResistance = 0.98f;   // a step
    constexpr float fallFromKerb = 10;       // its speed after half a unit
    constexpr float kerbTime = 0.03f;        // seconds
    const Vec3 normal = groundSensor ? groundSensor->GetSurfaceNormal() : axis::up;
    const Vec3 push = velocity + externalForceVelocity;
    // Takes out the part that points into or off the floor, so that he follows a slope instead of
    // pushing against it.
    const Vec3 alongGround = push - glm::dot(push, normal) * normal;

    // A jump is a negative fall. While it rises he counts as in the air even if the rays still
    // find the floor; otherwise the reset below would cancel the jump in its first step.
    if (IsOnGround() && gravitationalVelocity.y >= 0) {
        if (animControl) animControl->SetOnGround(true);
        if (!lastFrameOnGround) land();
        appliedFall = 0;
        // Held against the ground, so that a slope isn't left at its top. Who stands half over an
        // edge would be pressed off it.
        const Vec3 hold = standsOverEdge() ? Vec3(0) : normal;
        // A kerb would stop his feet: he is lifted on it.
        const float kerb = groundSensor ? groundSensor->GetKerbAhead(alongGround) : 0;
        // A kerb of 0.15 gives 5 units a second upwards.
        const Vec3 lift = axis::up * (kerb / kerbTime);
        applyVelocity(
            (alongGround * speedLimiter - hold) * (1 - GetSlipFactor()) + GetSlipVelocity() + lift,
            false);
        // The next fall starts from rest, however fast he came down.
        gravitationalVelocity = Vec3(0);
        return;
    }
    if (animControl && groundSensor && groundSensor->GetGroundDistance() > clearlyInTheAir)
        animControl->SetOnGround(false);
    // Has to come before appliedFall is renewed: it compares the fall asked for in the step before
    // with what the body really did.
    stopFallWhenHeld();
    appliedFall = gravitationalVelocity.y;
    // A kerb or the end of a stair is no fall: nobody has to land after it.
    if (appliedFall > fallFromKerb) lastFrameOnGround = false;
    applyVelocity(alongGround - gravitationalVelocity + GetSlipVelocity(), false);
    gravitationalVelocity += normal * gravity;
    // With gravity 2 a fall from rest goes 0, 1.96, 3.88, 5.76, 7.61, 9.42, 11.19: the seventh
    // step in the air is the first above fallFromKerb. It levels off at 98.
    gravitationalVelocity.y *= airResistance;
}

/// Nothing is below his middle, and he doesn't walk on.
bool CharacterMovementControl::standsOverEdge() const {
    constexpr float still = 0.5f, deeperThanFloor = 1.3f;  // below the sensor, which is 1 above him
    // The sensor measures this distance only for the player, so the others keep being held.
    return groundSensor && glm::length(velocity + externalForceVelocity) < still &&
           groundSensor->GetGroundDistance() > deeperThanFloor;
}

/// Whoever rolls over an edge, or stands on a head, gathers no speed for the fall that follows.
void CharacterMovementControl::stopFallWhenHeld() {
    // Asked to fall at 12 but sinking at only 5, he must be resting on something, and the fall
    // starts anew.
    if (body && appliedFall > 0 && -body->velocity().y < appliedFall / 2)
        gravitationalVelocity = Vec3(0);
}

void CharacterMovementControl::applyVelocity(Vec3 v, bool) {
    if (body && !useRootMotion) body->setVelocity(v);
}

void CharacterMovementControl::land() {
    lastFrameOnGround = true;
    speedLimiter = 0;
}

// --- Turning

void CharacterMovementControl::onFrame() {
    // Slow drifting doesn't turn him. At 60 frames a second and a rotationSpeed of 20 each frame
    // covers a third of the remaining angle.
    if (shouldUpdateRotation && glm::length(velocity) > speedTurnThreshold)
        UpdateRotation(Clock::frameTime() * rotationSpeed, velocity, defaultRotationOffset);
}

void CharacterMovementControl::UpdateRotation(float lerpSpeed, Vec3 v, float offset) {
    if (alwaysAbsorbAngle) AbsorbCurrentAngle();
    // The share is clamped, so a long frame can't turn him past the heading.
    angle += clamp01(lerpSpeed) * angleDifference(angle, heading(v) + offset);
    object().setRotation(turnAbout(axis::up, angle));
}

void CharacterMovementControl::SetDirection(Quat d) {
    lastInput = d * axis::forward;
    // A share of 1 turns him at once, without easing.
    UpdateRotation(1, lastInput, 180);
}

void CharacterMovementControl::SetShouldUpdateRotation(bool on) {
    shouldUpdateRotation = on;
    // Without this the next turn would start from the yaw kept since turning was switched off, and
    // the object would snap back to it.
    if (on) AbsorbCurrentAngle();
}

void CharacterMovementControl::AbsorbCurrentAngle() { angle = object().eulerAngles().y; }
