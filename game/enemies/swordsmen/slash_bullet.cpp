/*
 * Flies a slash that goes on after a hit on something damageable and ends on anything else. Shoot
 * keeps the launch velocity; onStep turns the model by it, and pass() flies on with it after a
 * cut. destroySelf sorts the collisions: cut() deals the damage and moves the slash past its
 * target, while breakOn() destroys it.
 */
#include "game/enemies/swordsmen/slash_bullet.h"

#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "game/core/globals.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(SlashBullet, Bullet)

void SlashBullet::Shoot(Vec3 dir, float power) {
    Bullet::Shoot(dir, power);
    velocity = GetVelocity();
}

void SlashBullet::onStep() {
    Bullet::onStep();
    if (alive) object().setRotation(turnAbout(axis::up, heading(velocity) + 180));
}

void SlashBullet::destroySelf(const Collision& collision) {
    const Vec3 contact = collision.contacts.front().point;
    deathContactPoint = contact;
    if (Damageable* target = Damageable::of(&collision.other))
        cut(*target, contact);
    else
        breakOn(collision);
}

void SlashBullet::cut(Damageable& target, Vec3 contact) {
    constexpr float past = 1;  // units; twice as far when it has hurt
    // An invulnerable target takes no damage but doesn't stop the slash: it then moves on by 1,
    // otherwise by 2.
    float way = past;
    if (!target.IsInvul()) {
        applyDamage(target, contact - shootVector, contact, damage, poiseDamage,
                    DamageType::Standard);
        createSpark(contact, -shootVector, false);
        soundHit("Enemy", soundHitEventId);
        way += past;
    }
    pass(way);
}

/// Not through a wall that stands right behind the one it has cut.
void SlashBullet::pass(float way) {
    constexpr float beforeWall = 0.1f;
    const Vec3 here = object().position();
    const auto wall = Globals::instance
                          ? physics::ray(here, shootVector, way, Globals::instance->solidLayers)
                          : std::nullopt;
    // With way 2 and a wall 0.6 ahead the slash moves 0.5; at 0.05 the difference would be
    // negative, so it stays where it is.
    if (wall) way = std::max(0.0f, wall->distance - beforeWall);
    object().setPosition(here + shootVector * way);
    setLevelFlight(velocity);
}

void SlashBullet::breakOn(const Collision& collision) {
    const ContactPoint& contact = collision.contacts.front();
    createSpark(contact.point - shootVector * 0.1f, contact.normal, true);
    ScreenShake::ShakeXY(6, 6, 8, 0, &object());
    soundHit("Wall", soundHitEventId);
    alive = false;
    object().destroy();
}
