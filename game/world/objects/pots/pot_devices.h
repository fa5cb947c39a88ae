#pragma once
#include "game/world/signals/base_lock.h"

class Animator;
class Damageable;

// What else deals with pots.

/// Feeds pots onto a belt, and takes those back that reach its trigger volume at the end.
class PotBeltSpawner : public Component {
public:
    // Set by the scene.
    std::vector<Ref<SceneObject>> templates;  // in turn
    float timeBetweenSpawns = 2;              // seconds
    Ref<SceneObject> spawnPoint;
    int maxObjects = 5;

    std::vector<Ref<SceneObject>> spawnedObjects;  // those that are off wait for their turn

    void onFrame() override;
    void onTriggerEnter(Collider& other) override;

private:
    void spawnNext();
    std::size_t index_ = 0;
    float timer = 0;
};

/// Nothing hurts the great pot until its keys are unlocked; then it fights the player.
class BigPotActivator : public BaseLock {
public:
    // Set by the scene.
    Ref<SceneObject> potBrain;  // is sent "ExternalEngage"
    Ref<Damageable> damageable;
    Ref<Animator> anim;            // may be none
    std::string animationTrigger;  // when the player comes

    bool activated = false;  // he has

    void doUnlock() override;

    void onStep() override;
    void onTriggerEnter(Collider& other) override;
};

/// One light for each plant that the player has planted.
class PotLights : public Component {
public:
    std::vector<Ref<SceneObject>> lightObjects;  // set by the scene

    void onStep() override;

private:
    float timer = 0;  // seconds until it counts again
};
