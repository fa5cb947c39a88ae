#pragma once
#include "game/weapons/melee/weapon.h"

class AILookAtIK;
class MeshRenderer;

/// An attack that is charged while it is held, and let go in the first step without a Charge().
class _ChargeWeapon : public _Weapon {
public:
    // Set by the scene.
    Ref<SceneObject> weaponModel;             // glows
    Ref<Light> chargeLight;                   // on while he charges
    float chargeTime = 2;                     // seconds
    float minimumChargePower = 0.5f;          // a charge that has begun goes on to here
    float chargePhysicsPullInfluence = 0.5f;  // how much of the lunge depends on the charge

    float chargedPower = 0;  // 0 to 1
    bool fullyCharged = false;

    void Initialise(WeaponControl& wc) override;
    void Charge() override;
    virtual void Release();
    void VisualSlash(bool playSound) override;
    void Cancel(bool forceCancel) override;
    void ForceSlashInstant() override;
    bool IsCharging() const override;
    bool IsHoldingCharge() const override { return chargeHeld2; }

    void onStart() override;
    void onStep() override;
    void onDestroy() override;

protected:
    void setNoCharge() override {}  // instead of _Weapon's: the charge shows until the swing ends
    float getSlashPower() const override;
    bool applyDamage(Damageable& target, Vec3 impactPos) override;
    virtual void startChargeAnim();

    bool isHookshotAttack() const { return debugId == "hookshot"; }

private:
    bool beginCharge();
    void glow(float amount);
    void lookAhead(float weight);
    void relax();

    Ref<AILookAtIK> lookIk;
    bool chargeHeld = false;   // in this step
    bool chargeHeld2 = false;  // since some steps
    float storedCharge = 0;    // of the last release
};

/// Strikes the ground before the player when it is let go.
class _ChargeWeaponOverhead : public _ChargeWeapon {
public:
    Ref<SceneObject> slamImpactPrefab;  // with a SlamImpact
    Ref<SceneObject> slamImpactPoint;

    void ForceSlashInstant() override;
    void onLateFrame() override;

protected:
    void startPlayerAnimation() override;
    void impact(float power) override;

private:
    bool bufferedImpact = false;
    float bufferedImpactPower = 0;
};

/// Hits only with its tip.
class _ChargeWeaponThrust : public _ChargeWeapon {
public:
    Ref<SceneObject> spearTip;
    void checkCollisions() override;
};
