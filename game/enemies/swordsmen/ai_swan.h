#pragma once
#include "game/ai/ai_brain.h"

class AILookAtIK;
class SlashRing;
class SphereHitbox;

/// A duellist. He walks up, cuts once, leaps back and crosses his blades, which sends slashes out;
/// then he cuts from the other side.
///
/// His clips carry him and time all of it: assets/animators/swan.json.
class AI_Swan : public AI_Brain {
public:
    // --- Set by the template
    Ref<SceneObject> slashBulletPrefab;
    std::vector<Ref<SceneObject>> shotSpawnPositionList;  // slashes fly outwards from there
    Ref<SphereHitbox> slashLeft, slashRight;
    Ref<SlashRing> slashRing;           // of the single cut
    std::vector<Ref<SlashRing>> xRing;  // of the crossed blades

    float attackRange = 8;  // he stops walking so near him
    float chaseRange = 10;  // and walks again when he is farther away

    // --- How he is
    bool dir = true;     // side of the next single cut
    int slashCount = 0;  // single cuts since he crossed his blades
    bool aimSlash = false;
    bool aimWalk = false;  // he has taken the first step
    bool attacking = false;
    bool slamAfterJumpBack = false;

    bool SetState(AIState newState) override;
    void CommunicateTargetPosition(Vec3 point) override;

    // --- Sent to his object
    void GetHit();
    void Stagger();

    // --- Told by his clips
    void Anim_PrepSlash(int side);
    void Anim_Slash(int side);
    void Anim_EndSlash();
    void Anim_DoubleBullet();
    void Anim_EndShock() { decideAttack(); }
    void Anim_StartJumpBack() { AimSlash(true); }
    void Anim_EndJumpBack();
    void Anim_StartWalk();
    void Anim_Switch() {}

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    void enter(AIState newState);
    void act();
    void decideAttack();
    void beginCut();
    void jumpBack(bool slam);
    void AimSlash(bool on);
    void aim(float share);
    void hitCheck(int side);
    void stopWalking();

    Ref<AILookAtIK> lookIk;
};
