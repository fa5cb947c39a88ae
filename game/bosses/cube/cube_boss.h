#pragma once
#include "game/bosses/boss.h"

/// A great block that hops towards its target and tips over by a quarter turn with every hop. Its first
/// child is the block that is seen; its body falls by itself.
class CubeBoss : public _BOSS {
public:
    enum class Direction { North, East, South, West };  // +z, +x, -z, -x

    // Set by the scene.
    Ref<SceneObject> target;
    float jumpPower = 12;
    float rotateSpeed = 2;  // quarter turns a second

    float jumpRotateTween = 1;  // 1: it has tipped over

    /// Tips over where it is.
    void startJump(Direction dir);

    void onStart() override;
    void onFrame() override;

private:
    void hop();
    void checkLanding();
    void tip();

    Ref<SceneObject> rotationTransform;
    Quat startRotation = noTurn, endRotation = noTurn;
    bool inAir = false;  // it falls
};
