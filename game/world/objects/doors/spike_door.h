#pragma once
#include "engine/engine.h"

class BaseKey;
class BoxCollider;

/// A row of spikes that rises and seals an area, and drops for good once another key has been
/// unlocked for long enough. The box collider on its object is the barrier.
class SpikeDoor : public Component {
public:
    // --- Set by the scene.
    Ref<BaseKey> lockTrigger;    // none: raised from the start
    Ref<BaseKey> unlockTrigger;  // none: it never drops
    std::vector<Ref<SceneObject>> spikes;
    std::vector<Vec3> unlockedPoints;  // their local places when lowered
    float lockTime = 0.5f;             // seconds of their way
    Curve lockCurve;
    float unlockTime = 0;  // seconds for which the second key must be unlocked, all in all

    // --- State
    bool isLocked = false;
    bool completed = false;  // it never rises again
    float lockTween = 0;     // 0 lowered, 1 raised
    float unlockTimer = 0;

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    void lockDown(bool silent);
    void endLockDown();
    void seal(bool on);
    void placeSpikes() const;
    std::vector<Vec3> lockedPoints;  // their local places when raised
    Ref<BoxCollider> boxCollider;
};
