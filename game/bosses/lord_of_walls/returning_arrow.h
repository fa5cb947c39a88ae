#pragma once
#include "game/weapons/powers/arrow_power.h"
#include "game/weapons/powers/arrow_variants.h"

/// Sticks in walls until it is called back, and hurts whoever is in its way then, too.
class ReturningArrow : public PiercingArrow {
public:
    /// One step of its way to the point. True once it is there.
    bool Recall(Vec3 point);

    void onStart() override;

protected:
    void maintainElevation() override {}  // it flies straight to the bow
    void endAtWall() override;

private:
    Vec3 startScale{1};
    float recalledFor = 0;  // seconds
};

/// The bow of the lord of walls. While its arrow is out, holding it calls that back.
class ArrowReturnPower : public _ArrowPower {
public:
    ArrowReturnPower() { playerOwned = false; }

    bool CanShoot() const { return !arrowReturnInstance; }

    void Held() override;

protected:
    void shootArrow() override;

private:
    void keepOutOfWalls();

    Ref<ReturningArrow> arrowReturnInstance;  // the one that is out
};
