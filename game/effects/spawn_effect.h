#pragma once
#include "engine/render/drawable.h"

/// The sign on the ground that announces an enemy of a battle. It grows, glows for a while and
/// fades, with a flash when he has come.
class SpawnEffect : public Component {
public:
    // Set by the scene, the scale by the battle.
    Ref<Drawable> mRend;
    float maxScale = 1;
    float maxLifeTime = 1;  // seconds between its growth and its end
    float fadeOutTime = 1;
    float baseGlow = 1.4f;
    float glowPulse = 4;  // of the flash
    Curve glowCurve;      // of its end: from gone to whole

    void End();
    void DidSpawnEnemy();

    void onStart() override;
    void onFrame() override;

private:
    void grow(float time);
    void hold(float time);
    void fade(float time);
    void show();

    float randomDelay = 0;  // seconds until it begins
    float randomMultiplier = 1;
    float tween = 0;  // how much of it is there
    float lifeTimer = 0;
    float glow = 1, glowAdditive = 0;
    bool done = false;  // has grown
};
