#pragma once
#include "game/ai/ai_brain.h"

class AILookAtIK;
class BoxCollider;
class FootStepDetector;
class ParticleSystem;
class WeaponHitbox;

/// A heavy knight behind two great shields. He closes them in front of whoever comes near, until enough
/// blows have broken them open; then, for a while, he bites, slams and spits ghosts.
///
/// His clips carry him and time all of it: assets/animators/grimace_knight.json.
class AI_GrimaceKnight : public AI_Brain {
public:
    // --- Set by the template
    float rotationSpeed = 1;                       // share of the way a second, while he walks
    float trackSpeed = 1;                          // and before he strikes
    Ref<SceneObject> vomitPrefab;                  // with a ChaserBullet
    Ref<WeaponHitbox> dmgHitbox, shieldDmgHitbox;  // of his bite and of his shields
    Ref<FootStepDetector> leftFoot, rightFoot;
    Ref<SceneObject> shieldBashParticles, shieldDefenceParticles;  // where the ground is struck
    Ref<SceneObject> slamImpactPrefab;
    Ref<SceneObject> ragdollPrefab;     // the corpse, a second after his death
    Ref<ParticleSystem> biteParticles;  // may be none

    // --- How he is
    float defenceBroken = 0;  // seconds in which he strikes instead of hiding
    bool defending = false;   // the shields are closed
    bool didBite = false;     // and so does something else next

    bool IsDefending() const { return defending; }
    void BreakDefence();
    /// How worn the shields are, 0 to 1.
    void SetShieldStamina(float percent);
    void Die();
    bool SetState(AIState newState) override;
    /// For a new model: clears away what hangs on the shields, but nothing in its tongue.
    void Generate();

    // --- Told by his clips
    void DefenceBroken();
    void anim_StartDef() { sound("GrimacePrepShield"); }
    void anim_DefenceActive();
    void ShieldSlam();
    void anim_StartBite();
    void anim_Bite();
    void anim_BiteEnd() { decideAttack(); }
    void anim_JumpBackStart();
    void anim_BackstepLand() { sound("GrimaceLand"); }
    void anim_Vomit();
    void anim_EndVomit() { decideAttack(); }
    void anim_InvStep() { sound("GrimacePreStep"); }
    void anim_Step(int right);
    void anim_PlaySound(std::string_view id) { Anim_PlaySound(id); }

    void onStart() override;
    void onStep() override;

private:
    void enter(AIState newState);
    void act();
    void decideAttack();
    void chase();
    void defend();
    void setDefending(bool on);
    void turnToPlayer(float pace);
    void lookAtPlayer();
    void slamGround(const Ref<SceneObject>& at, float size);
    void leaveCorpse();

    Ref<BoxCollider> shieldCollider;
    Ref<AILookAtIK> lookIk;
    float rotateTimer = 0;  // seconds for which he still turns into his blow
};
