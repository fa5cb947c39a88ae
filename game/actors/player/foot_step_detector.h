#pragma once
#include "engine/audio/sound_name.h"
#include "engine/engine.h"

class GroundSensor;
class ParticleSystem;

/// A foot: sounds and raises dust as the floor under it is made.
class FootStepDetector : public Component {
public:
    struct ParticleName {
        std::string id;  // as the level's floor table calls it
        Ref<ParticleSystem> particles;
        int quantity = 0;
    };

    std::vector<ParticleName> particleGenerators;
    Ref<GroundSensor> gSensor;
    SoundName soundStepEventId{"Step"};

    void Step();

    void onStart() override;
};
