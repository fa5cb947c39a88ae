/*
 * Turns the floor's material into a slide. A step may refresh groundMaterial with a ray; then,
 * while the player stands on ice and neither rolls nor is pulled, it updates iceVelocity and
 * passes it to the movement as slip. Other components start or replace that speed through
 * SetVelocity(), and SetOffIce() ends it.
 */
#include "game/actors/movement/ice_controller.h"

#include "engine/physics/physics.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player/dash_power.h"
#include "game/core/globals.h"
#include "game/rooms/environment_mesh_control.h"

COMPONENT(IceController, Component, FIELDS(lerpSpeed, slipFactor, checkTimerInterval, wallDistance))

void IceController::onStart() {
    need(*this, groundSensor, movement);
    dashing = object().get<DashPower>();
}

void IceController::onStep() {
    checkGround();
    // Taken before the return below, so a pull in the air doesn't linger until he lands.
    const bool pulled = std::exchange(hookshotting, false);
    // In the air nothing is updated: a slide and its slip outlast a hop.
    if (!groundSensor->IsOnGround()) return;
    const bool rolls = dashing && dashing->IsDashing();
    publicIsOnIce = !rolls && !pulled && groundMaterial == "Ice";
    if (publicIsOnIce)
        slide();
    else if (onIce)
        SetOffIce();
}

void IceController::checkGround() {
    checkTimer -= Clock::stepTime;
    if (checkTimer > 0) return;
    checkTimer = checkTimerInterval;
    // Cleared first, so a ray that misses or meets a trigger leaves no material and the slide
    // ends.
    groundMaterial.clear();
    if (!Globals::instance) return;
    const Vec3 from = object().position() + axis::up * groundSensor->heightStartOffset;
    const auto floor = physics::ray(from, -axis::up, groundSensor->raycastDistance,
                                    Globals::instance->solidLayers);
    if (floor && floor->collider && !floor->collider->isTrigger)
        groundMaterial = EnvironmentMeshControl::GetParticleID(floor->collider->object().name);
}

bool IceController::IsIce(std::string_view material) {
    return EnvironmentMeshControl::GetParticleID(material) == "Ice";
}

void IceController::slide() {
    constexpr float takeOver = 1.66f;
    constexpr float friction = 0.98339f;  // a step
    if (!onIce) {
        onIce = true;
        iceVelocity = flat(movement->GetVelocity());
        return handOver();
    }
    const Vec3 own = movement->GetVelocity();
    // Without a greater speed of his own, 60 steps of friction leave about 37% of the slide: 10
    // becomes 3.7.
    if (glm::length(iceVelocity) < glm::length(own))
        iceVelocity = blend(iceVelocity, own, lerpSpeed * takeOver);
    else
        iceVelocity *= friction;
    handOver();
    // Comes after handOver(), so the halved speed reaches the movement with the next step. A zero
    // velocity would give the ray no direction.
    if (wallDistance > 0 && iceVelocity != Vec3(0) && Globals::instance &&
        physics::ray(object().position() + axis::up, iceVelocity, wallDistance,
                     Globals::instance->solidLayers, physics::Triggers::ignore))
        iceVelocity /= 2.0f;
}

void IceController::handOver() {
    movement->SetSlipVelocity(iceVelocity);
    movement->SetSlipFactor(slipFactor);
}

void IceController::SetVelocity(Vec3 vel) {
    if (!onIce && groundMaterial != "Ice") return;
    // Keeps slide() from taking its first branch, which would replace this speed with the
    // movement's own.
    onIce = true;
    iceVelocity = flat(vel);
    movement->SetSlipVelocity(iceVelocity);
}

void IceController::SetOffIce() {
    onIce = false;
    iceVelocity = Vec3(0);
    movement->SetSlipVelocity(Vec3(0));
    movement->SetSlipFactor(0);
}
