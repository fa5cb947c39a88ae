#pragma once
#include "game/weapons/powers/arrow_power.h"

class Damageable;
class HookshotArrow;
class IceController;
class LineRenderer;

/// Fires a hook on a chain. What it holds on to pulls the player over, from anything else it comes
/// back. He can't act meanwhile, but strike once on the way.
class Hookshot : public _ArrowPower {
public:
    // Set by the template.
    float maxPullDistance = 20;  // as far as the hook flies
    float maxPullTime = 0.6f;    // seconds for a pull over that distance

    enum class State { idle, flying, pulling, slashPulling, recalling };
    State state = State::idle;
    float pullTween = 0;        // 0 to 1
    float recallTween = 0;      // 1 to 0, while the hook flies back
    Vec3 pullTarget{0};         // where the pull ends
    float distancePercent = 0;  // of the hook when it struck, in ranges

    Hookshot() { animationName = "Hookshot"; }

    /// The hook has struck `p`, perhaps somebody.
    void Hit(Vec3 p, bool canHook, Damageable* dmg);

    bool IsPullingPlayer() const override;
    bool CanAim() const override { return !alreadyAimingFlag; }
    void NotHoldingAim() override { alreadyAimingFlag = false; }
    void CheckUpgrades() override;  // not those of the bow
    using _ArrowPower::Release;
    void Release(Vec3 overrideDirection) override;
    void onStart() override;
    void onStep() override;
    void onLateFrame() override;
    void onDestroy() override;

protected:
    bool shootsArrows() const override { return false; }
    void useCharge() override {}  // it costs nothing
    void heldStartAnimation() override;
    void heldChargeAnimation() override { heldStartAnimation(); }

private:
    void followHook();
    void recallHook();
    void slashOnTheWay();
    void followTarget();
    void pull();
    void recall();
    void letGoOfHook();
    void endPull();
    void showChain();

    Ref<HookshotArrow> hookArrow;  // while it flies
    Ref<SceneObject> hookArrowObj;
    Ref<LineRenderer> chain;
    Ref<IceController> iceControl;
    Vec3 startHookshotPos{0};         // of the player
    Ref<SceneObject> trackTransform;  // whom the hook holds on to
    Vec3 pullTrackOffset{0};          // from there to the end of the pull
    Vec3 hookTrackOffset{0};          // and to the hook
    bool isSlashing = false, wantsSlash = false;
    bool alreadyAimingFlag = false;  // no new aim until the last one is let go
};
ENUM_NAMES(Hookshot::State, "idle", "flying", "pulling", "slashPulling", "recalling")
