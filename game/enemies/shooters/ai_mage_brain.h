#pragma once
#include "game/ai/ai_brain.h"

class Bullet;
class DamageableCharacter;
class Light;
class ParticleSystem;
class RangedActivation;

/// A caster who floats around the player and sends a fan of bolts. After a while, or when he is
/// struck, he shrinks away and appears somewhere else around the player. The kind that doesn't is
/// knocked through the room instead, and off its walls.
///
/// His clips decide when he casts: assets/animators/mage.json.
class AI_MageBrain : public AI_Brain {
public:
    // --- Set by the scene
    float timeBetweenTeleports = 1;  // seconds from a cast to the next place
    float attackRange = 3.5f;        // appears so far from the player
    bool shootThree = false;         // another way to cast
    bool dontTeleportOnHit = false;
    float spreadMaxBullets = 1;
    float spreadAngle = 0;  // degrees
    bool onlySpawnOverSolidGround = false;
    float homeRange = 0;  // follows the player so far from his own place; 0: everywhere

    // --- Set by the template
    Ref<SceneObject> shootBone;
    Ref<Bullet> bulletTemplate;
    std::vector<Ref<ParticleSystem>> particleSystems;  // while he is to be seen
    Ref<SceneObject> deathSpawn;                       // where he has dissolved

    // --- How he is
    float attackTimer = 0;  // seconds until he goes elsewhere
    float scaleTime = 1;    // 0: not to be seen
    float decay = 0;        // 1: gone for good
    Vec3 bounceVector{0};   // he is knocked that way

    bool SetState(AIState newState) override;
    void CommunicateTargetPosition(Vec3 p) override;
    void StartAttack() override {}  // he is never led to the player
    void StartAttackAnimation() override;
    void EndAttackAnimation() override;
    void WakeSibling() override;

    // --- Sent to his object
    void GetHit();
    void OnDeath();

    // --- Told by his clips
    void Anim_FinishedTeleportOut() { SetState(AIState::Teleport); }
    void Anim_FinishedTeleportIn();

    void onStart() override;
    void onFrame() override;
    void onCollisionEnter(const Collision& collision) override;

private:
    void enter(AIState newState);
    void act();
    void beIdle();
    void circle();
    void vanish();
    void appear();
    void chooseNewPlace();
    bool isPlayerInReach() const;
    bool isGoodPlace(Vec3 from, Vec3 place) const;
    void dissolve();
    void showScale();
    void shine(float share);

    Ref<RangedActivation> rAct;  // may be none
    Ref<DamageableCharacter> dmgComponent;
    Ref<Light> lightSource;
    float startLightRange = 0;
    Vec3 lastPlace{0};  // where he has vanished
};
