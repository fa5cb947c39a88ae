#pragma once
#include "game/actors/bullet.h"

/// A shot that trembles, slows down as its curve says and bursts in the air when its time is up.
class PlagueBullet : public Bullet {
public:
    float maxTime = 1;           // seconds
    float maxTimeVariation = 0;  // each one lives so much longer or shorter
    Curve speedCurve;            // over its life, times its speed
    Ref<SceneObject> shaker;     // what is seen of it
    float maxShake = 0.2f;

    float timer = 0;  // of its life, 0 to 1

    void onStart() override;
    void onStep() override;
};

/// A shot whose inner part weaves from side to side, until somebody turns it back.
class RingBullet : public Bullet {
public:
    float rotationSpeed = 0;     // radians a second
    float wavePower = 0;         // how far to each side
    Ref<SceneObject> subBullet;  // weaves; the colliders may stand below it

    bool hit = false;  // turned back

    void Shoot(Vec3 dir, float power) override;
    void ChangeDirection(Vec3 newDir, float multiplier) override;
    void onStart() override;
    void onStep() override;

private:
    float useWavePower = 0;  // grows to the whole
    Vec3 pos{0};             // of the weaving part
    float a = 0;             // phase
};
