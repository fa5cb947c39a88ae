#pragma once
#include "game/world/signals/base_lock.h"

class AI_Roller;

/// Drops a new roller for each of those below it that has died. Its box says where, its height from
/// how far up.
class RollerSpawner : public BaseLock {
public:
    int maxRollers = 0;
    Ref<SceneObject> rollerPrefab;

    std::vector<Ref<AI_Roller>> rollerList;

    void onStart() override;
    void onFrame() override;

private:
    void spawnRoller();
};
