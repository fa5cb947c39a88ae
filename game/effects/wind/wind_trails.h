#pragma once
#include "engine/engine.h"

class ParticleSystem;
class TrailRenderer;

// What the wind carries along.

/// A streak in the air that flies with the wind, draws one loop and fades.
class WindEffect : public Component {
public:
    float speed = 5;                                                   // units a second
    float extraLoopSpeed = 0;                                          // more from the loop on
    float fadeInTime = 0.5f, idleTime = 1, loopTime = 1, endTime = 1;  // seconds, one after another
    Colour color = Colour::white;

    void onStart() override;
    void onFrame() override;

private:
    void move(float pace, float loopAngle = 0);
    void show(float alpha);

    Ref<TrailRenderer> trail;
    Vec3 windVector{0};
    float timer = 0;
    float useExtraSpeed = 0;
};

/// Sends streaks over what the player sees. Rests until the scene enables it.
class WindEffectSpawner : public Component {
public:
    Ref<SceneObject> windPrefab;
    float frequency = 2, randomFrequency = 1;  // seconds between two, and up to so many more
    float spawnHeight = 1;                     // above what stands there
    float spawnOffset = 0;                     // against the wind
    bool floorOnly = false;

    void resetTimer();

    void onStart() override;
    void onFrame() override;

private:
    float timer = 0;
};

/// A cloud of dust that rolls with the wind once.
class DustRolling : public Component {
public:
    float speed = 1;            // units a second
    float maxTime = 1;          // seconds in which it emits
    float maxEmissionRate = 0;  // at the start; twice as much at the end

    void onStart() override;
    void onFrame() override;

private:
    Ref<ParticleSystem> particles;
    Vec3 windVector{0};
    float timer = 0;
};
