#pragma once
#include "game/ai/ai_brain.h"

class BodySolver;
class CharacterMoveRootAnim;
class HurlPot;
class SlashRing;

/// A heavy fighter behind a shield. He swings and slams in pairs, circles the player until he has his
/// breath back, and throws jars at who keeps away from him too long.
///
/// His clips carry him and decide when a blow lands: assets/animators/brute.json.
class AI_Brute : public AI_Brain {
public:
    // --- Set by the template
    float attackRange = 6;  // drawn anew after each decision, between the two
    float minAttackRange = 4, maxAttackRange = 8;
    float bombMinRange = 12, bombMaxRange = 28;  // a jar lands so far away
    float maxRageTime = 4;                       // seconds out of reach until he throws one
    float floorHeight = 0;          // how far up or down he goes for the player; 0: endless
    Ref<SceneObject> weaponHitbox;  // where it hurts
    float hitRadius = 2.5f;         // times his own size
    Ref<SceneObject> weaponBone, shieldBone, bombBone;
    Ref<SlashRing> swingSlash, slamSlash;
    Ref<SceneObject> slamImpactTemplate, brokenShieldTemplate;  // each may be none
    Ref<SceneObject> throwBombTemplate;

    // --- How he is
    bool hasShield = true;
    float attackCooldown = 0;  // seconds until he may strike again
    int attackCounter = 0;     // 1: the second blow of a pair comes next
    float rageTimer = 0, throwCooldown = 0;

    bool SetState(AIState newState) override;

    // --- Sent to his object
    void GetHit();
    void ShieldBroken();
    void OnDeath();

    // --- Told by his clips
    void Attack(int which);
    void Anim_StartHitCheck() { hitCheckTimer = 0.01f; }
    void Anim_AttackImpact(int isSlam);
    void Anim_EndAttack() { decideAttack(); }
    void Anim_ThrowBomb();
    void Step(int down);
    void updateAttackRange();

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;

private:
    void enter(AIState newState);
    void act();
    void chase();
    void giveUp();
    bool isPlayerOnOtherFloor() const;
    void decideAttack();
    void circle();
    void beginBlow();
    void takeJar();
    void holdJar();
    void dropJar();
    void aimJar();
    void bendToPlayer();

    Ref<CharacterMoveRootAnim> movement;
    Ref<BodySolver> bipedIk;
    Ref<HurlPot> bomb;  // in his hand, or thrown last
    Vec3 weaponPos{0};  // as last drawn, on the ground
    Vec3 bombThrowPos{0};
    bool useBodyIk = true, didThrow = false;
    float hitCheckTimer = 0, didThrowTimer = 0;
    float sfxStep = 0, sfxAttack = 0;  // no sound twice in so many seconds
};
