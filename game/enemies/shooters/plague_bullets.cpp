/*
 * Two shots that add a motion of their own to the common bullet step; each runs the base step
 * first and stops if that left it dead. One sets its speed from a curve at each step and bursts at
 * the end, the other swings a child part on a sine.
 */
#include "game/enemies/shooters/plague_bullets.h"

#include "engine/physics/body.h"

COMPONENT(PlagueBullet, Bullet, FIELDS(maxTime, maxTimeVariation, speedCurve, shaker, maxShake))
COMPONENT(RingBullet, Bullet, FIELDS(rotationSpeed, wavePower, subBullet))

void PlagueBullet::onStart() {
    Bullet::onStart();
    need(*this, shaker);
    // Drawn once for each shot: 1 second with a variation of 0.2 lives 0.8 to 1.2.
    maxTime += chance().range(-maxTimeVariation, maxTimeVariation);
}

void PlagueBullet::onStep() {
    Bullet::onStep();
    if (!alive) return;
    timer += Clock::stepTime / maxTime;
    // Reads the speed curve backwards, so the trembling at 0.2 of its life follows the curve's
    // value at 0.8.
    const float shake = maxShake * speedCurve(1 - timer);
    const auto some = [shake] { return chance().range(-shake, shake); };
    shaker->setLocalPosition({some(), some(), some()});
    setLevelFlight(shootVector * speedCurve(timer) * shootSpeed);
    if (timer < 1) return;
    createSpark(object().position(), shootVector, false);
    object().destroy();
}

// --- RingBullet

void RingBullet::onStart() {
    Bullet::onStart();
    need(*this, subBullet, body);
    pos = subBullet->localPosition();
}

void RingBullet::Shoot(Vec3 dir, float) { Bullet::Shoot(dir, 1); }

void RingBullet::ChangeDirection(Vec3 newDir, float multiplier) {
    hit = true;
    Bullet::ChangeDirection(newDir, multiplier);
}

void RingBullet::onStep() {
    constexpr float growth = 2;  // of the whole, a second
    Bullet::onStep();
    if (hit || !alive) return;
    // Reaches the full swing after half a second.
    if (useWavePower < wavePower) useWavePower += growth * wavePower * Clock::stepTime;
    pos.x = std::sin(a) * useWavePower;
    subBullet->setLocalPosition(pos);
    // A standing body has no heading, so it keeps its last one.
    if (flat(body->velocity()) != Vec3(0)) object().setRotation(lookAlong(flat(body->velocity())));
    a += Clock::stepTime * rotationSpeed;
}
