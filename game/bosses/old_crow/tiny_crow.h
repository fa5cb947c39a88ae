#pragma once
#include "engine/engine.h"

class Animator;
class Body;
class Damageable;
class OldCrowBoss;
struct Collision;

/// A crow of folded paper out of the old crow's beak. It circles the player, then clings to him and
/// makes him slow, until it is hit.
class TinyCrow : public Component {
public:
    // Set by the template: speed gained a step, and how much of it stays.
    float accel = 0.6f;
    float orbitalAccel = 0.4f;
    float friction = 0.95f;

    float orbit = 10;       // distance from the player at which it circles
    float attacktimer = 0;  // seconds of circling until it attacks
    bool attacking = false;
    bool sticky = false;  // clings to him

    /// Out of the beak, which points that way.
    void Spawn(Vec3 dir, OldCrowBoss* boss);
    void GetHit() { object().destroy(); }

    void onCreate() override;
    void onStart() override;
    void onStep() override;
    void onCollisionEnter(const Collision& collision) override;
    void onDestroy() override;

private:
    void circle(Vec3 player);
    void cling(SceneObject& player);

    Ref<OldCrowBoss> boss;
    Ref<Body> body;
    Ref<Animator> anim;
    Ref<Damageable> dmg;
    Vec3 offset{0};  // above the player
    float spawnTimer = 0;
    bool beginAttackTimer = false;
};
