#pragma once
#include "game/world/signals/base_lock.h"

class Collider;
class MeshRenderer;

/// Doors that move or melt away while their lock is open.

/// Two leaves that slide apart, and close again.
class SlidingDoor : public BaseLock {
public:
    // Set by the scene.
    Ref<SceneObject> leftDoor, rightDoor;
    Curve openCurve, closeCurve;
    float openTime = 1;  // seconds
    float maxOpenDistance = 1;

    float openTween = 0;

    void onStart() override;
    void onFrame() override;

private:
    void place(float share) const;
    bool playedOpenSound = false;
};

/// Dissolves, and forms again. Once its start key is unlocked it follows only the end key.
class DissolveDoor : public BaseLock {
public:
    Ref<BaseKey> startKey, endKey;
    float unlockDelay = 1;  // seconds, the first time

    float timer = 0;  // how much of it is there
    bool started = false;

    void onStart() override;
    void onFrame() override;

private:
    void show(float share);
    Ref<MeshRenderer> mesh;
    Ref<Collider> collide;
};

/// A piece of wall that slides back, then aside. Its own object moves.
class SecretWallDoor : public BaseLock {
public:
    Ref<SceneObject> node1, node2;     // where it goes
    float maxTime1 = 1, maxTime2 = 1;  // seconds
    Curve curve1, curve2;

    float tween1 = 0, tween2 = 0;

    void onStart() override;
    void onFrame() override;

private:
    void fullyUnlock();
    Ref<Collider> boxCollider;
    Vec3 startPos{0}, node1Pos{0}, node2Pos{0};
    bool didPlaySound = false;
};
