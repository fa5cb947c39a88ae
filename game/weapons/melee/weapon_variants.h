#pragma once
#include "game/weapons/melee/weapon.h"

class Weapon_Sword : public _Weapon {};
class Weapon_Daggers : public _Weapon {};

/// The blow out of a roll, with a blade.
class Weapon_SwordOverhead : public Weapon_Sword {
public:
    Ref<SceneObject> particles;  // at the blow

    void ClearBuffer() override;
    bool Attack(bool bypassInputLock, bool playSound) override;
    bool IsActive() const override { return rollingActive; }
    void checkCollisions() override;
    void onStart() override;

protected:
    void updateDirectionVector() override {}  // instead of _Weapon's: the roll carries him
    void startPlayerAnimation() override;
    void finishSlash(bool forceFinish) override;

private:
    bool rollingActive = false;
};

/// The blow out of a roll, with something heavy.
class Weapon_HammerOverhead : public Weapon_Sword {
public:
    Ref<SceneObject> particles;

    void ClearBuffer() override;
    bool Attack(bool bypassInputLock, bool playSound) override;
    void checkCollisions() override;
    void onStart() override;
    void onDestroy() override { ClearBuffer(); }

protected:
    void updateDirectionVector() override {}  // instead of _Weapon's: the roll carries him
    void startPlayerAnimation() override;
    void finishSlash(bool forceFinish) override;
};

/// Its enchantment works through blows on the ground, too.
class Weapon_HammerSwing : public _Weapon {
public:
    void HeavyEnchantEffect(Vec3 point, float damage, float range) override;
};

/// Refills the powers; refuses when the bar that it shows them on is full.
class Weapon_Reloader : public _Weapon {
public:
    bool Attack(bool bypassInputLock, bool playSound) override;
    void onStep() override;

private:
    int disabletimer = 0;  // steps
};
