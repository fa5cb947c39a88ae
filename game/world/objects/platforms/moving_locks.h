#pragma once
#include "game/world/signals/base_lock.h"

/// Locks that move their object to another place.

/// Swings a quarter turn when it opens, and stays there.
class RotatingBridge : public BaseLock {
public:
    Curve curve;
    float maxRotationTime = 1;  // seconds

    float tween = 0;
    float angle = 0;

    void forceOpen() override;

    void onStart() override;
    void onFrame() override;

private:
    void turn();
};

/// Water, or anything else, that rises by a height while it is open and sinks back while it is
/// locked.
class WaterLevelLower : public BaseLock {
public:
    // Set by the scene.
    float maxHeight = 0;   // below 0 it sinks instead
    float raiseSpeed = 1;  // seconds for the whole way
    Curve curve;
    bool turnOffAfter = false;  // gone once it is up

    float startHeight = 0;
    float currentAdditionalHeight = 0;
    float tween = 0;

    void forceOpen() override;

    void onStart() override;
    void onFrame() override;

private:
    void place();
};

/// Lets whoever moves along a line go on. All of them stand in one list.
class SplineMoveLock : public BaseLock {
public:
    static inline std::vector<Ref<SplineMoveLock>> moveLockList;

    Ref<BaseLock> finishedLock;  // on the same object: ends the movement
    bool playing = false;

    /// Called by whoever moves.
    void CheckLock();
    /// After a fall of the player.
    static void ResetAll();
    void forceReset() {}

    void doUnlock() override { playing = true; }

    void onCreate() override;
    void onStart() override;
    void onDestroy() override;
};
