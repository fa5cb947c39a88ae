/*
 * Runs two kinds of crawler that hunt the player. The first is a bullet: ShootUp launches it,
 * onStep checks its end, and crawl steers it along the ground at a growing strength.
 * ChangeDirection makes it the player's and stops the tracking for good, while destroySelf deals
 * the damage and leaves the emptied object lying for a while. The second is a plain component that
 * is thrown by Spawn, speeds up when near, and is gone after its first damaging touch.
 */
#include "game/bosses/old_crow/sperm_bullet.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/render/light.h"
#include "engine/render/line_renderer.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player_global.h"
#include "game/bosses/old_crow/old_crow_boss.h"
#include "game/core/scripts/switching.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(SpermBullet, Bullet, FIELDS(trackingAccel, mainGlow, particleGlow))
COMPONENT(AI_Sperm, Component, FIELDS(accel, friction, attackDist))

void SpermBullet::SetMaster(OldCrowBoss* m) {
    master = m;
    // Kept apart from the reference, so that onStep can tell a bullet that never had a master from
    // one whose master is gone.
    hasMaster = m;
}

void SpermBullet::onStart() {
    Bullet::onStart();
    need(*this, body, groundSensor, skin, trail, particles, anim, deleter);
}

void SpermBullet::ShootUp() {
    Shoot(axis::up, 2);
    ScreenShake::ShakeXY(10, 10, 8, 0);
    createSpark(object().position(), axis::up, false);
    object().setPosition(object().position() + axis::up);
}

void SpermBullet::onStep() {  // instead of Bullet's: it falls, and keeps no height
    if (hasMaster && (!master || !master->IsAlive())) return object().destroy();
    if (countDown(deleteTimer, Clock::stepTime)) return object().destroy();
    if (alive) crawl();
}

// groundFlagged grows while this is true and is not set back, so after more than a second on the
// ground in total the bullet counts as grounded even where the sensor finds nothing.
bool SpermBullet::isOnGround() const { return groundSensor->IsOnGround() || groundFlagged > 1; }

void SpermBullet::crawl() {
    constexpr float tracksFrom = 0.5f;
    Vec3 velocity = body->velocity();
    const Vec3 ahead = unit(velocity);
    if (ahead != Vec3(0)) object().setRotation(lookAlong(object().forward() + ahead));
    // Half a unit a second: from 0 it may track after one second and has full strength after two.
    if (useAccel < 1) useAccel += Clock::stepTime / 2;
    if (!hitBack && isOnGround() && useAccel > tracksFrom && PlayerGlobal::instance) {
        const Vec3 way = PlayerGlobal::instance->object().position() - object().position();
        // The downward unit holds it to the ground while it tracks. It also counts in the speed
        // limit below, which spares a bullet that is still rising; the grounded branch then clears
        // it.
        velocity += unit(way) * useAccel * trackingAccel - axis::up;
        if (velocity.y <= 0 && length(velocity) > shootSpeed)
            velocity = unit(velocity) * shootSpeed;
    }
    if (isOnGround()) {
        groundFlagged += Clock::stepTime;
        velocity.y = 0;
    }
    body->setVelocity(velocity);
}

void SpermBullet::ChangeDirection(Vec3 newDir, float multiplier) {
    // Just the first blow counts. The flag also shuts off the tracking in crawl, so the new
    // direction isn't bent back to the player.
    if (std::exchange(hitBack, true)) return;
    useAccel = 1;
    Bullet::ChangeDirection(newDir, multiplier);
    deleteTimer = 10;
    deleter->setEnabled(false);  // counts from the launch
    object().setLayer("PlayerBullets");
    if (mainGlow) skin->setMaterial(mainGlow);
    if (mainGlow) trail->setMaterial(mainGlow);
    if (particleGlow) particles->setMaterial(particleGlow);
    anim->setBool("closed", true);
}

void SpermBullet::destroySelf(const Collision& collision) {
    constexpr float untilGone = 2;
    Damageable* target = Damageable::of(&collision.other);
    // Leaves before anything has changed, so a bullet that meets something it can't hurt goes on
    // as before.
    if (!target || target->IsInvul()) return;
    const Vec3 contact = collision.contacts.front().point;
    const Vec3 way = unit(collision.relativeVelocity);
    target->ReceiveDamage({.damage = damage,
                           .poise = poiseDamage,
                           .from = contact - way,
                           .at = contact,
                           .type = damageType});
    createSpark(contact, -way, false);
    soundHit("Enemy", soundHitEventId);
    alive = false;
    // The countdown in onStep gives way to the deleter, which lets the object stay two seconds
    // while the last particles fade.
    deleteTimer = 0;
    deleter->setEnabled(true);
    deleter->timer = untilGone;
    particles->stop();
    skin->setEnabled(false);
    trail->emitting = false;
    if (lightSource) lightSource->setEnabled(false);
    if (auto* ball = object().get<SphereCollider>()) ball->setEnabled(false);
    // crawl uses the body, which is why alive has to be false by the next step.
    body->destroy();
}

// --- AI_Sperm

void AI_Sperm::onStart() { need(*this, body, groundSensor); }

void AI_Sperm::Spawn(Vec3 v) {
    // The body is looked up here, so the throw doesn't depend on onStart having filled the field.
    constexpr float thrown = 3;
    if (auto* own = object().get<Body>()) own->setVelocity(v * thrown);
}

void AI_Sperm::onStep() {
    constexpr float hurry = 3, grip = 0.95f;
    if (!groundSensor->IsOnGround() || !PlayerGlobal::instance) return;
    const Vec3 way = PlayerGlobal::instance->object().position() - object().position();
    const bool isNear = length(way) < attackDist;
    // With the default values a near one gains 14 * 3 = 42 units a second, each second, and keeps
    // 0.99 * 0.95 = 0.94 of its speed a step.
    const Vec3 speed =
        body->velocity() + unit(way) * accel * Clock::stepTime * (isNear ? hurry : 1);
    body->setVelocity(speed * friction * (isNear ? grip : 1));
    if (unit(flat(speed)) != Vec3(0)) object().setRotation(lookAlong(flat(speed)));
}

void AI_Sperm::touch(const Collision& collision) {
    Damageable* target = Damageable::of(&collision.other);
    // Both the enter and the stay callback lead here, so one already doomed must not strike a
    // second time.
    if (object().isDoomed() || !target || target->IsInvul()) return;
    target->ReceiveDamage({.from = object().position(), .at = collision.contacts.front().point});
    object().destroy();
}
