#pragma once
#include "game/ai/ai_brain.h"

class MeshRenderer;
class SkinnedMeshRenderer;

/// Curls into a ball of armour, hops and rolls at the player, straight ahead. When it runs into a
/// wall it lies on its back for a while; a blow sends the ball back, see KnockEnemy.
class AI_Roller : public AI_Brain {
public:
    // --- Set by the template
    Ref<MeshRenderer> rollingMesh;         // the ball
    Ref<SkinnedMeshRenderer> skinnedMesh;  // on its feet
    Ref<SceneObject> starRing;             // seen while it is stunned
    float pauseAimTime = 0.6f;             // seconds of the hop before it rolls
    float attackRange = 7;                 // rolls at who is so near
    float tooCloseRange = 1.5f;            // only hides in its shell; less than attackRange
    float attackSpeed = 12;
    float maxDashDistance = 12;
    Curve jumpCurve;         // the hop's height, in parts of jumpHeight
    float timeToBeLost = 4;  // seconds in which it is stuck without seeing him
    float rebound = 0;       // units a second at which a crash throws it back

    static constexpr float jumpHeight = 4;
    Vec3 jumpStartPos{0}, dashStartPoint{0};
    Vec3 lastKnownTargetPos{0};
    Vec3 dashVector{0};
    float lostTimer = 0;
    bool canStillSeePlayer = false;
    float baseVisionDistance = 0;
    bool falling = false;   // dropped, and not on the ground yet
    bool turtling = false;  // in its shell

    /// Born by somebody who throws it; called before its start.
    void GetBorn(Vec3 velocity);
    /// Dropped from above; called before its start.
    void SpawnFalling();
    /// From here it rolls its whole way once more.
    void ChangeDirection(Vec3 newDir);
    bool IsTurtled() const { return turtling; }
    void startAttack();
    void PrintDetail() const;
    bool SetState(AIState newState) override;

    // --- Sent to its object
    void GetHit();
    void OnDeath();
    void Stagger();

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;
    void onCollisionEnter(const Collision& collision) override;
    void onCollisionStay(const Collision& collision) override;

private:
    void enter(AIState newState);
    void act();
    void doTurtle(bool curl);
    void returnToChase();
    void walkHome();
    void trackPlayer();
    void chase();
    void hop();
    void roll();
    void endRoll();
    void rollInto(const Collision& collision);
    void land();
    void stopWalking();
    void moveAt(Vec3 velocity);
    void setStars(bool shown);

    float ballTurn = 0;  // degrees
};
