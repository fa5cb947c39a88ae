#pragma once
#include "game/core/save_key.h"
#include "game/world/signals/base_lock.h"

class Light;
class ParticleForceField;

/// Lets a tablet of truth appear in its place when its lock opens, out of light that gathers and a
/// flash. Its object is gone then.
class TruthTabletSpawner : public BaseLock {
public:
    // Set by the scene.
    SaveKey spawnedId;  // it has appeared in an earlier visit: it lies there from the start
    Ref<SceneObject> templateToSpawn;
    Ref<SceneObject> spawnEffect, poof;  // while the light gathers, and at the flash
    float maxTime = 0;                   // seconds in which it gathers; 0: at once, without a flash
    Colour flashColor;

    float timer = 0;  // 0 to 1
    bool triggered = false;

    void doUnlock() override;

    void onStart() override;
    void onFrame() override;

private:
    void gatherLight();
    void appear();
    Ref<Light> theLight;
    Ref<ParticleForceField> force;  // pushes the particles apart at the end
    bool didSpawn = false;
};
