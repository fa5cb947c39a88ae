#pragma once
#include "engine/engine.h"

class Body;
class Collider;
class FireEmber;
class ParticleSystem;

/// Throws waves of embers while the player is near.
class FireLantern : public Component {
public:
    // --- Set by the scene.
    Ref<FireEmber> spawnObject;  // a template
    Ref<SceneObject> spawnPoint;
    float timeBetweenWaves = 3;                          // seconds
    float popTimer = 0.3f;                               // seconds between the embers of one wave
    float spawnPowerMinimum = 2, spawnPowerMaximum = 5;  // how far they are thrown
    Vec3 spawnScale{1};                                  // of that, on each axis
    float windForce = 0;                                 // units a second; 0: no wind
    float activationRange = 32;

    std::vector<Ref<FireEmber>> emberList;  // those that it threw and that are still there

    /// The present wave has so many more.
    void SpawnEmbers(int count) { spawnCount = count; }

    void onStart() override;
    void onStep() override;

private:
    static constexpr int waveSize = 3;
    bool isPlayerNear() const;
    void spitFire();
    void blowEmbers();
    int spawnCount = waveSize;
    float spawnTimer = 0;
    Vec3 windVector = -axis::right;
};

/// Flies in an arc, lands, drifts with the wind and sets on fire whom it touches.
class FireEmber : public Component {
public:
    // --- Set by the template.
    float gravity = 0.1f;         // by how much it falls faster each second, in units a step
    float lifeTime = 5;           // seconds
    Curve curve;                  // along the throw, over its first second
    Ref<SceneObject> burnDebuff;  // a template: the fire on whom it has touched
    Ref<SceneObject> glow;        // lies on the ground below it
    Ref<ParticleSystem> groundParticles;

    bool alive = true;
    bool onGround = false;

    /// Throws it from where it is to somewhere between the two distances.
    void Spawn(float minDistance, float maxDistance, Vec3 spawnScale);
    void WindBlow(Vec3 v);
    void die();

    void onCreate() override;
    void onStep() override;
    void onLateFrame() override;
    void onTriggerEnter(Collider& other) override;

private:
    void findGround();
    void lie(bool land);
    void fly();
    void shrink();

    Ref<Body> body;
    Ref<Collider> meshCollider;
    Vec3 startPos{0}, targetPos{0};  // where the throw began, and how far it leads from there
    float curveTimer = 0;            // of the throw: 0 to 1
    Vec3 velocity{0};                // units a step
    float scale = 1;                 // shrinks once it is dead
};
