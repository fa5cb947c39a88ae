#pragma once
#include "game/core/base_key.h"

/// Unlocked while something stands on it: the player, an enemy, a pot.
class PressurePlate : public BaseKey {
public:
    // Set by the scene.
    float resetTime = 0;   // seconds for which it stays down at least
    float relockTime = 0;  // seconds until it locks again, whoever stands on it; 0: never

    int colliderCount = 0;  // of those who stand on it; the dead don't count

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerStay(Collider& other) override;

private:
    void move(float height);
    void release();
    Ref<SceneObject> visualPlate;  // its first child
    int touching = 0;              // in the present step
    float timer = 0, relockTimer = 0;
};
