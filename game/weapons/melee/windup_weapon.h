#pragma once
#include "game/weapons/melee/weapon.h"

/// An attack that first takes a swing, whatever the button does, and then strikes.
class _Weapon_Windup : public _Weapon {
public:
    Ref<SceneObject> weaponModel;
    float windupTime = 0.5f;  // seconds

    bool Attack(bool bypassInputLock, bool playSound) override;
    void Charge() override;
    void Release();
    void Cancel(bool forceCancel) override;
    bool IsCharging() const override { return chargeHeld; }
    bool ShouldShowWeaponInHand() const override { return slashTimer > 0 || doWindup; }
    void onStep() override;

protected:
    /// Two steps after the swing has begun.
    virtual void swingImpact() {}

private:
    bool beginWindup();
    void strike();

    float windupTimer = 0;  // 0 to 1
    float activeWeaponTimer = 0;
    int impactTimer = 0;
    bool chargeHeld = false;
    bool doWindup = false;
};

/// Hits only with its tip.
class Weapon_Spear : public _Weapon_Windup {
public:
    Ref<SceneObject> spearTip;
    void checkCollisions() override { checkTip(spearTip.get()); }
};
