/*
 * Drives a root through four states, one per step: it chases, pauses, stands raised and sinks
 * until its object is destroyed. One timer serves three of them with different meanings, so each
 * change of state has to leave it at the right value.
 */
#include "game/bosses/flower_boss/root_attack.h"

#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/core/spawn_part.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(RootAttack, Component,
          FIELDS(friction, maxSpeed, acceleration, accelTime, maxTime, pauseTime, rootModel,
                 rootHighPos, bulletPrefab))
COMPONENT(MiniRootAttack, Bullet)

void RootAttack::onStart() { need(*this, particles, rootModel); }

void RootAttack::onStep() {
    switch (state) {
        case State::Chase: return chase();
        case State::Pause: return pause();
        case State::Raised: return rise();
        case State::Sinking: return sink();
    }
}

void RootAttack::chase() {
    timer = std::min(timer + Clock::stepTime / accelTime, 1.0f);
    // The hunt counts only from full speed: with the defaults, 2 seconds of gathering pace and
    // then 5 more.
    if (timer == 1) secondTimer += Clock::stepTime;
    if (secondTimer >= maxTime) {
        // Also halts it in this very step, because the limit below becomes 0 and takes the
        // velocity with it.
        timer = 0;
        state = State::Pause;
        SoundEngine::Event("PlantRootGathers", &object());
    }
    // Steps in when the tracked object is gone as well as when none was set.
    if (!trackTransform && PlayerGlobal::instance)
        trackTransform = &PlayerGlobal::instance->object();
    if (!trackTransform) return;
    const Vec3 here = object().position();
    velocity += unit(trackTransform->position() - here) * acceleration;
    const float limit = timer * maxSpeed;
    if (length(velocity) > limit) velocity = unit(velocity) * limit;
    velocity *= friction;
    object().setPosition(here + velocity * Clock::stepTime);
}

void RootAttack::pause() {
    pauseTime -= Clock::stepTime;
    if (pauseTime > 0) return;
    particles->stop();
    ScreenShake::ShakeXY(4, 20, 12, 0);
    state = State::Raised;
}

void RootAttack::rise() {
    constexpr float riseTime = 0.05f, standTime = 2;
    timer += Clock::stepTime;
    rootTimer = std::min(rootTimer + Clock::stepTime / riseTime, 1.0f);
    rootModel->setLocalPosition(rootHighPos * rootTimer);
    // The timer came in as 0 and now measures the whole stand. The rise takes only its first
    // twentieth of a second, and the shots wait for its end.
    if (timer < standTime) return;
    timer = 0;
    state = State::Sinking;
    fire();
}

void RootAttack::fire() {
    for (const float angle : {0.0f, 120.0f, 240.0f}) {
        const Vec3 way = direction(angle);
        if (auto* bullet =
                spawnPart<Bullet>(bulletPrefab, object().position() + axis::up + way * 2.0f,
                                  turnAbout(axis::up, angle)))
            bullet->Shoot(way, 1);
    }
    SoundEngine::Event("PlantBurrowerFire", &object());
}

void RootAttack::Wither() {
    if (state == State::Sinking) return;
    // Not yet found if it withers before onStart().
    if (particles) particles->stop();
    // From 0 it sinks from its full height in half a second; from 1 the next step destroys it.
    timer = state == State::Raised ? 0 : 1;  // else there is nothing to be seen of it
    state = State::Sinking;
}

void RootAttack::sink() {
    constexpr float speed = 2;  // a second
    timer += speed * Clock::stepTime;
    rootModel->setLocalPosition(rootHighPos * (1 - clamp01(timer)));
    if (timer >= 1) object().destroy();
}

// --- MiniRootAttack

void MiniRootAttack::onStart() {
    Bullet::onStart();
    soundHitEventId = {};
}

void MiniRootAttack::destroySelf(const Collision& collision) {
    // The base comes first, while the object has not yet been told to go.
    Bullet::destroySelf(collision);
    object().destroy();
}
