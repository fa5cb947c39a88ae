#pragma once
#include "engine/engine.h"

// Small components that keep their object in motion. Most are of one of two families: what floats
// goes up and down around a place, what turns does so about an axis. A new kind says how fast.

class Floating : public Component {
protected:
    /// `speed` in radians a second.
    Vec3 floatAround(Vec3 place, float speed, float height);

    float wave = 0;  // radians
    Vec3 startPos{0};
};

/// Each in its own time.
class SineFloat : public Floating {
public:
    float sineSpeed = 0;  // radians a second; each object takes 0.7 to 1 of it
    float sineMax = 0;    // how far up and down

    void onStart() override;
    void onFrame() override;
};

/// With what it lies on.
class FloatingBouy : public Floating {
public:
    float speed = 1;        // radians a second
    float distance = 0.1f;  // units

    void onStart() override { startPos = object().localPosition(); }
    void onFrame() override;
};

/// Turns its face to the player.
class PaintingFloat : public Floating {
public:
    float tweenSpeed = 1;  // how soon: share a second
    float sineSpeed = 1;   // radians a second
    float sineMax = 0.1f;  // units up and down

    void onStart() override { startPos = object().position(); }
    void onFrame() override;
};

/// An item that waits for the player, around its parent's place; it turns, too.
class ItemFloater : public Floating {
public:
    float yDistance = 0;
    float ySpeed = 0;         // radians in a sixtieth of a second
    float rotationSpeed = 0;  // degrees in a sixtieth of a second

    void onStart() override;
    void onFrame() override;

private:
    float angle = 0;
};

class Turning : public Component {
protected:
    /// To `angle`, which goes on by `degrees` for the next time. Other turns of the object are lost.
    void turn(Vec3 axis, float degrees, bool local = false);
    /// There and back, up to `widest` degrees to each side.
    void swing(Vec3 axis, float widest, float radians);

    float angle = 0;
    float wave = 0;  // radians
};

class Rotator : public Turning {
public:
    float speed = 0;  // degrees a second
    Vec3 axis = axis::up;
    bool local = false;
    bool nightAffected = false;
    float nightModifier = 1;  // of the speed by night
    bool takeZStart = false;  // begins with the object's roll, not its yaw

    void onStart() override;
    void onFrame() override;
};

/// For some effects that count frames.
class Spinner : public Turning {
public:
    float speed = 0;  // degrees a frame

    void onFrame() override { turn(axis::up, speed); }
};

/// Swings about the forward axis, also while the game is paused.
class SineRotator : public Turning {
public:
    float maxAngle = 0;
    float speed = 0;  // radians a second

    void onFrame() override { swing(axis::forward, maxAngle, Clock::unscaledFrameTime() * speed); }
};

/// Something flat on the ground that rocks.
class RotationSine : public Turning {
public:
    float speed = 1;  // times a second

    void onFrame() override;
};

/// Adds to whatever else turns its object.
class RotateObject : public Component {
public:
    void onFrame() override;
};

/// Looks where the reference looks, but with another up.
class DynamicRotateToAxis : public Component {
public:
    Ref<SceneObject> reference;
    Vec3 targetDirection = axis::up;

    void onLateFrame() override;
};

// --- What changes its size

/// Swells and shrinks while it is enabled.
class Pulser : public Component {
public:
    float speed = 4;        // radians a second
    float strength = 0.1f;  // of the object's own size

    void onStart() override { size = object().localScale(); }
    void onFrame() override;
    void onDisable() override;

private:
    Vec3 size{0};
    float sine = 0;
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
