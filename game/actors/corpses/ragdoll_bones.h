#pragma once
#include "engine/audio/sound_name.h"
#include "engine/engine.h"

/// Lets a corpse's bone float.
class RagdollWaterChecker : public Component {
public:
    bool floating = false;

    void onTriggerEnter(Collider& other) override;
    void onStep() override;

private:
    float surface = 0;  // height of the water
};

/// Lets a corpse's bone be heard when it strikes something.
class RagdollImpact : public Component {
public:
    SoundName impactSoundId;
    std::string velocityId;  // the sound value that hears how hard
    int limiter = 0;         // so many sounds; 0: any number
    bool stop = false;

    void onCollisionEnter(const Collision& collision) override;
};
