/*
 * Flies a small crow through three stages: a short free flight after Spawn, circling until its
 * timer runs out, and a straight attack. Touching the player at any stage makes it cling, after
 * which onStep slows him instead of steering. It ends with its own life or the boss's, and
 * onDestroy reports that end to the boss if he is still there.
 */
#include "game/bosses/old_crow/tiny_crow.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/bosses/old_crow/old_crow_boss.h"

COMPONENT(TinyCrow, Component, FIELDS(accel, orbitalAccel, friction) CALLS(GetHit))

void TinyCrow::Spawn(Vec3 dir, OldCrowBoss* master) {
    constexpr float stray = 30;  // degrees
    boss = master;
    const auto some = [] { return chance().range(-stray, stray); };
    // Halfway between the beak's direction and straight up, then turned by up to 30 degrees about
    // each axis, so that a flock spreads out.
    const Vec3 way = fromEuler({some(), some(), some()}) * unit(dir + axis::up);
    if (auto* own = object().get<Body>()) own->setVelocity(way * chance().range(20.0f, 40.0f));
    object().setRotation(lookAlong(way));
    // For one second onStep leaves the velocity alone. A crow that clings within that second
    // starts to slow the player when it is over.
    spawnTimer = 1;
}

/// Who flies out of the beak right into the player clings to him before his start.
void TinyCrow::onCreate() { need(*this, dmg, body, anim); }

void TinyCrow::onStart() {
    offset = {0, chance().range(0.5f, 3.0f), 0};
    attacktimer = chance().range(4.0f, 12.0f);
    orbit = chance().range(9.0f, 11.0f);
}

void TinyCrow::onStep() {
    constexpr float weight = 0.02f;
    if (!dmg->IsAlive() || !boss || !boss->IsAlive()) return object().destroy();
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (spawnTimer > 0) {
        countDown(spawnTimer, Clock::stepTime);
    } else if (player && sticky) {
        player->SlowDown(weight);
    } else if (player) {
        circle(player->object().position());
    }
}

// With an orbit of 10 it is drawn in from beyond 10, drifts sideways between 3 and 10, and is
// pushed off below 3. An attack drops both the orbit and the sideways pull.
void TinyCrow::circle(Vec3 player) {
    constexpr float tooClose = 7, back = 0.7f;
    const Vec3 way = player + offset - object().position(), ahead = unit(way);
    Vec3 speed = body->velocity();
    if (attacking) {
        speed += ahead * accel;
    } else {
        if (length(way) > orbit) {
            speed += ahead * accel;
        } else {
            // Stays set once the orbit has been reached, so the time to the attack runs on even if
            // the crow drifts out again.
            beginAttackTimer = true;
            if (length(way) < orbit - tooClose) speed -= ahead * accel * back;
        }
        if (beginAttackTimer) {
            attacktimer -= Clock::stepTime;
            attacking = attacktimer <= 0;
        }
        speed += turnAbout(axis::up, 90) * ahead * orbitalAccel;
    }
    // Friction also sets the top speed: in a straight attack at the default values it nears 0.6 *
    // 0.95 / 0.05 = 11.4 units a second.
    speed *= friction;
    body->setVelocity(speed);
    if (unit(speed) != Vec3(0)) object().setRotation(lookAlong(-speed));
}

void TinyCrow::onCollisionEnter(const Collision& collision) {
    if (!sticky && collision.object().tag == "Player") cling(collision.object());
}

void TinyCrow::cling(SceneObject& player) {
    constexpr float reach = 4;  // within it, a blow finds it
    sticky = true;
    const Vec3 place = player.position();
    const Vec3 stickyOffset = 0.5f * (place - object().position() + offset);
    object().setPose(place + stickyOffset + axis::up, lookAlong(axis::up));
    // The world pose is set before the parent, and the body becomes kinematic, so from here on the
    // player carries the crow.
    object().setParent(&player);
    body->setVelocity(Vec3(0));
    body->isKinematic = true;
    if (auto* ball = object().get<SphereCollider>()) {
        // As a trigger the widened ball can be found by a blow without pushing against the player.
        ball->isTrigger = true;
        ball->radius = reach;
    }
    anim->setTrigger("lock");
}

void TinyCrow::onDestroy() {
    if (boss) boss->KillTinyCrow();
}
