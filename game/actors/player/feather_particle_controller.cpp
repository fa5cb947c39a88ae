/*
 * Gives the feather particles a rate for a limited time, which onFrame() counts down before it
 * stops them.
 */
#include "game/actors/player/feather_particle_controller.h"

#include "engine/render/particle_system.h"

COMPONENT(FeatherParticleController, Component)

void FeatherParticleController::onStart() { need(*this, feathers); }

void FeatherParticleController::Emit(float lowVal, float highVal, float seconds) {
    // Drawn once for each call; a new call replaces both rate and time.
    feathers->ratePerUnit = chance().range(lowVal, highVal);
    maxTime = seconds;
}

void FeatherParticleController::onFrame() {
    if (countDown(maxTime, Clock::frameTime())) Stop();
}

void FeatherParticleController::Stop() {
    feathers->ratePerUnit = 0;
    maxTime = 0;
}
