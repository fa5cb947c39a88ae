#pragma once
#include "game/ai/ai_pathfinder.h"

class AI_Brain;

/// Glides along its path, and on for a while when it has arrived.
class PortalMover : public AI_Pathfinder {
public:
    float friciton = 0.9f;  // share of its speed that it keeps in a step
    float accel = 1;

    void MoveToLocation(Vec3 point) { MoveToPoint(point, 2); }
    /// No way leads there.
    bool IsStuck() const { return PathFailed() && !CanSeePoint(currentDestinationPoint); }

    void onStep() override;

protected:
    void move(Vec3 point) override;

private:
    Vec3 velocity{0};  // units a step
};

/// Makes enemies who know where the player is.
class Spawner : public Component {
public:
    std::vector<Ref<SceneObject>> prefabList;

    /// Makes the one at `index` in the list; none when the list is shorter.
    Ref<SceneObject> SpawnEnemyAt(int index, Vec3 position, Quat rotation = noTurn);
    /// Those that are still alive.
    int GetEnemyCount() const { return int(enemies.size()); }
    void KillEnemies();

    void onStep() override;

private:
    std::vector<Ref<AI_Brain>> enemies;
};
