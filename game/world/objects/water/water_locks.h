#pragma once
#include "game/world/signals/base_lock.h"

class Body;
class FoamControl;
class ParticleSystem;

/// Water that rises with every key that is unlocked, and its volumes with it.
class WaterLevel : public BaseLock {
public:
    // Set by the scene.
    float maxHeight = 4;   // above its start, with all keys
    float raiseSpeed = 1;  // units a second

    float currentAdditionalHeight = 0;

    void onStart() override;
    void onFrame() override;

private:
    float shareOfKeys() const;
    float startHeight = 0;
};

/// A current that carries everything backwards, against its forward axis, until its keys are
/// unlocked.
class WaterPusher : public BaseLock {
public:
    float force = 0.1f;  // units a step for the player; others feel it by their weight

    bool active = false;            // it flows
    std::vector<Ref<Body>> bodies;  // in its volume

    void doLock() override;
    void doUnlock() override;

    void onStart() override;
    void onStep() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;

private:
    void push(Body& body) const;
    std::vector<Ref<ParticleSystem>> particles;
    Ref<FoamControl> foam;
};
