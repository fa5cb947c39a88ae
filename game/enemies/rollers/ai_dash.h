#pragma once
#include "engine/engine.h"

class CharacterMovementControl;
class DashPower;

/// Lets an enemy roll like the player, and hurts whom his trigger touches on the way. His clips say
/// when, his template or brain where to.
class AI_Dash : public Component {
public:
    float timeBetweenDashes = 1;  // seconds, and up to half of them more
    Vec3 dashVector{0};           // where the next one leads

    float timer = 1;         // seconds until the next one is due, while somebody charges
    float dashingTimer = 0;  // seconds left of this one

    void DoAttack() { doDash(); }
    void charge();
    void resetTimer();
    bool IsDashing() const { return dashingTimer > 0; }
    /// 1 at its start, 0 at its end.
    float DashPercent() const;
    void endDash() {}

    void onStart() override;
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;

private:
    void doDash();

    Ref<DashPower> dashPower;
    Ref<CharacterMovementControl> control;
};
