#pragma once
#include "game/actors/damageable_character.h"

class Animator;
class DashPower;
class PlayerInputControl;
class WeaponControl;
class WeaponOffhandControl;

/// The player as others hit him. Every hit that counts costs exactly one unit of health; some
/// knock him over, and out of that he may roll.
class DamageablePlayer : public DamageableCharacter {
public:
    // Set by the scene.
    float stunTime = 1;  // seconds on the ground, without being hurt again
    Curve poisonCurve;   // how strongly the poison in him colours the picture

    bool godmode = false;

    bool ReceiveDamage(const Hit& hit) override;
    void applyHealthChange(float value) override;
    void SetMaxHP(float mh);
    /// Health that an enchantment gives.
    void SetHealthBonus(int newHp);
    /// Knocked over without being hurt.
    void Stun(Vec3 originPos);
    void GetSmacked(Vec3 originPos);
    void SetGodMode(bool value);
    void ToggleGodMode();
    bool IsInjured() const { return injured; }
    /// As he gets up, until he steers: a roll now leads away from there.
    bool FacesBlow() const;
    void OnDeath();

    void onStart() override;
    void onStep() override;
    void onFrame() override;

protected:
    void updatePoison() override;
    void Die() override;
    void startDrown() override;
    void updateDrown() override {}  // instead of DamageableCharacter's: PlayerGlobal does it

private:
    static bool hurtsNow(DamageType type);
    void showHit(DamageType type);
    void feelHit();
    void fallOver(Vec3 originPos, float force, bool dead);
    void getUp();
    void stopActing();

    Ref<Animator> anim;
    Ref<WeaponControl> weaponControl;
    Ref<WeaponOffhandControl> weaponOffhandControl;
    Ref<PlayerInputControl> inputControl;
    Ref<DashPower> dash;
    float injuredTimer = 0;
    Vec3 towardsBlow{0};
    bool injured = false;
    bool playedRecover = false;
};
