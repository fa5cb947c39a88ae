#pragma once
#include "game/world/signals/base_lock.h"

class Animator;

/// An enemy who hangs somewhere, as good as asleep. When his keys are unlocked he jumps down to a place
/// and wakes.
class HangingStart : public BaseLock {
public:
    std::vector<Ref<Component>> reactivate;  // his own; off until then
    Ref<SceneObject> targetSpawnPoint;       // where he lands
    Curve jumpTween;                         // of the height, above the straight way
    float delayStart = 0;                    // seconds until he jumps
    bool wakesInFight = false;               // also by a blow, or when his group fights

    void doUnlock() override;
    void onStart() override;
    void onFrame() override;

private:
    void jump();
    void activateScripts();

    Ref<Animator> anim;
    Vec3 startPos{0};
    Vec3 difference{0};  // from there to where he lands
    float timer = 0;     // of the jump, 0 to 1
    bool triggeredFlag = false;
    bool init = false;
};
