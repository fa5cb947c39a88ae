#pragma once
#include "engine/animation/moves.h"
#include "game/actors/damageable_boss.h"
#include "game/bosses/boss.h"

class WitchPotParty;

/// The witch: she flies around her arena, throws pots into it and dashes across it. Hurt enough, she
/// turns into a pot that shoots; hurt enough once more, she hides in one of a ring of pots.
class WitchBoss : public _BOSS {
public:
    // --- Set by the scene
    Ref<SceneObject> roomCenter;
    float roomWidth = 12, roomDepth = 9;  // half sizes of the arena

    // --- Set by the template
    float accel = 1.6f;                                // speed gained a step, as she dashes
    float maxSpeed = 22;                               // of a dash
    float dashPauseTime = 1;                           // seconds that she hovers before it
    float orbitSpeed = 15;                             // degrees a second
    Ref<SceneObject> hurlPotPrefab, hurlPotPrefabAlt;  // each a HurlPot
    Ref<SceneObject> transformExplosionPrefab;
    Ref<SceneObject> endPrefab;  // what is left of her
    Ref<SceneObject> normalModel, potFormModel;
    Ref<SceneObject> cannonBulletPrefab;

    float damageCounter = 0;  // since she last changed her form

    bool SetState(AIState newState) override;
    void TakeDmg(float damage);
    /// The pot in which she hides is broken.
    void EndParty() { SetState(ComeOut); }
    void OnDeath();

    void onStart() override;
    void onStep() override;
    void onDisable() override;

    // --- Her own names for borrowed states
    static constexpr AIState ChangeForm = AIState::Transform, ShootCannon = AIState::Attack,
                             FlyUp = AIState::DecideAttack, FlyIntoPot = AIState::TeleportIn,
                             InPot = AIState::Teleport, ComeOut = AIState::Interrupt;

private:
    static const char* poseOf(AIState newState);
    Move moveOf(AIState newState);
    Move keepAway();
    Move throwPots();
    Move hoverBeforeDash();
    Move dash();
    Move changeForm();
    Move shootCannon();
    Move flyUp();
    Move flyIntoPot();
    Move hide();
    Move comeOut();

    void updatePhase();
    void chooseNextMove();
    void prepareDashes(int count);

    void orbit();
    Move orbitFor(float seconds);
    void facePlayer();
    void slowDown(float factor);
    void throwPot();
    Vec3 roomEdge() const;
    void shootBall();
    Routine burst();

    Moves moves{*this};
    Ref<WitchPotParty> potParty;
    Ref<Collider> collider;
    Vec3 dashTarget{0};
    int dashesLeft = 0;  // of this row
    float diagonalMax = 0;
    bool transformedState = false;  // she is a pot
    float orbitAngle = 0;
    int throwCount = 0;  // since the last dashes
    int phase = 0;       // 1 below 60 % of her health, 2 below 20 %
    float startTimer = 1;
    Ref<SceneObject> targetPot;  // in which she hides
};

class DamageableWitch : public DamageableBoss {
public:
    bool ReceiveDamage(const Hit& hit) override;
    void onStart() override;

private:
    Ref<WitchBoss> boss;
};
