#pragma once
#include "engine/engine.h"

class AI_Pathfinder;

/// The round that an enemy goes while nothing happens. He sends "StopPatrol" to his own object where
/// he waits.
class AI_Patrol : public Component {
public:
    std::vector<Vec3> nodes;       // from where he stands at his start
    std::vector<float> waitTimes;  // seconds at each node; those left out don't wait
    bool loop = false;             // from the last node to the first; else back the same way
    float minimumNodeDistance = 2;

    int currentNode = 0;  // he is on his way there

    bool HasPatrolRoute() const { return !nodes.empty(); }
    bool IsPaused() const { return timer > 0; }
    /// Once a step while he is at ease.
    void FollowPatrolRoute();

    void onStart() override;
    void onStep() override;

private:
    void arrive();

    Ref<AI_Pathfinder> pathfinder;
    Vec3 origin{0};
    bool reverse = false;
    float timer = 0;  // seconds that he still waits
};
