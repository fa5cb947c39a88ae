/*
 * Aims at the player on the level, ignoring height, and launches a copy of the ball each time the
 * timer runs out.
 */
#include "game/examples/ball_thrower.h"

#include "game/actors/bullet.h"
#include "game/actors/hit_back_projectile.h"
#include "game/actors/player_global.h"

COMPONENT(BallThrower, Component, FIELDS(ball, interval, range, height))

void BallThrower::onStep() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    const Vec3 way = flat(player->object().position() - object().position());
    // Out of range the timer is held at its full length, so he who comes back has a whole interval
    // before the next ball.
    if (glm::length(way) > range) return void(timer = interval);
    if (!countDown(timer, Clock::stepTime)) return;
    timer = interval;
    constexpr float clearOfHimself = 0.8f;
    const Vec3 from = object().position() + axis::up * height + unit(way) * clearOfHimself;
    const Ref<Bullet> thrown = spawn(ball, from);
    if (!thrown) return;
    if (auto* chase = thrown->object().get<HitBackProjectile>())
        chase->setHomingTarget(player->object().get<Damageable>());
    thrown->Shoot(unit(way), 1);
}
