#pragma once
#include "engine/engine.h"

class ArmIKTarget;
class LimbSolver;

/// The arm of a giant of the forest: its fist follows the player high above him, and comes down.
class ForestSpiritBoss : public Component {
public:
    Ref<LimbSolver> leftArm;  // its target has the ArmIKTarget

    bool raiseFistLeft = false, slamFistLeft = false;
    float leftPoundPercent = 0;  // 0 on the ground, 1 raised

    void raiseFist() { raiseFistLeft = true; }
    void slamFist();

    void onStart() override;
    void onFrame() override;

private:
    Ref<ArmIKTarget> leftTarget;
};

/// Where the fist is: above the player, as far as the arm reaches and on its own side.
class ArmIKTarget : public Component {
public:
    Ref<SceneObject> root;  // the shoulder
    float minDist = 0, maxDist = 10;
    bool limitLeft = false;  // keeps to the left of its root, else to the right

    float height = 0;  // above its root; the giant says it

    void onFrame() override;
};
