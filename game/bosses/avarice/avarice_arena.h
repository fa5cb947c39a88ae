#pragma once
#include "game/world/signals/base_lock.h"

class Animator;
class EnemyWave;
class Light;

/// Lets waves of enemies come, one after the other: the next one after some time, or as soon as all are
/// beaten. Switches itself off when it is over.
class WaveSpawner : public Component {
public:
    // Set by the scene.
    std::vector<Ref<SceneObject>> waves;  // templates, each an EnemyWave
    Ref<SceneObject> spawnTemplate;       // the sign where an enemy is about to appear
    float timeBetweenWaves = 20;          // seconds

    bool IsWon() const { return !isEnabled(); }
    /// They start by themselves.
    void StartWaves() {}

    void onFrame() override;

private:
    bool allFinished() const;
    void startNextWave();
    void endWaves();

    std::vector<Ref<EnemyWave>> spawnedWaves;
    std::size_t waveIndex = 0;
    float timer = 2;  // seconds until the next one
};

/// The arena in the belly of the greedy chest: opens when its waves are beaten, and leads back.
class AvariceRoom : public Component {
public:
    std::string fromScene;  // where the chest stands

    /// Back to the chest.
    void FadeOut();

    void onStart() override;
    void onFrame() override;

private:
    Ref<WaveSpawner> waves;
    Ref<Animator> anim;
    bool transitionBack = false, fadingOut = false;
};

/// The last blow: all turns white, and another scene begins.
class AvariceEnding : public BaseLock {
public:
    std::string nextScene;
    Ref<Light> theLight;
    float fadeTime = 2;               // seconds
    float maxIntensity = 0.8f;        // of the light, at the end
    Curve curve;                      // of its rise
    bool forceSpawnedAtDoor = false;  // the player arrives there as through a door

    void End();
    void doUnlock() override { End(); }

    void onFrame() override;
    void onDestroy() override;

private:
    bool ended = false;
    float timer = 0;  // 0 to 1
};
