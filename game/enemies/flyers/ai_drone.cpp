/*
 * Lets a group of drones hover near a master and fire in turn. DroneMaster waits while at least
 * one drone sees the player, then puts the next one into a firing state. That drone circles, fires
 * its volley, goes on circling for two seconds in DecideAttack and returns to Idle. Each state
 * pushes one shared velocity, which onStep flattens, brakes and hands to the body.
 */
#include "game/enemies/flyers/ai_drone.h"

#include "engine/physics/body.h"
#include "game/actors/bullet.h"
#include "game/actors/player_global.h"
#include "game/ai/turning.h"

COMPONENT(DroneMaster, Component, FIELDS(drones, firstPause, pause))
COMPONENT(AI_Drone, AI_Brain,
          FIELDS(master, minOrbit, maxOrbit, friction, accel, bulletPrefab, timeBetweenShots,
                 dirMod, stickyPower))

namespace {
constexpr float pull = 0.1f;  // of the way, a step
}

void AI_Drone::onStart() {
    AI_Brain::onStart();
    need(*this, body);
    // Taken once and in world axes: the place doesn't swing round when the master turns.
    if (master) startOffset = object().position() - master->position();
}

bool AI_Drone::SetState(AIState newState) {
    if (!AI_Brain::SetState(newState)) return false;
    if (newState == AIState::Attack || newState == AIState::Shoot) {
        // A second of aiming before the first shot, as fire waits for this timer.
        timer = 1;
        sound("DroneAim");
    }
    if (newState == AIState::DecideAttack) timer = 2;
    if (newState == AIState::DecideAttack || newState == AIState::Idle) shotCount = 0;
    return true;
}

void AI_Drone::onStep() {
    countDown(timer, Clock::stepTime);
    if (master && PlayerGlobal::instance) {
        act();
        facePlayer();
    }
    // Friction also bounds the speed: with 0.9 and a steady push of 1 a step it settles at 9.
    velocity = flat(velocity) * friction;
    body->setVelocity(velocity);
}

void AI_Drone::act() {
    constexpr int longVolley = 4, shortVolley = 2;
    switch (state) {
        case AIState::Idle: return comeBack();
        case AIState::Attack: return fire(longVolley);
        case AIState::Shoot: return fire(shortVolley);
        case AIState::DecideAttack:
            orbit();
            if (timer <= 0) SetState(AIState::Idle);
            return;
        default: return;
    }
}

void AI_Drone::facePlayer() {
    constexpr float speed = 6;
    const Vec3 way = toPlayer();
    turnToFace(object(), way, speed * Clock::stepTime);
}

/// Nearby it is drawn straight to its place, also up and down.
void AI_Drone::comeBack() {
    constexpr float nearby = 5;
    const Vec3 goal = master->position() + startOffset, way = goal - object().position();
    velocity += way * pull * accel;
    const float share = (1 - length(way) / nearby) * Clock::stepTime * stickyPower;
    // The velocity is kept flat, so this direct move is what brings back a lost height.
    object().setPosition(blend(object().position(), goal, share));
}

void AI_Drone::orbit() {
    const Vec3 way = master->position() - object().position();
    const float away = length(way);
    // Too far out it is pulled in, harder with distance: 6 away adds 0.6 times accel. Too close it
    // is pushed off, and in between it is driven sideways, which makes the circle.
    if (away > maxOrbit)
        velocity += way * pull * accel;
    else if (away < minOrbit)
        velocity -= unit(way) * accel;
    else
        velocity += turnAbout(axis::up, dirMod * 90) * unit(way) * accel;
}

void AI_Drone::fire(int most) {
    orbit();
    if (timer <= 0) {
        shoot();
        timer = timeBetweenShots;
    }
    if (shotCount >= most) SetState(AIState::DecideAttack);
}

/// From wherever it is on its round: so the shots of a volley come together at the player.
void AI_Drone::shoot() {
    // Counted before the bullet is made, so a volley ends even if none comes.
    ++shotCount;
    const auto shot = spawn(bulletPrefab, object().position() + object().forward());
    auto* bullet = shot ? shot->get<Bullet>() : nullptr;
    if (!bullet) return;
    const Vec3 way = playerPosition() - shot->position();
    bullet->Shoot(unit(flat(way)), 1);
    sound("DroneFire");
}

// --- DroneMaster

void DroneMaster::onStart() { timer = firstPause; }

void DroneMaster::onStep() {
    // The dead go first, so that the index below is taken from the present size and stays in
    // range.
    std::erase_if(drones, [](const Ref<AI_Drone>& drone) { return !drone || !drone->IsAlive(); });
    if (drones.empty()) return;
    // The mast stands in the way of some.
    const bool isSeen = std::any_of(drones.begin(), drones.end(), [](const Ref<AI_Drone>& eye) {
        return eye->CanSeePlayer(eye->fov, true);
    });
    if (!isSeen) return;
    countDown(timer, Clock::stepTime);
    if (timer > 0) return;
    timer = pause;
    // Raised before use: of three drones the second begins, then come the third and the first.
    next = (next + 1) % drones.size();
    // The last one that is left gives all it has.
    drones[next]->SetState(drones.size() > 1 ? AI_Brain::AIState::Shoot
                                             : AI_Brain::AIState::Attack);
}
