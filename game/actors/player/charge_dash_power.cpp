/*
 * Runs a flight in three phases that share charge, isDashing and the movement's limits. Charge()
 * fills up frame by frame and slows the walk, Release() either starts the flight or gives up, and
 * fly() then runs in each step until the player gets too slow. EndDash() restores the base values
 * and serves both the failed charge and the finished flight.
 */
#include "game/actors/player/charge_dash_power.h"

#include "engine/physics/body.h"
#include "engine/render/particle_system.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player/feather_particle_controller.h"
#include "game/actors/player/player_animation.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(ChargeDashPower, Component,
          FIELDS(speedMultiplier, particles, chargeTime) CALLS(Charge, Release, EndDash))

void ChargeDashPower::onStart() {
    need(*this, movement, animationControl, lookIk, body, feathers);
    // Read once, before a charge or flight changes them, since later limits are computed from
    // these two.
    baseSpeed = movement->maxSpeed;
    baseFriction = movement->slowDownMultiplier;
}

void ChargeDashPower::Charge() {
    constexpr float showsFrom = 0.2f;
    // With chargeTime 0.25, a frame of 0.05 seconds adds 0.2, so five such frames fill it.
    charge = std::min(1.0f, charge + Clock::frameTime() / chargeTime);
    if (charge > showsFrom) {
        animationControl->SetBool("prep_fly", true);
        // At a charge of 0.6 he keeps 40% of his speed; at 1 he stands still.
        movement->maxSpeed = baseSpeed * (1 - charge);
    }
    lookAtDirection(charge);
}

void ChargeDashPower::Release() {
    constexpr float enough = 0.9f;
    constexpr float startBurst = 2;
    constexpr float flightFriction = 0.95f;
    // With chargeTime 0.25 this means holding for about 0.225 seconds. A shorter charge goes to
    // EndDash(), which gives the walking speed back.
    if (charge < enough) return EndDash();
    lookIk->SetWeight(0);
    isDashing = true;
    charge = 0;
    burstMultiplier = startBurst;
    animationControl->SetBool("prep_fly", false);
    animationControl->SetFlying(true);
    // With speedMultiplier 2 the limit starts at four times the base speed.
    movement->maxSpeed = burstMultiplier * speedMultiplier * baseSpeed;
    const Vec3 way = unit(Buttons::LocalAxis3());
    ScreenShake::ShakeVector(Vec2(way), 20, 8, -1);
    movement->SetVelocity(way * movement->maxSpeed * burstMultiplier);
    body->setVelocity(movement->velocity);
    movement->slowDownMultiplier = flightFriction;
}

void ChargeDashPower::EndDash() {
    animationControl->SetFlying(false);
    animationControl->SetBool("prep_fly", false);
    lookIk->SetWeight(0);
    isDashing = false;
    charge = 0;
    movement->slowDownMultiplier = baseFriction;
    movement->maxSpeed = baseSpeed;
}

bool ChargeDashPower::ShowWeapon() const {
    constexpr float showsFrom = 0.1f;
    return charge > showsFrom || isDashing;
}

void ChargeDashPower::onStep() {
    constexpr float walkAcceleration = 3.5f, walkFriction = 0.8f;
    if (isDashing) return fly();
    movement->acceleration = walkAcceleration;
    movement->slowDownMultiplier = walkFriction;
    if (particles) particles->ratePerUnit = 0;
}

void ChargeDashPower::fly() {
    constexpr float flightAcceleration = 1.6f, flightFriction = 0.95f;
    constexpr float trailRate = 3;
    constexpr float shortestStep = 0.35f;  // less than this: something is in the way
    constexpr float burstLoss = 2;         // a second
    if (particles) particles->ratePerUnit = trailRate;
    feathers->Emit(0.2f, 0.4f, 0.6f);
    movement->acceleration = flightAcceleration;
    movement->slowDownMultiplier = flightFriction;

    // The distance covered since the last flying step. On the first one oldPos is still from an
    // earlier flight, but the burst keeps isSlow from counting then.
    const float moved = distance(object().position(), std::exchange(oldPos, object().position()));
    const bool isSlow = glm::length(body->velocity()) < baseSpeed || moved < shortestStep;
    // The burst falls from 2 to 1 in half a second. Until then slowness can't end the flight,
    // which gives him time to get going.
    if (burstMultiplier > 1) {
        burstMultiplier = std::max(1.0f, burstMultiplier - burstLoss * Clock::stepTime);
        movement->maxSpeed = burstMultiplier * speedMultiplier * baseSpeed;
    } else if (isSlow) {
        logInfo("End dash velocity too low");
        EndDash();
    }
}

void ChargeDashPower::lookAtDirection(float power) {
    constexpr float meant = 0.1f, farAhead = 4;
    const Vec3 input = movement->GetInputVector();
    // Without a clear direction the look target stays as it was.
    if (glm::length(input) <= meant) return;
    lookIk->LookAt(object().position() + axis::up + unit(input) * farAhead, power);
}
