#pragma once
#include "game/ai/ai_brain.h"

class AILookAtIK;
class DamageableCharacterDodge;
class LurkerEgg;

/// A spider that keeps the player at arm's length, runs around him, springs in to bite and away from
/// his blows. It carries eggs, and sheds some as it weakens: each becomes another one.
///
/// Its clips carry it and decide when a bite lands: assets/animators/lurker.json.
class AI_Lurker : public AI_Brain {
public:
    // --- Set by the template
    float minAttackWait = 1, maxAttackWait = 3;  // seconds until it bites, drawn between the two
    float minDistance = 5, maxDistance = 10;     // it stays between them
    Ref<SceneObject> weaponHitbox;               // where it bites
    float hitRadius = 1;                         // times its own size
    float farthestThrow = 100;                   // out of its egg, in a level with edges
    float steepestThrow = 100;                   // units a second upwards

    float strafeDirection = 1;  // -1: runs around him the other way
    Vec3 relativeVelocity{0};   // what the animator shows: aside and ahead, -1 to 1
    float dodgeRotation = 0;    // degrees from straight away to where it springs
    Vec3 spawnVelocity{0};      // out of its egg
    std::vector<Ref<LurkerEgg>> eggList;

    bool SetState(AIState newState) override;
    /// Thrown out of the egg that way; it joins the fight where it lands.
    void SpawnFromEgg(Vec3 way, float speedMod);

    // --- Sent to its object
    void DoDodge();
    void DoSideDodge();
    void OnDeath();

    // --- Told by its clips
    void Anim_StartAttack();
    void Anim_AttackFrames(int biting) { hitCheckTimer = biting == 1 ? 0.4f : 0; }
    void Anim_FinishAttack();
    void Anim_Jump(int takesOff);
    void Step(int leg);

    void onStart() override;
    void onStep() override;

private:
    Vec3 away() const { return -unit(flat(toPlayer())); }  // from the player
    void look(bool aware);
    void act(bool aware);
    void fight(bool aware);
    void approach();
    void drive(float ahead, float aside, float asideSpeed = 5);
    void keepDistance();
    void turnAtEdge();
    void facePlayer();
    void spring();
    void fly();
    void setWalking(bool on);
    void dropEggs();
    void hatch(LurkerEgg& egg);

    Ref<AILookAtIK> ikLook;
    Ref<DamageableCharacterDodge> dodger;
    Vec3 dodgeVector{0}, attackVector{0};
    float dodgeSpeed = 16;  // units a second
    bool aimAttack = false, inAir = false;
    float hitCheckTimer = 0;  // seconds for which the bite still hurts
    float spawnTimer = 0;     // seconds until a young one joins the fight
    float flightTime = 0;     // out of the egg
    float eggCooldown = 0;
    float unseenFor = 0;  // seconds in which something has stood between them
    float sfxStep = 0;
};
