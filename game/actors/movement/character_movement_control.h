#pragma once
#include "engine/engine.h"

class Body;
class GroundSensor;
class PlayerAnimation;

/// Moves a character: from what input or a brain asks for to the velocity of its body, with
/// friction, a speed limit, slopes, falling, blows and ice.
///
/// The root faces away from the visible front: it is turned to the heading plus 180 degrees.
/// The amounts "a step" are meant for 50 physics steps a second.
class CharacterMovementControl : public Component {
public:
    // Set by the scene.
    float maxSpeed = 2;
    float acceleration = 1;           // velocity gained a step per unit of input
    float slowDownMultiplier = 0.9f;  // friction, for 30 steps a second; converted at the start
    float characterHeight = 1;        // of the body's centre above the feet
    bool useRootMotion = false;       // the clips move the body
    float rotationSpeed = 20;
    bool shouldUpdateRotation = true;
    float speedMultiplier = 1;
    bool limitVelocityToMaxSpeed = true;
    int spawnInTime = 20;         // steps for which a new character is held still
    bool overrideGravity = true;  // drives the body; false leaves it alone
    float gravity = 2;            // speed of the fall gained a step
    float speedTurnThreshold = 0.5f;
    float defaultRotationOffset = 180;
    float targetRotationSpeed = 0;   // above 0: rotationSpeed eases there
    float targetMaxSpeed = -5;       // above -1: maxSpeed eases there
    bool alwaysAbsorbAngle = false;  // others turn the object, too

    Ref<GroundSensor> groundSensor;
    Ref<Body> body;
    Ref<PlayerAnimation> animControl;  // told whether the feet are on the ground; may be none
    Vec3 velocity{0};                  // from input
    Vec3 gravitationalVelocity{0};     // subtracted: a fall counts upwards
    Vec3 externalForceVelocity{0};     // from blows
    Vec3 slipVelocity{0};              // from ice
    Vec3 lastInput{0};                 // the last direction that was meant, 1 long
    bool lastFrameOnGround = false;
    float speedLimiter = 1;  // 0 on landing, then back to 1
    float slowDown = 1;      // more friction in the next step only
    float angle = 0;         // the root's yaw
    float freezeTimer = 0;   // seconds in which input doesn't count
    float slipFactor = 0;    // share of the own velocity that ice takes

    /// One step's wish; its length counts.
    virtual void TakeMovementInput(Vec3 inputVector, float accelMulti);
    /// For scripted walks: no upgrades, and never faster than the limit.
    virtual void TakeMovementInput_Cutscene(Vec3 inputVector, float accelMulti);
    virtual Vec3 GetInputVector() { return lastInput; }
    void SetLastInput(Vec3 direction) { lastInput = direction; }
    Vec3 GetLastInput() const { return lastInput; }
    /// A shot was let go: stand still for a moment.
    void ReleasedArrow();

    virtual void SetVelocity(Vec3 v);
    /// With `force` the body has it at once.
    virtual void SetVelocity(Vec3 v, bool force);
    void MultiplyVelocity(float value) { velocity *= value; }
    Vec3 GetVelocity() const { return velocity + gravitationalVelocity; }
    void SetExternalVelocity(Vec3 v) { externalForceVelocity = v; }
    void SetSlipVelocity(Vec3 v) { slipVelocity = v; }
    void SetSlipFactor(float share) { slipFactor = share; }
    virtual float GetSlipFactor() { return slipFactor; }
    virtual Vec3 GetSlipVelocity() { return slipVelocity; }
    /// Downwards.
    void SetVerticalSpeed(float speed) { gravitationalVelocity.y = speed; }
    void Jump(float power) { gravitationalVelocity.y = -power; }
    void SetGravity(float value) { gravity = value; }
    void SlowDown(float strength) { slowDown = std::max(0.2f, slowDown - strength); }

    /// With all that makes the player faster or slower; it counts for every character.
    float getMaxSpeed() const;
    virtual void SetMaxSpeed(float target) { targetMaxSpeed = target; }
    void SetSpeedMultiplier(float value) { speedMultiplier = value; }
    void SetCanLimitVelocity(bool on) { limitVelocityToMaxSpeed = on; }
    virtual bool CanLimitVelocity() { return limitVelocityToMaxSpeed; }

    void SetRotationSpeed(float value) { rotationSpeed = value; }
    void SetRotationSpeedFade(float value) { targetRotationSpeed = value; }
    void SetDefaultRotationOffset(float degrees) { defaultRotationOffset = degrees; }
    float GetRotationOffset() const { return defaultRotationOffset; }
    void SetShouldUpdateRotation(bool on);
    bool GetShouldUpdateRotation() const { return shouldUpdateRotation; }
    /// Somebody else has turned the object: go on from there.
    void AbsorbCurrentAngle();
    /// Turns the share `lerpSpeed` of the way to the heading of `v` plus `offset` degrees.
    void UpdateRotation(float lerpSpeed, Vec3 v, float offset);
    void SetDirection(Quat d);
    void flipAngle() { angle -= 180; }
    virtual void FlipAngle() {}

    /// From the character's position.
    Vec3 GetCentrePoint() const { return axis::up * characterHeight; }
    bool IsOnGround() const;

    void onStart() override;
    void onStep() override;
    void onFrame() override;

protected:
    virtual void applyVelocity(Vec3 v, bool force);
    virtual void land();

private:
    void accelerate(Vec3 inputVector, float accelMulti);
    void limitVelocity();
    void updateVerticalSpeed();
    bool standsOverEdge() const;
    void stopFallWhenHeld();

    float appliedFall = 0;  // in the latest step
};
