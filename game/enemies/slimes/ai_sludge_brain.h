#pragma once
#include "game/ai/ai_brain.h"

class Jiggler;
class ParticleSystem;
class SludgeTracker;

/// Leaps at the player, hangs over him for a moment and drops on his head. It bursts into smaller
/// ones, which leap away from him first. While nobody is there it leaps about.
class AI_SludgeBrain : public AI_Brain {
public:
    // --- Set by the template
    float timeBetweenHops = 1;     // seconds, and up to half of them more
    float hopPower = 20;           // upwards
    float hopDistance = 6;         // units a second
    Ref<SceneObject> splitPrefab;  // may be none
    int splitCount = 0;
    Ref<SludgeTracker> tracker;  // counts them for a fight; may be none
    std::string splatSoundId;
    bool wanderInfinite = false;  // else it stays near its first place
    float wanderRange = 8;        // to each side

    // --- How it is
    Vec3 lastKnownTargetPos{0};
    Vec3 velocity{0};  // of the leap or throw
    bool hasTarget = false;
    bool attacking = false;  // hangs over him
    bool doSlam = false;     // drops
    bool wasOnGround = false;

    void Spawn(Vec3 speed, bool jump);
    void CommunicateTargetPosition(Vec3 p) override;
    bool SetState(AIState newState) override;

    // --- Sent to its object
    void GetHit();
    void OnDeath();

    void onStart() override;
    void onStep() override;
    void onCollisionEnter(const Collision& collision) override;

private:
    void act();
    void settle();
    void rest();
    void wander();
    void leap();
    void lookForPlayer();
    void slam();
    void land();
    void burst();
    void stand();
    void moveAt(Vec3 speed);
    void jump(float power);
    void jiggle(float power);
    bool stands() const;

    Ref<Jiggler> jiggler;
    Ref<ParticleSystem> particles;
    Vec3 startPos{0};
    Vec3 wanderTarget{0};
    float hopPowerModifier = 0.7f;
    float spawnTimer = 0;  // seconds until it looks around after a throw
    bool canStillSeePlayer = false, wandering = false;
};
