#pragma once
#include "game/core/base_key.h"

class AI_Brain;

/// Unlocked once certain enemies are dead. Meanwhile it shows a padlock for each of them, which
/// breaks when he dies.
class KillKey : public BaseKey {
public:
    std::vector<Ref<AI_Brain>> enemies;
    float delay = 0;                  // seconds after the last death
    bool dontRespawnEnemies = false;  // beaten in an earlier visit, they stay away

    Ref<SceneObject> lockTemplate;  // a whole padlock; its first child is the broken one
    int gridColumns = 0;            // padlocks in a row; 0: none
    float iconDist = 0.5f;

    int livingCount = 0;

    void onStart() override;
    void onFrame() override;

private:
    void keepAway() const;
    void makeLocks();
    void addLock(int row, float column);
    void smash(const Ref<SceneObject>& lock);
    int countLiving() const;

    std::vector<Ref<SceneObject>> locks;
    int oldLivingCount = 0;  // padlocks that are whole
    std::size_t smashIndex = 0;
};
