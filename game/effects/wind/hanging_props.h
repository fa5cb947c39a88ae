#pragma once
#include "engine/engine.h"

/// A chain or cage that swings in gusts of its own.
class HangPost : public Component {
public:
    std::vector<Ref<SceneObject>> bones;  // from the top
    std::vector<float> delay;             // radians by which each one follows the first; none: 0
    std::vector<float> swingDistance;     // degrees for each; none: 1, whatever the gust
    float timePerSwing = 3;               // seconds, there and back
    float timeBetweenWindBursts = 6, randomRangeOnWindBurstTimer = 4;
    float swingDecay = 0.2f;  // of a gust, a second

    void onFrame() override;

private:
    float swingValue = 0;
    float windTimer = 0;
    float swingMultiplier = 1, useSwingMultiplier = 0;
};
