/*
 * Builds a velocity anew in every step from the stick, a roll and a fall speed that counts
 * downwards. A ray for the ground decides whether "Dodge" rolls or dives.
 */
#include "game/examples/runner.h"

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/input_camera/buttons.h"

COMPONENT(Runner, Component, FIELDS(speed, rollSpeed, diveSpeed, rollTime))

void Runner::onStart() { need(*this, body); }

void Runner::onStep() {
    constexpr float gravity = 40, pressed = 1;  // on the ground, so that he follows it downhill
    const Vec3 feet = object().position();
    // The ray starts 0.5 above the feet, so it reaches 0.15 below them.
    const auto ground =
        physics::ray(feet + axis::up * 0.5f, -axis::up, 0.65f, LayerMask::of({"World"}));
    // Half a second in the air brings it from 1 to 21; the ground sets it back, which also ends a
    // dive.
    fallSpeed = ground ? pressed : fallSpeed + gravity * Clock::stepTime;
    if (Buttons::Tapped("Dodge")) {
        if (ground)
            rollLeft = rollTime;
        else
            fallSpeed = diveSpeed;
    }

    Vec3 velocity = Buttons::LocalAxis3() * speed;
    if (velocity != Vec3(0)) object().setRotation(lookAlong(velocity));
    if (rollLeft > 0) velocity = object().forward() * rollSpeed;
    countDown(rollLeft, Clock::stepTime);

    body->setVelocity(velocity - axis::up * fallSpeed);
    // A platform that moves takes him along.
    const Body* platform = ground ? ground->collider->body() : nullptr;
    body->rideOn(platform ? &platform->object() : nullptr);
}
