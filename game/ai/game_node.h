#pragma once
#include "engine/engine.h"

class ParticleSystem;

/// A place in an arena where an enemy may jump, rise or aim. Whoever takes its position has it to
/// himself for some seconds.
class GameNode : public Component {
public:
    float randomRange = 0;  // positions lie so far around it
    float lockTime = 5;     // seconds for which a position is taken

    // --- Looking for a free one closer than `range`, none when there is none
    /// Any of them; with `canSee` nothing may stand between it and `near`.
    static GameNode* GrabNode(Vec3 near, float range, bool canSee);
    static GameNode* GrabClosestNode(Vec3 near, float range);
    static GameNode* GrabFurthestNode(Vec3 near, float range);
    /// Closer than `range` to `origin`, and of those the closest to `near`.
    static GameNode* GrabClosestNodeToNear(Vec3 origin, Vec3 near, float range,
                                           const GameNode* exclude);

    // --- The same, and takes its position; `near` itself when there is none
    static Vec3 GrabPosition(Vec3 near, float range, bool canSee);
    static Vec3 GrabClosestPosition(Vec3 near, float range);
    static Vec3 GrabFurthestPosition(Vec3 near, float range);

    static bool CanSeePoint(Vec3 from, Vec3 p);

    // --- One node
    /// Takes it: a place around it.
    Vec3 GetPosition();
    bool CanGrab() const { return grabbedTimer <= 0 && !locked; }
    // Whoever stands on it for longer.
    void Lock() { locked = true; }
    void Unlock() { locked = false; }
    bool IsLocked() const { return locked; }
    void PlayParticles();

    void onStart() override;
    void onEnable() override;
    void onDisable() override;
    void onStep() override;

private:
    template <class Test>
    static void findFree(Vec3 reference, float range, Test test);

    static inline std::vector<Ref<GameNode>> nodeList;  // in the order in which they came
    static inline std::vector<GameNode*> tempList;      // what a search has found

    std::vector<Ref<ParticleSystem>> pSys;
    float grabbedTimer = 0;
    bool locked = false;
};
