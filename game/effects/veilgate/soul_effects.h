#pragma once
#include "engine/engine.h"

class Drawable;

/// A line of light on a door: grows after a while, then keeps turning and swelling.
class DoorLine : public Component {
public:
    float delay = 0, appearTime = 0.2f;  // seconds
    Vec3 scale{1};
    float extraScale = 1, extraScaleSpeed = 1;
    float xSpeed = 1;  // quarter degrees a second

    void onStart() override;
    void onFrame() override;

private:
    Vec3 newAngle{0};
    float scaleTween = 0;
};

/// A chain of pieces, each dragged by the one before.
class DragSoul : public Component {
public:
    std::vector<Ref<SceneObject>> draggers;  // the head first
    float dragValue = 0.5f;                  // share of the way a step

    void onStep() override;
};

/// Turns, and wears away and grows again like a breath.
class SoulSphere : public Component {
public:
    Vec3 rotateAxis = axis::up;
    float rotateSpeed = 0;              // degrees a second
    float oscSpeed = 0, oscAmount = 0;  // radians a second; of the dissolve
    float baseDissolve = 0.3f;

    void onStart() override;
    void onFrame() override;

private:
    Ref<Drawable> mRend;
    float timer = 0, angle = 0;
};
