/*
 * Answers a footstep with the sound and the dust that suit the ground's material, which the ground
 * sensor supplies.
 */
#include "game/actors/player/foot_step_detector.h"

#include "engine/render/particle_system.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/core/sound_engine.h"
#include "game/rooms/environment_mesh_control.h"

RECORD(FootStepDetector::ParticleName, FIELDS(id, particles, quantity))
COMPONENT(FootStepDetector, Component,
          FIELDS(particleGenerators, gSensor, soundStepEventId) CALLS(Step))

void FootStepDetector::onStart() { need(*this, gSensor); }

void FootStepDetector::Step() {
    const std::string& material = gSensor->GetGroundMaterialID();
    // Must come before the event, which would otherwise sound like the previous ground.
    SoundEngine::Switch("GroundMaterial", EnvironmentMeshControl::GetSoundID(material), &object());
    SoundEngine::Event(soundStepEventId, &object());
    const std::string dust = EnvironmentMeshControl::GetParticleID(material);
    for (const ParticleName& one : particleGenerators) {
        if (one.id != dust) continue;
        // The first entry that matches ends the search, even without particles, so later
        // duplicates don't count.
        if (one.particles) one.particles->emit(one.quantity);
        return;
    }
}
