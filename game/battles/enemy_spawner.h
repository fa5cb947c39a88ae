#pragma once
#include "game/core/save_key.h"
#include "game/world/signals/base_lock.h"

class EnemyWave;
class EnemyWaveController;

/// Starts the wave below it once its keys are unlocked. The key on its own object remembers that the
/// wave was beaten: then it never comes again.
class EnemySpawner : public BaseLock {
public:
    Ref<SceneObject> spawnTemplate;  // the sign where an enemy is about to appear
    float startDelayTime = 0;        // seconds; if the lock closes meanwhile, that was it

    void doUnlock() override;
    void onStart() override;
    void onStep() override;

protected:
    virtual bool isOver() const { return IsLocked(); }
    virtual void completeBattle();
    /// The delay and the wave once more.
    void startAgain();

    Ref<EnemyWave> wave;

private:
    Ref<BaseKey> completeKey;
    bool spawn = false;         // it runs
    bool doneSpawn = false;     // the wave has begun
    float spawnDelayTimer = 0;  // seconds since the start
};

/// Starts the wave again and again until its end key is unlocked.
class EnemySpawnerRepeat : public EnemySpawner {
public:
    Ref<BaseKey> endKey;  // none: once

protected:
    bool isOver() const override;
    void completeBattle() override;
};

/// Starts one of several battles that wait switched off: the next one that the player hasn't won
/// yet, here or at another place with the same counter.
class GrimaceFightSelection : public BaseLock {
public:
    SaveKey countKeyId;  // how many he has won
    std::vector<Ref<SceneObject>> waves;

    void doUnlock() override;
    void onStart() override;
    void onStep() override;

private:
    Ref<BaseKey> thisKey;  // on its own object: done
    Ref<EnemyWaveController> currentWave;
};
