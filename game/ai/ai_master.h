#pragma once
#include "engine/engine.h"

class AI_Brain;
class AI_Pathfinder;

/// Switches whole enemies off while the camera is far away from them.
class AI_Master {
public:
    static inline float maxDist = 50;  // for brains without a range of their own
    static inline std::vector<Ref<AI_Brain>> brainList;

    static void Add(AI_Brain* brain);
    static void Remove(const AI_Brain* brain);
    /// Once a step.
    static void CheckAll();
    static void Clear();
};

/// Switches only the brain on its object off while the player is far away.
class RangedActivation : public Component {
public:
    float activationRange = 50;

    void onStart() override;
    void onStep() override;

private:
    Ref<AI_Brain> brain;
    Ref<AI_Pathfinder> path;
    bool active = true;
};
