#pragma once
#include "game/actors/bullet.h"

/// A column of fire on the ground: it rises, burns and shrinks, and hurts the player who runs into
/// it.
class FireColumn : public Component {
public:
    // --- Set by the template
    float maxActiveTime = 1;  // seconds
    Curve curveXZ, curveY;    // of its size over that time
    float maxHeight = 1, maxWidth = 1;

    void SpawnAt(Vec3 position, float height);
    void On();
    void Off();
    bool IsActive() const { return isActive; }
    void reset() { isActive = false; }

    void onStart() override;
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;

private:
    void updateShape();

    float timer = 0;  // what is left of its life, 1 to 0
    bool isActive = false;
    float randomModifier = 1;
    float heightMulti = 1;
    Ref<ParticleSystem> pSystem;
};

/// All columns of a level, made at its start. The first one is everybody's.
class FireColumnPool : public Component {
public:
    static inline Ref<FireColumnPool> pool;

    Ref<FireColumn> fireColumnTemplate;
    int baseCount = 100;

    /// One that doesn't burn; none when all do.
    FireColumn* GetFireColumn();

    void onStart() override;

private:
    std::vector<Ref<FireColumn>> list;
    std::size_t index = 0;  // where it looks first
};

/// A shot that gathers speed along the ground and leaves a trail of fire columns.
class FireColumnBullet : public Bullet {
public:
    float distPerColumn = 1;
    float shootSpeedMax = 10;
    Curve shootSpeedCurve;   // from its speed to that one
    float maxAccelTime = 1;  // seconds until then
    float homingValue = 0;   // how much it turns to the player meanwhile
    float sineOffset = 0;    // how far the trail weaves to each side
    float sineOffsetSpeed = 0;
    SoundName fireBulletSpawnSound;

    void onStart() override;
    void onStep() override;

private:
    void accelerate();
    void checkSpawn();
    void addColumn(Vec3 point);

    float startShootSpeed = 0;
    float timer = 0;  // of the acceleration, 0 to 1
    Vec3 lastSpawnPoint{0};
    float sinVal = 0;
};
