#pragma once
#include "engine/engine.h"
#include "engine/render/material.h"

class Body;
class ParticleSystem;

/// Leaves that scatter when somebody runs, rolls or strikes through them. All piles of one material
/// are pressed down in the same place.
class LeafPile : public Component {
public:
    // Set by the scene.
    float angleDisperse = 20;  // degrees to each side
    float shakePower = 1;
    float shakeChance = 0.3f;               // in each step
    float minTimeBetweenLeafSounds = 0.1f;  // seconds

    void onStart() override;
    void onStep() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;

private:
    void stir(const Body& body, bool isPlayer);
    void throwLeaf(const Body& body, float widest, float slowest, float fastest);
    void deform(const Body& body);
    void emitSound(bool forced);
    void emitSoundRoll();

    Ref<ParticleSystem> particles;
    Material leafMaterial;
    std::vector<Ref<Body>> bodyList;  // inside; one for each of its colliders
    Vec2 shake{0};
    float leafTimer = 0, rollCooldown = 0;  // seconds until the next sound
};
