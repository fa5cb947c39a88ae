#pragma once
#include "game/weapons/powers/arrow_power.h"

class FireArrow;

/// The fire power: throws a fireball. Caught again, that gives a charge back.
///
/// A thrown one stays `arrowInstance` until the next is drawn, so a blow that the player takes puts
/// it out.
class ArrowFireBlast : public _ArrowPower {
public:
    Ref<FireArrow> theFireArrow;  // the last one that was thrown

    ArrowFireBlast() { animationName = "Arrow_magic"; }

    /// It came back to the player.
    void Returned();

    void CheckUpgrades() override { wearColorOf("upgrade_fire"); }  // not those of the bow
    void onDestroy() override;

protected:
    bool shootsArrows() const override { return false; }
    void lockArrowToHand() override;
    void spawnArrow() override;
    void shootArrow() override;
};
