#pragma once
#include "engine/engine.h"

// Small components that turn or scale their object by a fixed rule.

/// Faces the player's camera, and may breathe.
class BillboardRotation : public Component {
public:
    float scaleWobble = 0;  // share of its size
    float scaleSpeed = 0;   // radians a second

    void onStart() override;
    void onLateFrame() override;

private:
    Vec3 baseScale{1};
    float scale = 0;
};

/// Turns about its own forward axis, like a wheel of light.
class BillboardAndRotate : public Component {
public:
    float startAngle = 0;
    float rotateSpeed = 0;  // degrees a second

    void onStart() override { currentAngle = startAngle; }
    void onLateFrame() override;

private:
    float currentAngle = 0;
};

/// Something flat on the ground that rocks.
class RotationSine : public Component {
public:
    float speed = 1;  // times a second

    void onFrame() override;

private:
    float tween = 0;
};

class SinWobbleScale : public Component {
public:
    Vec3 wobblePower{0};     // added to its size where the curve is 1
    Curve curve;             // over one wobble
    float speed = 1;         // wobbles a second
    float randomOffset = 0;  // where it begins: up to so many wobbles later

    void onStart() override;
    void onFrame() override;

private:
    Vec3 startScale{1};
    float timer = 0;
};

/// Keeps the rain above the camera.
class RainControl : public Component {
public:
    void onFrame() override;
};
