/*
 * A lantern throws embers in waves while the player is near and passes the wind on to those that
 * still exist. An ember's place in flight is a start point plus an offset scaled by a curve, and
 * falling and wind work by shifting these two. A ray downwards decides at each step whether it
 * flies or lies. A hit or the end of its lifetime leads to die(), after which its steps do nothing
 * but shrink it until it is destroyed. Spawn() has to follow creation at once, since start and
 * offset are zero until then.
 */
#include "game/world/objects/fire/fire_ember.h"

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/burn_debuff.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/core/globals.h"
#include "game/rooms/game_room.h"

COMPONENT(FireLantern, Component,
          FIELDS(spawnObject, spawnPoint, timeBetweenWaves, popTimer, spawnPowerMinimum,
                 spawnPowerMaximum, spawnScale, windForce, activationRange, emberList)
              CALLS(SpawnEmbers))
COMPONENT(FireEmber, Component,
          FIELDS(gravity, lifeTime, curve, burnDebuff, glow, groundParticles, alive, onGround)
              CALLS(die))

// --- FireLantern

void FireLantern::onStart() { spawnTimer = timeBetweenWaves; }

void FireLantern::onStep() {
    // The timer is not reached while the player is away, so a wave that has begun waits and goes
    // on when he returns.
    if (isPlayerNear() && countDown(spawnTimer, Clock::stepTime)) spitFire();
    if (windForce > 0) blowEmbers();
}

bool FireLantern::isPlayerNear() const {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    return player && distance(player->object().position(), object().position()) < activationRange;
}

void FireLantern::spitFire() {
    const Vec3 from = spawnPoint ? spawnPoint->position() : object().position();
    if (const Ref<FireEmber> ember = spawn(spawnObject, from)) {
        ember->Spawn(spawnPowerMinimum, spawnPowerMaximum, spawnScale);
        emberList.push_back(ember);
    }
    // With three to throw and the default times, the count goes 2, 1, 0 and the pauses are 0.3,
    // 0.3 and 3 seconds. The count falls even if nothing was spawned, and a count of 0 from
    // SpawnEmbers() still gives one ember.
    const bool isOver = --spawnCount <= 0;
    spawnTimer = isOver ? timeBetweenWaves : popTimer;
    if (isOver) spawnCount = waveSize;
}

void FireLantern::blowEmbers() {
    // The room gives only the direction, windForce the strength. Without a current room the last
    // vector stays in use.
    if (GameRoom::currentRoom) windVector = unit(GameRoom::currentRoom->windVector) * windForce;
    // Embers destroy themselves when they have shrunk away, so their empty references must go
    // before the loop below follows them.
    std::erase_if(emberList, [](const Ref<FireEmber>& ember) { return !ember; });
    for (const Ref<FireEmber>& ember : emberList) ember->WindBlow(windVector);
}

// --- FireEmber: the throw

void FireEmber::onCreate() {
    body = object().get<Body>();
    meshCollider = object().get<Collider>();
}

void FireEmber::Spawn(float minDistance, float maxDistance, Vec3 spawnScale) {
    constexpr float rise = 0.05f;  // units a step
    Vec3 way = unit(Vec3(chance().range(-1.0f, 1.0f), 0, chance().range(-1.0f, 1.0f)));
    if (way == Vec3(0)) way = axis::right;
    startPos = object().position();
    // This is an offset from startPos, not a place. The direction has no height, so the y of
    // spawnScale changes nothing; rise and fall come from velocity alone.
    targetPos = spawnScale * way * chance().range(minDistance, maxDistance);
    velocity = axis::up * rise;
}

void FireEmber::onStep() {
    if (!alive) return shrink();
    findGround();
    fly();
    if (countDown(lifeTime, Clock::stepTime)) die();
}

void FireEmber::findGround() {
    constexpr float reach = 0.5f;
    const bool land = Globals::instance && physics::ray(object().position(), -axis::up, reach,
                                                        Globals::instance->solidLayers);
    // With no ground within half a unit, both parts of the path move along. Where the curve gives
    // 1, a velocity of 0.05 therefore lifts the ember by 0.1 in a step.
    if (!land) {
        startPos += velocity;
        targetPos += velocity;
    }
    // Only a change is passed on, so the particles are not started anew at each step on the
    // ground.
    if (land != onGround) lie(land);
}

void FireEmber::lie(bool land) {
    onGround = land;
    // A lying ember is a kinematic trigger: touching it is reported to onTriggerEnter(), and
    // WindBlow() moves it directly.
    if (meshCollider) meshCollider->isTrigger = land;
    if (body) body->isKinematic = land;
    if (!groundParticles) return;
    if (land)
        groundParticles->play();
    else
        groundParticles->stop();
}

void FireEmber::fly() {
    constexpr float fastest = -0.1f;  // units a step
    // With a gravity of 0.1 the speed goes from 0.05 through 0 after half a second to about -0.1
    // after one and a half. It also changes on the ground, unlike the curve's time, which stands
    // still there.
    if (velocity.y > fastest) velocity.y -= gravity * Clock::stepTime;
    if (onGround) return;
    curveTimer = std::min(curveTimer + Clock::stepTime, 1.0f);
    const Vec3 here = object().position();
    const Vec3 next = startPos + targetPos * curve(curveTimer);
    if (Globals::instance && physics::lineBlocked(here, next, Globals::instance->solidLayers)) {
        // It falls down at the wall.
        startPos = here;
        // Without an offset the curve has no more effect, and only velocity and wind still move
        // it.
        targetPos = Vec3(0);
        return;
    }
    object().setPosition(next);
}

void FireEmber::WindBlow(Vec3 v) {
    const Vec3 way = v * Clock::stepTime;
    // In the air the wind lengthens the offset, which fly() applies. On the ground fly() returns
    // early, so the object itself has to be moved.
    if (!body || !body->isKinematic) {
        targetPos += way;
        return;
    }
    object().setPosition(object().position() + way);
    startPos += way;  // if it is blown over an edge, it falls from there
}

/// The closer it is to the ground, the larger it shines there.
void FireEmber::onLateFrame() {
    constexpr float reach = 20, above = 0.1f;
    constexpr float size = 0.7f, closeSize = 16, closest = 1.5f, smallest = 2.5f;
    if (!glow || !Globals::instance) return;
    const auto ground =
        physics::ray(object().position(), -axis::up, reach, Globals::instance->solidLayers);
    if (!ground) return;
    glow->setPosition(ground->point + axis::up * above);
    // At 1.5 units or less the scale is 0.7 * 16 / 1.5, about 7.5; at 4 units it is 2.8; from 6.4
    // units on it stays at 1.75.
    glow->setLocalScale(
        Vec3(size * std::max(closeSize / std::max(ground->distance, closest), smallest)));
}

// --- FireEmber: the end

void FireEmber::onTriggerEnter(Collider& other) {
    constexpr float damage = 1;
    Damageable* victim = Damageable::of(&other);
    // An ember that is shrinking does no more harm, and one that meets an invulnerable victim is
    // not used up.
    if (!alive || !victim || victim->IsInvul()) return;
    victim->ReceiveDamage({.damage = damage,
                           .poise = 0,
                           .from = object().position(),
                           .at = other.object().position(),
                           .type = Damageable::DamageType::Fire});
    if (burnDebuff) BurnDebuff::SetOnFire(*victim, burnDebuff.get());
    if (body) body->isKinematic = true;
    die();
}

void FireEmber::die() {
    // A hit and the end of the lifetime can both lead here; only the first call has an effect.
    if (!std::exchange(alive, false)) return;
    for (ParticleSystem* one : object().getAllInChildren<ParticleSystem>()) one->stop();
}

void FireEmber::shrink() {
    // From 1 to 0 in one second. The scale is held at 0 for the last step so that it is never
    // negative.
    scale -= Clock::stepTime;
    object().setLocalScale(Vec3(std::max(scale, 0.0f)));
    if (scale <= 0) object().destroy();
}
