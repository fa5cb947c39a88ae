#pragma once
#include "engine/audio/sound_name.h"
#include "engine/engine.h"

/// Sounds as long as its object is on.
class ConstantRangedSound : public Component {
public:
    SoundName soundId;
    int waitFrames = stepsBeforeIt;

    void onStep() override;
    void onDisable() override { waitFrames = stepsBeforeIt; }

private:
    static constexpr int stepsBeforeIt = 5;
};
