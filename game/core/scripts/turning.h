#pragma once
#include "engine/engine.h"

// Small components that keep their object in motion: it floats, breathes, swings or turns.

class SineFloat : public Component {
public:
    float sineSpeed = 0;  // radians a second; each object takes 0.7 to 1 of it
    float sineMax = 0;    // how far up and down

    void onStart() override;
    void onFrame() override;

private:
    float sineValue = 0;
    Vec3 startPos{0};
};

/// Its size runs through the curve again and again.
class SineScale : public Component {
public:
    Curve curve;
    float maxTime = 1;  // seconds of one run

    void onStart() override;
    void onFrame() override;

private:
    float tween = 0;
};

/// Swings about the forward axis, also while the game is paused.
class SineRotator : public Component {
public:
    float maxAngle = 0;
    float speed = 0;  // radians a second

    void onFrame() override;

private:
    float value = 0;
};

class RotateObject : public Component {
public:
    void onFrame() override;
};

/// Turns about the axis alone: other turns of the object are lost.
class Rotator : public Component {
public:
    float speed = 0;  // degrees a second
    Vec3 axis = axis::up;
    bool local = false;
    bool nightAffected = false;
    float nightModifier = 1;  // of the speed by night
    bool takeZStart = false;  // begins with the object's roll, not its yaw

    void onStart() override;
    void onFrame() override;

private:
    float angle = 0;
};

/// The same for some effects that count frames.
class Spinner : public Component {
public:
    float speed = 0;  // degrees a frame

    void onFrame() override;

private:
    float angle = 0;
};

/// Looks where the reference looks, but with another up.
class DynamicRotateToAxis : public Component {
public:
    Ref<SceneObject> reference;
    Vec3 targetDirection = axis::up;

    void onLateFrame() override;
};
