#pragma once
#include "game/ai/ai_brain.h"

class CharacterMoveRootAnim;
class SlashRing;
class SphereCollider;

/// Quick on his feet, with two blades: he strikes in pairs, springs aside afterwards, steps out of the
/// way of blows, and leaps at who keeps out of his reach.
///
/// His clips carry him and decide when a blow lands: assets/animators/dodger.json.
class AI_Dodger : public AI_Brain {
public:
    // --- Set by the template
    float meleeRange = 4;
    Ref<SphereCollider> leftSwordHit, rightSwordHit;  // where the blades hurt
    Ref<SlashRing> slash, slash2;                     // of the first and the second blow
    float maxTimeOutOfRange = 2, maxJumpRange = 10;
    float jumpTime = 0.8f;         // seconds in the air
    Curve jumpCurve, jumpXZCurve;  // the height and the way
    float jumpHeight = 3;
    Ref<SceneObject> slamImpactTemplate;
    float slamAhead = 3;  // of him, where he lands

    bool SetState(AIState newState) override;
    void GetHit();
    void OnDeath();

    // --- Told by his clips
    void Anim_LockInDashVector() { dashVector = -unit(flat(toPlayer())); }
    void Anim_StartAttackDash() { SetState(AIState::Attack); }
    void Anim_ShowSlash(int second);
    void Anim_DoDamage(int second);
    void Anim_EndAttackSwing();
    void Anim_DashState(int dashing);
    void Anim_Jump();
    void Anim_Footstep(int half);

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    bool isLeaping() const override { return state == AIState::MegaSlam && didJump; }
    void act();
    void chase();
    void strikeOrChase();
    void stopMoving();
    void turn(Vec3 towards, float speed);
    void chooseDash();
    bool isClear(Vec3 way) const;
    bool findClear(Vec3 way);
    Vec3 leapGoal() const;
    void aimLeap();
    void fly();
    void landSlam();

    Ref<CharacterMoveRootAnim> movement;
    Vec3 dashVector{0};
    float engagedValue = 0;  // 0 to 1
    float outOfRangeTimer = 0;
    float stateTimer = 0;  // seconds in the present state: none lasts for ever
    bool secondAttack = false;
    bool didJump = false, didFall = false, didLand = false;
    float jumpTween = 0;
    Vec3 jumpStart{0}, jumpTrackedTarget{0};
};
