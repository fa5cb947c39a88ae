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

/// Keeps the rain above the camera.
class RainControl : public Component {
public:
    void onFrame() override;
};
