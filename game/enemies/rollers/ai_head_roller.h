#pragma once
#include "game/ai/ai_wanderer.h"

class AILookAtIK;
class CharacterMoveRootAnim;
class Collider;
class DamageableCharacter;
class ParticleSystem;

/// A heavy beast under a shell. From afar it rolls at the player, safe until it runs head-on into
/// something and lies on its back; from nearby it runs away to where there is room. Without its head
/// (see DamageableHead) it sees nothing and only flees.
///
/// Its clips carry it and tell when it hops, rolls and lies: assets/animators/head_roller.json.
class AI_HeadRoller : public AI_Wanderer {
public:
    // --- Set by the template
    float turnSpeed = 1;            // share of the turn still missing that it makes in a second
    Ref<Collider> fallenCollider;   // its belly, while it lies on its back
    Ref<Collider> backCollider;     // its armour, while it stands
    Ref<SceneObject> impactPrefab;  // where it crashes
    Ref<ParticleSystem> dustParticles;
    float tooCloseRange = 16;  // flees from who is so near
    float tooFarRange = 25;    // rolls from as far as that
    bool headless = false;
    Ref<SceneObject> headlessRagdollPrefab;

    float backupInteruptTimer = 0;  // seconds for which it has been rolling
    Vec3 runPoint{0};               // flees there
    float angle = 0, playerAngle = 0;
    bool hop = false;
    float hopTween = 0;

    bool SetState(AIState newState) override;
    void startleAwake();
    void DestroyHead();

    // --- Sent to its object
    void GetHit();
    void StopPatrol();

    // --- Told by its clips
    void Anim_Hop(bool start);
    void Anim_IsRolling();
    void Anim_SheildUp();
    void Anim_OnBack();
    void Anim_GotUp();

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onCollisionEnter(const Collision& collision) override { touch(collision); }
    void onCollisionStay(const Collision& collision) override { touch(collision); }

private:
    void stop();
    void act();
    void idle();
    void engage();
    void chase();
    void flee();
    void endRun();
    void chooseRunPoint();
    Vec3 probe(Vec3 target) const;
    void turnHop();
    void aimHop();
    void turnTo(float yaw, float share);
    void roll();
    void touch(const Collision& collision);
    void endRoll(Vec3 facing);
    float levelDistance() const;

    Ref<AILookAtIK> lookIk;
    Ref<CharacterMoveRootAnim> movement;
    Ref<DamageableCharacter> dmgChar;
};
