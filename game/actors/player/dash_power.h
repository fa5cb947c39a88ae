#pragma once
#include "game/input_camera/bufferable_input.h"

class CharacterMovementControl;
class DamageableCharacter;
class FeatherParticleController;
class GroundSensor;
class IceController;
class InputLock;
class PlayerAnimation;
class WeaponControl;

/// The roll: a short burst along the stick, safe at its start, followed by a cooldown. The player
/// has one, and so have enemies that dodge.
class DashPower : public BufferableInput {
public:
    // Set by the scene.
    float maxDashTime = 0.4f;  // seconds
    float dashSpeed = 30;      // at its peak
    Curve speedTween;          // share of it over the roll
    std::string dashLayer;     // that the object is on meanwhile; empty: stays
    float cooldownTime = 0.3f;
    float invulTime = 0.2f;

    Vec3 dashVector{0};
    float dashTimer = 0;  // seconds left
    float cooldownTimer = 0;
    bool rollFlag = false;  // rolling, as all others see it

    /// Along the stick, or along the last direction when that rests.
    void Dash();
    virtual void Dash(Vec3 inVec);
    /// As soon as it is allowed.
    void TryBuffer();
    bool IsOnCooldown() const { return cooldownTimer > 0; }
    void ResetCooldown() { cooldownTimer = 0; }
    void ClearCooldown() { cooldownTimer = 0; }
    void SetOnCoolDown(float over) { cooldownTimer = over > 0 ? over : cooldownTime; }
    /// Without a new cooldown.
    void CancelRoll();
    /// Others may act again; the motion goes on to its end.
    void ForceEndRoll() { rollFlag = false; }
    void InvokeCooldown() { endDash(); }
    bool IsDashing() const { return rollFlag; }
    float GetDashPercent() const { return 1 - dashTimer / maxDashTime; }
    /// The roll that the player may have bought.
    void CheckUpgrade();

    void onStart() override;
    void onStep() override;

protected:
    virtual void updateDash();

private:
    bool followsGround() const;
    void endDash();

    int defaultLayer = 0;
    Ref<CharacterMovementControl> control;
    Ref<GroundSensor> groundSensor;
    Ref<InputLock> inputLock;
    Ref<WeaponControl> weapon;
    Ref<PlayerAnimation> animationControl;
    Ref<DamageableCharacter> damageableComponent;
    Ref<FeatherParticleController> feathers;
    Ref<IceController> iceControl;
    bool playerDash = false;
};
