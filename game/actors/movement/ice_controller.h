#pragma once
#include "engine/engine.h"

class CharacterMovementControl;
class DashPower;
class GroundSensor;

/// Lets the player slide on ice: half of the own steps, the rest is the speed that he came with.
class IceController : public Component {
public:
    // Set by the scene.
    float lerpSpeed = 0;  // how soon the slide takes over a greater speed
    float slipFactor = 0.5f;
    float checkTimerInterval = 0.5f;  // seconds between looks at the floor
    float wallDistance = 1;           // brakes so close to walls; 0: never

    /// Whether a floor of this material is as smooth as ice.
    static bool IsIce(std::string_view material);
    bool IsOnIce() const { return publicIsOnIce; }
    const std::string& GetGroundMaterial() const { return groundMaterial; }
    Vec3 GetVelocity() const { return iceVelocity; }
    /// Whoever throws or lets go of the player hands the speed over. Counts only on ice.
    void SetVelocity(Vec3 vel);
    /// In each step of a pull.
    void SetIsHookShotting() { hookshotting = true; }
    void DoRoll() { SetOffIce(); }
    void SetOffIce();

    void onStart() override;
    void onStep() override;

private:
    void checkGround();
    void slide();
    void handOver();

    Ref<GroundSensor> groundSensor;
    Ref<CharacterMovementControl> movement;
    Ref<DashPower> dashing;
    std::string groundMaterial;
    Vec3 iceVelocity{0};
    float checkTimer = 0;
    bool publicIsOnIce = false;
    bool onIce = false;
    bool hookshotting = false;
};
