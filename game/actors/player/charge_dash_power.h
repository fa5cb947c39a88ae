#pragma once
#include "engine/engine.h"

class AILookAtIK;
class Body;
class CharacterMovementControl;
class FeatherParticleController;
class ParticleSystem;
class PlayerAnimation;

/// A flight that is charged and let go. It also gives the player's walk its pace: on the ground it
/// sets the movement's acceleration and friction in every step.
class ChargeDashPower : public Component {
public:
    // Set by the scene.
    float speedMultiplier = 2;
    Ref<ParticleSystem> particles;  // trail of the flight
    float chargeTime = 0.25f;       // seconds

    float charge = 0;  // 0 to 1

    void Charge();  // once in each frame in which it is held
    void Release();
    void EndDash();
    bool IsDashing() const { return isDashing; }
    bool ShowWeapon() const;

    void onStart() override;
    void onStep() override;

private:
    void fly();
    void lookAtDirection(float power);

    Ref<CharacterMovementControl> movement;
    Ref<Body> body;
    Ref<PlayerAnimation> animationControl;
    Ref<FeatherParticleController> feathers;
    Ref<AILookAtIK> lookIk;
    float baseSpeed = 0, baseFriction = 0;
    bool isDashing = false;
    float burstMultiplier = 0;  // 2 when let go, then down to 1
    Vec3 oldPos{0};
};
