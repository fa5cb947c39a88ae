#pragma once
#include "game/weapons/melee/weapon.h"

/// The umbrella: open in the hand, shut in the swing and on the back.
class Weapon_Umbrella : public _Weapon {
public:
    /// For all attacks of the umbrella; outlives the weapon.
    static inline bool open = true;
    static void SetOpen(Animator* umbrella, bool op);

    void Initialise(WeaponControl& wc) override;
    bool Attack(bool bypassInputLock, bool playSound) override;
    void SetHolstered(bool on) override;
    void SetUmbrellaOpen(bool op) { SetOpen(anim.get(), op); }

protected:
    void finishSlash(bool forceFinish) override;

private:
    Ref<Animator> anim;
};
