#pragma once
#include "game/ai/ai_wanderer.h"

class AI_Animation;
class AI_Hunter;
class AILookAtIK;
class SlashRing;

/// The common fighter. He patrols or strolls until he notices the player, comes closer, slowly at
/// first, and strikes at once or walks around him for a while. He may leap at the player, strike out
/// of a run, hop back after a blow, and lose his nerve when he is badly hurt.
///
/// His clips decide when a blow lands and when it is over: assets/animators/grunt.json.
class AI_Grunt : public AI_Wanderer {
public:
    // --- Set by the scene: the chase
    float observeRange = 6;       // how close he comes to look
    float attackRange = 3.5f;     // how close he comes to strike
    float timeToBeLost = 1;       // seconds near the goal without the player until he gives up
    float maxSlowTimer = 6;       // seconds for which he stalks at most
    float maxCanAttackTimer = 5;  // seconds until the first blow at most
    bool canChangeMind = true;    // may stop on a long way
    bool takesTurns = false;      // doesn't wind up while another one does
    float nearSideStep = 90;      // degrees from straight back, when he stands in the player

    // --- Set by the scene: the blow
    Ref<SceneObject> weaponHitbox;     // where it hurts
    float hitRadius = 1;               // times his own size
    Ref<SlashRing> slashMesh;          // may be none
    float attackRotationOffset = 180;  // degrees
    float chanceToDoRunningAttack = 0;
    float backstepChanceAfterAttack = 0;
    float backstepChanceAfterStun = 0;

    // --- Set by the scene: the leap
    float jumpAttackRange = 0;  // 0: he never leaps
    float jumpAttackGap = 0;    // lands so far before the player
    float jumpAttackChance = 0;
    float maxJumpAttackTime = 0.5f;  // seconds in the air
    float jumpHeight = 2;
    Curve jumpCurve;    // of the height, back at 0 at its end
    Curve jumpXZCurve;  // of the way
    Ref<SceneObject> jumpSlamImpactTemplate;

    // --- How he is
    float movementSpeed = 0;          // when he runs; 0 before his start
    float maxSpeed = 0;               // the pace at which the animator's "speed" is 1
    float ikWeight = 1;               // how much he looks at the player
    float attackTimer = 0;            // seconds left of a blow
    float hitCheckTimer = 0;          // seconds for which it still hurts
    float slowTimer = 0;              // seconds of stalking
    float canAttackTimer = 0;         // seconds until he may strike
    float pathfindingBreakTimer = 0;  // seconds for which he notices nobody: there was no way
    bool doRunningAttackNext = false;

    /// Comes out of the ground. Also right after he was copied.
    void ZombieSpawn();

    bool SetState(AIState newState) override;
    void EngageCombat() override;
    void CommunicateTargetPosition(Vec3 p) override;
    void BecomeHostile() override { revertToChase(); }
    void WakeSibling() override;
    void StartAttackAnimation() override;
    void ApplyDamage() override;
    void EndAttackAnimation() override;
    void EndStagger() override;

    // --- Sent to his object
    void GetHit();
    void Stagger();
    void OnDeath();
    void Fear() { getFeared(); }
    void JumpAttackStart();
    void JumpAttackEnd();
    void EndBackstep();

    void onStart() override;
    void onStep() override;

protected:
    virtual void startAttack();
    void lookAtPlayer(float weight);
    bool isLeaping() const override { return inAir; }

private:
    Vec3 awayFromPlayer() const { return -unit(toPlayer()); }
    bool isSideStepping() const;
    bool isStaggered() const;
    void enter(AIState newState);
    void beginChase();
    void beginAttack();

    void updateLook();
    void act();
    void beIdle();
    void testPath();
    void chaseToRange(float range);
    void stalkOrRun();
    void strikeOrCircle();
    void circle(float seconds);
    void losePlayer();
    void randomlyChangeMind();
    void revertToChase();

    /// Two don't strike at the same moment: the player can answer only one of them.
    bool isAnotherWindingUp() const;
    void updateAttack();
    void aimAttack(float lerp);
    void hit();
    void sideStep();
    bool isHeldUp(Vec3 way) const;
    bool tryBackstep(float chanceToDoIt);
    void letClipsMoveHim();
    void setRootMotion(bool on);

    bool wantsToLeap() const;
    void doJumpAttack();
    void fly();
    void land();

    void getFeared();
    void setAnimSpeed(float speed);

    static inline Ref<AI_Grunt> latestAttacker;

    Ref<AILookAtIK> lookIk;
    Ref<AI_Hunter> hunter;
    Ref<AI_Animation> animationControl;
    float slowDownMultiplier = 0;  // his usual friction
    float lostTimer = 0;
    Vec3 trackedAimVector{0};  // away from the player, a little behind
    bool finishedBackstep = false;
    bool inAir = false;
    float jumpAttackTimer = 0;  // 0 to 1
    Vec3 jumpStart{0}, jumpEnd{0};
};

/// Never takes his eyes off the player in a fight.
class AI_BigBoy : public AI_Grunt {
public:
    void onStep() override;
};
