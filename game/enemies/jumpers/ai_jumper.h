#pragma once
#include "game/ai/ai_brain.h"

class AILookAtIK;
class BodySolver;
class Boomerang;
class Drawable;
class GameNode;
class ParticleSystem;

/// Never walks: leaps from one GameNode to the next, out of reach of any blow, and throws the boomerang
/// that he wears on his head. Then he leaps on until it comes back.
///
/// His clips time the leaps and the throw: assets/animators/jumper.json.
class AI_Jumper : public AI_Brain {
public:
    // --- Set by the template
    float minRange = 4, maxRange = 14;  // throws at who is so far away
    Curve jumpCurve;                    // of a leap's way, over its time; its clip lifts him
    float jumpTime = 0.7f;              // seconds
    float maxJumpDist = 12;             // units
    Ref<ParticleSystem> dustRing;
    Ref<SceneObject> slamImpactPrefab;
    Ref<Drawable> headBoomerang, leftHandBoomerang, rightHandBoomerang;
    Ref<SceneObject> boomerangPrefab;
    Ref<SceneObject> boomTransform;  // where it leaves his hand

    // --- How he is
    Ref<GameNode> currentNode;  // his while he stands there
    bool justShot = false;      // so he leaps next
    int jumpRowCount = 0;       // leaps since he caught it
    float jumpTween = 1;        // of a leap
    bool boomerActive = false;  // it is out
    bool shouldCatch = false;   // it has come back while he leapt
    Ref<Boomerang> boomerInstance;

    bool SetState(AIState newState) override;

    // --- Sent to his object
    void GetHit();
    void Stagger();
    void OnDeath() { SetState(AIState::Dead); }
    void MSG_BoomReturn();

    // --- Told by his clips
    void Anim_BeginJumpAnim() { sound("BoomerJump"); }
    void Anim_DoJump();
    void Anim_StartSlam() {}
    void Anim_AimThrowHop() { aimTimer = 1; }
    void Anim_HopLand() { decideAttack(); }
    void Anim_StartThrowAnim() { sound("BoomerBoomerangPrep"); }
    void Anim_BoomerangStart();
    void Anim_BoomerThrow();
    void Anim_GrabBoomerangOnReturn();
    void Anim_SnapBoomerangBackOn();

    void onStart() override;
    void onEnable() override;
    void onDisable() override;
    void onDestroy() override;
    void onStep() override;

private:
    bool isLeaping() const override { return state == AIState::Jump; }
    void enter(AIState newState);
    void act();
    void decideAttack();
    bool isInRange() const;
    void checkShouldJump();
    void startLeap();
    void leap();
    void land();
    void throwBoomerang();
    void catchBoomerang();
    void lookAt(Vec3 place, float handPace);
    void turnToPlayer(float pace);
    enum class Hand { none, head, left, right };
    void showBoomerang(Hand where);

    Ref<AILookAtIK> ikLook;
    Ref<BodySolver> bipedScript;  // his left hand points at what he looks at
    float ikWeight = 0;
    Vec3 lookTarget{0};
    Vec3 startJump{0}, endJump{0};
    float aimTimer = 0;  // 1 to 0: turns quickly
};
