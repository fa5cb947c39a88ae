#pragma once
#include "engine/animation/moves.h"
#include "game/ai/ai_wanderer.h"

class AI_Hunter;

/// Strikes with the left sword, the right one, then both. After two such rounds he steps back, and
/// either dashes at the player or slams both swords down, which sends three slashes out.
///
/// He looks backwards, as his model does: all that he does goes along his negative forward axis. No
/// clip moves his swords, he does.
class AI_Samurai : public AI_Wanderer {
public:
    // --- Set by the template
    Ref<SceneObject> leftSword, rightSword;  // turn at the shoulder; their first child is the tip
    Ref<SceneObject> shockwavePrefab, shockSlashPrefab;
    float attackRange = 6;
    float hitRadius = 3;       // around the tip of a sword
    float backstepTime = 1;    // seconds
    Curve backstepAccelCurve;  // units that he moves in a step
    float dashTime = 0.6f;     // seconds
    Curve dashSpeedCurve;      // units that he moves in a step

    // --- How he is
    int attackIndex = 0;  // 0: the left sword is next, 1: the right one, 2: both
    int attackCount = 0;  // blows since the last slam
    float maxSpeed = 0;
    float dashCooldown = 0;  // seconds
    Vec3 lastKnownTargetPos{0};

    void startAttack() { SetState(AIState::PrepAttack); }
    bool SetState(AIState newState) override;
    /// Nothing stops him.
    void Stagger() {}

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    struct Sword {
        Ref<SceneObject> object;
        Quat pose = noTurn;  // where it is going
        float speed = 0;     // degrees a second
    };

    // --- What he does, each from its first step to its last
    Move fight(AIState from);
    Move comeClose();
    Move blow();
    Move stepBack();
    Move slam();
    Move dash();

    void strike();
    void shootSlashes();
    void slide(Vec3 way);
    void chase(float minRange);
    void trackPlayer();
    void turn(float share);
    void stopWalking();

    void hold(Vec3 leftPose, Vec3 rightPose);
    void hold(Sword& sword, Vec3 pose);
    void swing(Sword& sword, Vec3 pose);
    void cut(const Sword& sword) const;

    Ref<AI_Hunter> hunter;
    Sword left, right;
    Moves moves{*this};
};
