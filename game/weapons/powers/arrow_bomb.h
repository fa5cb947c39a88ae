/*
 * A thrown power and its projectile, which keep the arrow's charging and flight but change how the
 * hand lets go and what an impact does.
 */
#pragma once
#include "game/weapons/powers/arrow_bullet.h"
#include "game/weapons/powers/arrow_power.h"

/// The bomb power.
class ArrowBomb : public _ArrowPower {
public:
    void CheckUpgrades() override;
    void onFrame() override;

protected:
    bool shootsArrows() const override { return false; }
    // Follows the hand's position only; the rotation is left alone.
    void lockArrowToHand() override;
    void shootArrow() override;
};

/// Explodes where it strikes.
class BombArrow : public ArrowBullet {
public:
    bool frogImpact = false;  // swallowed: no explosion

protected:
    void createSpark(Vec3 pos, Vec3 n, bool scorch) override;
    bool handleWeirdCollision(const Collision& collision) override;
    void checkSpecialCollision(const Collision& collision) override;
};
