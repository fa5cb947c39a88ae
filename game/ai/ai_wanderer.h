#pragma once
#include "game/ai/ai_brain.h"

/// A brain that strolls about while nothing happens: to some place nearby, a short pause, and on.
class AI_Wanderer : public AI_Brain {
public:
    float wanderRange = 8;         // to each side
    float wanderPauseTime = 0.5f;  // seconds; a walk takes at most three times as long
    float maxWanderLimit = 0;      // from where he came into the level; below 0.1 there is none
    bool wanderIdle = true;

    void onStart() override;

protected:
    /// Once a step while he wanders.
    void updateWander();
    void endWandering();
    /// The next step begins a new walk.
    void resetWander() { wanderTimer = wanderBackupTimer = 0; }
    float spawnDistance(Vec3 p) const { return distance(spawnPoint, p); }

private:
    void pickWanderPoint();

    float wanderTimer = 0;        // of the pause
    float wanderBackupTimer = 0;  // of the walk
    bool wandering = false;
};
