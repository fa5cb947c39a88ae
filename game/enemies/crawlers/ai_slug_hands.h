#pragma once
#include "game/ai/ai_brain.h"

class Drawable;

/// Comes out of the ground, crawls ahead and leaves spikes behind, until it loses the ground and
/// drops. Then it begins anew. Its clips carry it.
class AI_SlugHands : public AI_Brain {
public:
    Ref<SceneObject> trailPrefab;  // a spike
    float maxDist = 2;             // from one to the next
    float delay = 0.1f;            // seconds before it comes for the first time
    float holdsFor = 0;            // seconds after it has come in which it needs no ground

    Vec3 spawnPos{0};
    Vec3 oldPos{0};  // of the last spike
    bool dropFinished = false;

    /// Told by its clips.
    void Anim_DropComplete() { dropFinished = true; }

    void onStart() override;
    void onStep() override;

private:
    void emerge();
    void crawl();
    void drop();

    Ref<Drawable> mesh;
};

/// A spike that grows out of the ground, trembles, stands for a while and goes.
class SlugSpike : public Component {
public:
    float maxTime = 3;              // seconds that it stands
    float shakePower = 0.1f;        // how high it trembles
    float shakeFrequency = 0.025f;  // seconds from one height to the next
    float delay = 0.3f;             // seconds before it grows

    void onStart() override;
    void onFrame() override;

private:
    void grow();
    void shrink();
    void tremble();

    Vec3 scale{0};
    float rScale = 1;  // as high as it gets
    float timer = 0, shakeTimer = 0, shake = 0;
};
