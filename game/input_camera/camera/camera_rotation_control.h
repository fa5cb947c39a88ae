#pragma once
#include "engine/audio/sound_name.h"
#include "engine/engine.h"

class BoxCollider;

/// The pivot of the game's camera: from which side and how steeply it looks down.
class CameraRotationControl : public Component {
public:
    static inline Ref<CameraRotationControl> instance;

    Curve tweenCurve;
    float rotationTime = 1;  // seconds of a turn at speed 1
    float angle = 0;         // the heading

    void RotateLeft();
    void RotateRight();
    /// False when it looks from there already.
    bool Rotate(float a, float speed);
    /// Turns the pivot any way, in `t` seconds; `Reset` goes back.
    void RotateTo(Vec3 euler, float t);
    void Reset(float t);
    /// Handed in every frame by a rail; without one the heading eases back to 0. `lerpSpeed` is the
    /// share of the way a second.
    static void OverrideRotation(float r, float lerpSpeed);
    /// Counts while the heading is overridden, too.
    static void OverrideHeight(float r, float lerpSpeed);
    /// By itself, not along a rail with the player.
    bool IsRotating() const { return (tween < 1 && !isOverridden) || eulerTween < 1; }

    void onCreate() override { instance = this; }
    void onStart() override;
    void onFrame() override;

private:
    static constexpr float usualHeight = 45;
    void turnTo(float heading);
    void updateHeading();

    static inline float angleOverride = 0, heightOverride = usualHeight;
    static inline bool lockRotationControl = false;  // overridden since the last frame

    bool isOverridden = false;  // in the last frame
    float rotationSpeedMultiplier = 1;
    float tween = 1, startAngle = 0, endAngle = 0;
    float startHeight = usualHeight;
    Quat storedRotation = noTurn;  // at the end of the last turn
    Quat eulerStart = noTurn, eulerTarget = noTurn;
    float eulerTime = 1, eulerTween = 1;
};

/// Turns the camera when the player leaves this box through one of two walls.
class CameraRotationPoint : public Component {
public:
    enum class ExitWall { North, East, South, West };
    ExitWall rightWall = ExitWall::North, leftWall = ExitWall::East;

    void onStart() override;
    void onStep() override;

private:
    void leave(Vec3 place) const;
    Ref<BoxCollider> box;
    bool inside = false;
};
ENUM_NAMES(CameraRotationPoint::ExitWall, "North", "East", "South", "West")

/// Turns the camera when the player comes in. Another one must be used before this turns again.
class CameraRotationPointSimple : public Component {
public:
    static inline Ref<CameraRotationPointSimple> lastUsed;

    float rotationTarget = 0;  // the heading
    SoundName soundTrigger;    // posted at the first turn away from the usual heading
    float speed = 1;

    void onTriggerEnter(Collider& other) override;

private:
    bool playedJingle = false;
};
