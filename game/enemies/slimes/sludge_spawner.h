#pragma once
#include "engine/engine.h"

class AI_SludgeBrain;

/// A pipe: a blob slides through it, swells, and a sludge is thrown out, as long as few enough live.
class SludgeSpawner : public Component {
public:
    Ref<SceneObject> sludgePrefab;
    float spawnSpeed = 1;
    float pipeLength = 2;   // ahead
    int maxSpawnCount = 1;  // that live at once
    float timeToWait = 2;   // seconds before the next blob comes
    Ref<SceneObject> blob;
    Curve scaleCurve;         // how it swells
    float holdTime = 1;       // seconds in which it slides
    float shakeTime = 0.35f;  // and in which it swells

    std::vector<Ref<AI_SludgeBrain>> sludgeList;

    void onStart() override;
    void onStep() override;

private:
    void wait();
    void slide();
    void swell();
    void release();

    float timer = 0, releaseTimer = 0, shakeTimer = 0;
};
