#pragma once
#include "game/world/signals/base_lock.h"

class AI_Slime;

/// While it is open, slimes of all sizes come out of this pipe, as long as there is room for them.
class SlimeSpawn : public BaseLock {
public:
    Ref<SceneObject> slime1Prefab, slime2Prefab, slime4Prefab;  // worth 1, 2 and 4
    int maxSlimeCount = 4;                                      // worth of all that live
    int maxSlimeSize = 4;                                       // and of the largest
    float minTimeBetweenSpawn = 2, maxTimeBetweenSpawn = 4;     // seconds

    int currentSlimeCount = 0;
    std::vector<Ref<AI_Slime>> slimeList;

    void onStart() override;
    void onStep() override;

private:
    void recount();
    void release();
    Ref<SceneObject> choose() const;

    float timer = 0;
};

/// While it is open, these slimes come out of this pipe, one after the other.
class SlimeSpawnFixed : public BaseLock {
public:
    std::vector<Ref<SceneObject>> slimeList;
    float minTimeBetweenSpawn = 1, maxTimeBetweenSpawn = 2;  // seconds

    int index = 0;  // the next one

    void onStep() override;

private:
    float timer = 0;
};
