/*
 * Flies a ghostly bullet that hunts the player. Each step lets the base move first, then drifts
 * towards a landing place, counts down the wait, and steers until its lifetime is over. Its height
 * is handled apart, in maintainElevation(), which also decides when it has come down; the wait and
 * the full pull depend on that. Once struck back it no longer steers or ages here.
 */
#include "game/enemies/accessories/chaser_bullet.h"

#include "engine/physics/body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/core/solids.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(ChaserBullet, Bullet,
          FIELDS(trackingAccel, airTracking, maxExistTime, gravity, elevation, cryingParticles))

namespace {

// The halves of its picture
constexpr Vec2 hungry{0, 0}, frightened{0, 0.5f};

}  // namespace

void ChaserBullet::onStart() {
    Bullet::onStart();
    need(*this, mesh, body);
    appeared(*this);
}

// The source point is not used. The spark is made before the object moves up, and `fall` lets
// maintainElevation() sink it instead of lifting it.
void ChaserBullet::ShootUp(Vec3, float multi) {
    Shoot(axis::up, multi);
    ScreenShake::ShakeXY(1, 2, 6, 0, &object());
    createSpark(object().position(), axis::up, false);
    object().setPosition(object().position() + axis::up);
    fall = true;
}

void ChaserBullet::SetTargetPos(Vec3 target, float t) {
    targetPos = target;
    hasTarget = true;
    // Runs only from the landing on, so the flight doesn't use up any of the wait.
    waitTimer = t;
}

void ChaserBullet::ChangeDirection(Vec3 newDir, float multiplier) {
    Bullet::ChangeDirection(newDir, multiplier);
    showFace(frightened);
    hitBack = true;
}

void ChaserBullet::showFace(Vec2 offset) {
    static const ValueName face = "_MainTexOffset";
    mesh->properties.set(face, offset);
}

// --- In flight

void ChaserBullet::onStep() {
    constexpr float rampSpeed = 2, turning = 15;
    const float time = Clock::stepTime;
    Bullet::onStep();
    // The base's step may have ended the bullet.
    if (!body || !alive) return;
    if (useAccel < 1) useAccel += rampSpeed * time;
    drift();
    wait();
    if (!hitBack) {
        trackPlayer();
        if (destroyTimer > maxExistTime) return endOfLife();
        // Counts the descent and the wait too, so a long wait shortens the chase.
        destroyTimer += time;
    }
    const Vec3 way = blend(object().forward(), unit(body->velocity()), turning * time);
    object().setRotation(lookAlong(way));
}

void ChaserBullet::drift() {
    constexpr float isThere = 0.1f, share = 0.5f;
    const Vec3 way = flat(targetPos - object().position());
    // Moves the position and leaves the velocity alone. From 4 units away it drifts at 2 units a
    // second, and slower the nearer it gets.
    if (hasTarget && !onGround && glm::length(way) > isThere)
        object().setPosition(object().position() + way * share * Clock::stepTime);
}

void ChaserBullet::wait() {
    if (!onGround || !countDown(waitTimer, Clock::stepTime)) return;
    SoundEngine::Event("MagicGhostFollow", &object());
    showFace(hungry);
    if (cryingParticles) cryingParticles->play();
}

void ChaserBullet::trackPlayer() {
    Vec3 velocity = body->velocity() - axis::up * gravity * Clock::stepTime;
    if (waitTimer <= 0 && PlayerGlobal::instance) {
        const Vec3 way = PlayerGlobal::instance->object().position() - object().position();
        // Added per step without the step's time, so the pull depends on the step rate. By default
        // it is at most 0.2 on the ground and 0.1 before.
        velocity += unit(way) * useAccel * trackingAccel * (onGround ? 1 : airTracking);
    }
    // Only the horizontal part is limited; the fall keeps its speed.
    if (glm::length(flat(velocity)) > shootSpeed)
        velocity = unit(flat(velocity)) * shootSpeed + axis::up * velocity.y;
    body->setVelocity(velocity);
}

void ChaserBullet::endOfLife() {
    createSpark(object().position(), -shootVector, false);
    object().destroy();
}

/// Instead of the base's: it hovers by the player's height, not by the ground's.
void ChaserBullet::maintainElevation() {
    constexpr float rising = 3, following = 5, sinkSpeed = 6, aboveGround = 1;
    if (!PlayerGlobal::instance) return;
    const float time = Clock::stepTime, player = PlayerGlobal::instance->object().position().y;
    const Vec3 velocity = body->velocity();
    // Changed in several places below and written back once at the end.
    Vec3 here = object().position();
    if (!fall && here.y < player + elevation) {
        here.y = blend(here.y, player + elevation, rising * time);
        body->setVelocity(flat(velocity));
    }
    if (here.y <= player + aboveGround) {
        settle();
    } else if (const auto ground = findSolid(here + velocity * time, -axis::up, elevation)) {
        // Looks for the ground one step ahead, so it begins to follow a slope before it gets
        // there.
        here.y = blend(here.y, ground->point.y + aboveGround, following * time);
        settle();
    }
    // settle() may have cleared `fall` just above, and then the sinking ends in this very step.
    if (fall) here.y -= sinkSpeed * time;
    object().setPosition(here);
}

void ChaserBullet::settle() {
    fall = false;
    // No method of this class clears it again, so drift() is over for good.
    onGround = true;
    body->setVelocity(flat(body->velocity()));
}
