#pragma once
#include "engine/engine.h"

class BaseKey;
class BaseLock;
class SwitchCamera;

/// The base of doors that slide between their place, where they shut the way, and an offset, where
/// they are open. The lock on their object or below says which.
class ArenaDoor : public Component {
public:
    // --- Set by the scene.
    Vec3 doorEndPos{0};  // the moving door's place while it is open
    // Share of that on the way shut, and on the way open.
    Curve lockCurve = Curve::ease(0, 1, 1, 0), unlockCurve = Curve::ease(0, 0, 1, 1);
    float lockTime = 1, unlockTime = 1;  // seconds
    /// Stops everything while the door is shut, else only enemies.
    Ref<SceneObject> blocker;

    // --- State
    float tween = 1;  // of the movement: 0 to 1
    bool locking = false, unlocking = false;
    bool doneLock = false, doneUnlock = false;  // what it did last

protected:
    virtual SceneObject* findDoor() const;
    virtual void didLock() {}
    virtual void didUnlock() {}

    void findParts();
    void startLocking();
    void startUnlocking();
    void move();
    void standOpen();
    void blockEverything(bool everything) const;

    Ref<BaseLock> lockComponent;
    Ref<SceneObject> doorObject;  // moves

private:
    void finishMove();
    void place(float share) const;
};

/// Follows its lock both ways.
class DoorTimed : public ArenaDoor {
public:
    void onStart() override;
    void onStep() override;
    void onFrame() override { move(); }
};

/// Shuts the player in for a fight, and opens once that is won. A camera may show both.
class KillDoor : public ArenaDoor {
public:
    // --- Set by the scene.
    bool lockOnLoad = false;  // stands open until the start key is unlocked
    Ref<BaseKey> startKey;
    float unlockDelay = 0;  // seconds from the victory on; it moves one second later
    bool useCameraOnLock = false, useCameraOnUnlock = false;
    bool overheadCamera = false;      // the game's own camera shows it all
    Ref<SceneObject> playerSpawnPos;  // where he stands in the picture

    // --- State
    bool started = false;
    bool shouldLock = false;  // it is time to shut
    float waitTimer = 0;      // seconds until it moves

    void onStart() override;
    void onFrame() override;

protected:
    SceneObject* findDoor() const override;
    void didLock() override;
    void didUnlock() override;

private:
    void shutIn();
    void waitForVictory();
    void showWithCamera(bool wanted) const;
    void hideFromCamera(bool wanted) const;
    Ref<SwitchCamera> theCamera;
};
