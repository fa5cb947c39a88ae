#pragma once
#include "game/world/objects/traps/trap.h"

class Damageable;
class Light;
class ParticleSystem;

/// Sends a beam along its forward axis, after a charge that warns. Its first child is the beam, one
/// unit long and thick, the second one the sphere that grows while it charges.
class TrapLaser : public Trap {
public:
    // Set by the scene.
    float maxThickness = 0.4f;
    Curve prepCurve;           // size of the sphere over the charge
    float maxPrepTime = 1;     // seconds of the charge
    bool nonBurster = false;   // fires by itself, not only when it is told to
    Ref<Light> laserHitLight;  // stays where the beam ends

    bool laserOnline = false;  // charges or fires
    float prepTimer = 0;       // 0 to 1 over the charge

    /// Charges for `prep` seconds, then fires for `t`.
    void Burst(float t, float prep);
    bool IsLaserFiring() const { return isActive && prepTimer >= 1; }
    void SetOnline(bool on);

    void StartTrap() override;
    void StopTrap() override;

    void onStart() override;
    void onStep() override;

protected:
    bool isSilent = false;

private:
    void sound(std::string_view event);
    void charge();
    void fire();
    void castBeam(float thickness);
    void hurtBeside(float radius, float length);
    void hurt(Damageable& struck);
    void decay();
    void moveSphere(float size);
    void updateSparks();

    Ref<SceneObject> beam, prepSphere;
    Ref<ParticleSystem> sparks;
    Vec3 beamScale{0};  // thick, thick, long
    float sphereSize = 0;
    Vec3 hitPoint{0};
    float burstTimer = 0;  // seconds
};

/// The same without a sound, for places with many.
class TrapLaser_Basic : public TrapLaser {
public:
    TrapLaser_Basic() {
        nonBurster = true;
        isSilent = true;
    }
};

/// Lets the laser below it fire in bursts.
class TrapLaserBurst : public SalvoTrap {
public:
    // Set by the scene, in seconds.
    float laserChargeTime = 0, laserActiveTime = 0, laserRechargeTime = 0;

    void onStart() override { laser = object().getInChildren<TrapLaser>(); }

protected:
    void doShot() override;
    float timeToFirstShot() const override {
        return laserChargeTime + laserActiveTime + laserRechargeTime;
    }

private:
    Ref<TrapLaser> laser;
};
