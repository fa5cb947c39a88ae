#pragma once
#include "engine/engine.h"

class AI_Brain;
class BaseKey;
class PlayerSensor;
class SpawnEffect;

/// Marks where an enemy of a wave appears: a child of the wave's object.
class WaveEnemy : public Component {
public:
    Ref<SceneObject> enemyTemplate;
    float spawnDelay = 0;  // seconds after the others could come
    float scale = 1;       // of the sign that announces him; 0: none

    virtual void DidSpawn(SceneObject& /*spawned*/) {}
};

/// Gives its enemy the sensors that stand below the marker.
class WaveEnemy_PlagueKnight : public WaveEnemy {
public:
    void DidSpawn(SceneObject& spawned) override;
    void onStart() override;

private:
    std::vector<Ref<PlayerSensor>> sensors;
};

/// Enemies that appear together, each a moment after his sign on the ground. It is over once few
/// enough of them live.
class EnemyWave : public Component {
public:
    int nextWaveKillThreshold = 0;  // so many may be left
    float spawnDelay = 1;           // seconds from its start to the first signs
    bool spawnScreenShake = true;

    /// Does nothing once all have come; see Reset.
    void SpawnWave(const Ref<SceneObject>& sign);
    /// Back to before its start. Those who live no longer count.
    void Reset();
    /// Nobody else comes: it ends with those who are there.
    void ManuallyEndWave();
    /// He counts, too: for enemies that bring others.
    void AddBrain(AI_Brain& brain);

    bool HasStartedSpawning() const { return spawning; }
    bool HasFinished() const { return waveFinished; }

    void onStart() override;
    void onStep() override;

private:
    struct SpawnEnemyData {
        Vec3 position{0};
        Quat rotation = noTurn;
        Ref<SceneObject> enemyTemplate;
        float spawnDelay = 0;
        float scale = 1;
        Ref<WaveEnemy> spawnInfo;  // gone once he has come for the first time
        Ref<SpawnEffect> currentSpawnEffect;
        bool preSpawned = false;
        bool spawned = false;
    };

    int countLiving() const;
    void engageCombat();
    void spawnDue();
    void spawnPreSpawnTemplate(SpawnEnemyData& one);
    void spawnEnemy(SpawnEnemyData& one);
    void letHunt(SceneObject& enemy);
    void endWave();

    std::vector<SpawnEnemyData> enemyList;
    std::vector<Ref<AI_Brain>> brainList;
    Ref<SceneObject> spawnTemplate;
    Ref<BaseKey> waveKey;
    float spawnTimer = 0;  // seconds; the enemies' delays count from 0
    bool spawning = false;
    bool finishedSpawn = false;
    bool waveFinished = false;
};
