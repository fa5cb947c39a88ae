#pragma once
#include "engine/render/drawable.h"
#include "game/actors/bullet.h"

class Animator;
class GroundSensor;
class OldCrowBoss;
class SkinnedMeshRenderer;
class TrailRenderer;

/// What each hit shakes out of the old crow: it flies up, lands, and crawls after the player, who can
/// strike it back once.
class SpermBullet : public Bullet {
public:
    // Set by the template.
    float trackingAccel = 0.2f;       // speed gained a step
    Material mainGlow, particleGlow;  // once it is the player's

    bool hitBack = false;
    float deleteTimer = 0;  // seconds; 0: it stays until it hits somebody

    void SetMaster(OldCrowBoss* m);
    void ShootUp();
    void ChangeDirection(Vec3 newDir, float multiplier) override;

    void onStart() override;
    void onStep() override;

protected:
    void destroySelf(const Collision& collision) override;
    void destroyOnWall(const Collision&) override {}  // walls don't stop it

private:
    void crawl();
    bool isOnGround() const;

    Ref<OldCrowBoss> master;
    bool hasMaster = false;
    Ref<GroundSensor> groundSensor;
    Ref<SkinnedMeshRenderer> skin;
    Ref<TrailRenderer> trail;
    Ref<Animator> anim;
    float useAccel = 0;       // how much it may track, 0 to 1
    float groundFlagged = 0;  // seconds on the ground
};

/// A small crawler that runs at the player and bursts on whom it touches.
class AI_Sperm : public Component {
public:
    // Set by the template.
    float accel = 14;  // units a second, each second
    float friction = 0.99f;
    float attackDist = 8;

    void Spawn(Vec3 v);

    void onStart() override;
    void onStep() override;
    void onCollisionEnter(const Collision& collision) override { touch(collision); }
    void onCollisionStay(const Collision& collision) override { touch(collision); }

private:
    void touch(const Collision& collision);

    Ref<Body> body;
    Ref<GroundSensor> groundSensor;
};
