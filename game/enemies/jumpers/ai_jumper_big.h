#pragma once
#include "game/ai/ai_brain.h"

class AILookAtIK;
class GameNode;

/// A heavy one who leaps from GameNode to GameNode, away from a player who comes close, and shakes the
/// ground where he lands. Who stands right beside him is slammed on the spot. Then he throws.
///
/// His clips tell when he takes off: assets/animators/jumper_big.json.
class AI_JumperBig : public AI_Brain {
public:
    // --- Set by the template
    float jumpRange = 20;                        // leaps so far at most, and fights who is so near
    Curve jumpCurve;                             // of the way of a flight, over its time
    Curve jumpHeight;                            // likewise of its height
    float jumpTime = 1, jumpScale = 12;          // seconds and units: of a take-off
    float slamTime = 0.5f, slamHeightScale = 6;  // and of the flight that ends in a slam
    Ref<SceneObject> boomerangPrefab;            // flies by itself
    Ref<SceneObject> slamPrefab;                 // does the harm

    // --- How he is
    float jumpTween = 0;      // of the flight
    bool jumpAttack = false;  // it ends in a slam
    Ref<GameNode> currentNode;

    bool SetState(AIState newState) override;
    void StartFight();

    void GetHit();  // sent to his object

    // --- Told by his clips
    void Jump() override;
    void LandAnimation() override;
    void startAttack();

    void onStart() override;
    void onDestroy() override;
    void onStep() override;

protected:
    bool isLeaping() const override { return state == AIState::JumpSlam; }
    // What the old one does in his own way.
    virtual bool isNearEnough() const;
    virtual float heightTolerance() const { return 1; }
    virtual GameNode* findNode(Vec3 near) const;
    virtual bool endsInSlam() const { return true; }
    virtual void shakeGround() const;

private:
    void act();
    void decideAttack();
    bool isAtPlayersHeight() const;
    void takeOff(Vec3 target);
    void fly();
    void turnInFlight();
    void land();
    void throwBoomerang();
    void lookAtPlayer();

    Ref<AILookAtIK> lookIk;
    Vec3 jumpStart{0}, jumpTarget{0};
    float jumpAngleStart = 0;
};

/// Has grown stiff: leaps as far away as he can, lands softly, and shoots.
class AI_Jumperold : public AI_JumperBig {
public:
    Ref<SceneObject> shotPrefab;  // with a Bullet

    void Shoot();  // told by his clip

protected:
    bool isNearEnough() const override;
    float heightTolerance() const override { return 2.5f; }
    GameNode* findNode(Vec3 near) const override;
    bool endsInSlam() const override { return false; }
    void shakeGround() const override;
};
