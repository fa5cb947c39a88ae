#pragma once
#include "game/ai/ai_brain.h"

class AI_Roller;

/// Gives birth to rollers, and leaps onto the player. Which of them, and when, is up to who sets her
/// state: BigMomaMood does.
class AI_BigMoma : public AI_Brain {
public:
    // --- Set by the template
    Curve jumpCurve;  // height of the leap, in parts of jumpHeight
    float jumpTime = 1;
    float jumpHeight = 6;
    Ref<SceneObject> landingSlamTemplate;  // may be none
    Ref<SceneObject> spawnChildTemplate;   // with an AI_Roller

    float jumpTween = 0;
    Vec3 jumpTarget{0}, jumpStart{0};
    std::vector<Ref<AI_Roller>> children;  // all that she has had

    bool SetState(AIState newState) override;
    void spawnChild();

    void onStart() override;
    void onStep() override;

private:
    bool isLeaping() const override { return state == AIState::JumpSlam; }
    void updateJump();
    void land();
};

/// Decides what she does next. Her clips show it first, and tell when it begins.
class BigMomaMood : public Component {
public:
    float restTime = 1.5f;  // seconds between two deeds
    int maxChildren = 3;    // that live at once; then she leaps
    float turnSpeed = 2;    // towards the player: share of the way a second

    // --- Told by her clips
    void Anim_GiveBirth() { act(AI_Brain::AIState::BirthChild); }
    void Anim_Leap() { act(AI_Brain::AIState::JumpSlam); }

    // --- Sent to her object
    void GetHit();
    void OnDeath();

    void onStart() override;
    void onStep() override;

private:
    void act(AI_Brain::AIState deed);
    void turnToPlayer();
    void prepare();

    Ref<AI_BigMoma> brain;
    float timer = 0;           // until she prepares the next deed
    bool gaveBirth = false;    // just now: then she leaps
    bool isPreparing = false;  // a clip shows what comes
};
