#pragma once
#include "game/actors/bullet.h"

/// A slow ghost that drifts after the player, close above the ground, until its time is up. Thrown up,
/// it first comes down, and may wait at a place. Who strikes it sends it away for good.
class ChaserBullet : public Bullet {
public:
    /// Each that appears.
    static inline Event<ChaserBullet&> appeared;

    // --- Set by the template
    float trackingAccel = 0.2f;           // units a second towards the player, every step
    float airTracking = 0.5f;             // share of that before it has come down
    float maxExistTime = 10;              // seconds for which it follows him
    float gravity = 40;                   // units a second, every second
    float elevation = 2;                  // hovers so high above the player's feet at most
    Ref<ParticleSystem> cryingParticles;  // when its wait is over; may be none

    bool onGround = false;  // has come down
    bool hitBack = false;   // the player has sent it away
    float waitTimer = 0;    // seconds until it follows him, once it is down

    void ShootUp(Vec3 sourcePoint, float multi);
    /// Where it comes down, and for how many seconds it waits there.
    void SetTargetPos(Vec3 target, float t);
    void ChangeDirection(Vec3 newDir, float multiplier) override;

    void onStart() override;
    void onStep() override;

protected:
    void maintainElevation() override;

private:
    void settle();
    void drift();
    void wait();
    void trackPlayer();
    void endOfLife();
    void showFace(Vec2 offset);

    float useAccel = 0;      // grows to 1 in the first half second
    float destroyTimer = 0;  // seconds for which it has followed him
    bool hasTarget = false;
    Vec3 targetPos{0};
};
