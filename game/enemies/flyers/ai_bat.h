#pragma once
#include "game/ai/ai_brain.h"

/// Never flies straight: it always circles, to the side on which its goal is, and so flutters there
/// in loops. Near the player it waits for its moment, and bites.
///
/// Its clips carry it ahead: assets/animators/bat.json.
class AI_Bat : public AI_Brain {
public:
    // --- Set by the template
    float turnSpeed = 120;           // degrees a second
    float turnAccel = 20;            // how soon it turns the other way
    float attackRange = 3;           // waits for its moment so close to him
    float maxWanderRange = 6;        // from its first place
    float maxAttackWaitTime = 2.5f;  // seconds

    // --- How it is
    float realTurnSpeed = 0, angle = 0;
    Vec3 wanderPoint{0};
    float attackTimer = 0;
    bool moveToggle = true;  // circles to the right
    bool damaging = false;   // its teeth hurt
    bool aiming = false;

    void EngageCombat() override;
    void WakeSibling() override;
    bool SetState(AIState newState) override;

    // --- Told by its clips
    void Anim_DamageFramesActive(bool value);
    void Anim_StopAim();
    void Anim_EndAttack() { SetState(AIState::Chase); }

    void onStart() override;
    void onEnable() override;
    void onDisable() override;
    void onStep() override;
    void onLateFrame() override;

private:
    void act();
    void notice();
    void wander();
    void chase();
    void attack();
    /// Answers how far that still is.
    float flyTowards(Vec3 goal, float threshold);
    void chooseSide(float side, float threshold);
    void climb(float height);
    void bite();

    float wanderChangeTimer = 0;  // seconds since it chose where to go
    float backupAttackTimer = 0;
    bool didMove = false;      // its goal was on the right when it last looked
    bool dmgCooldown = false;  // has bitten
};
