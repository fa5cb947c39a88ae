/*
 * Flies a shot and settles what its touches do. Shoot takes the body and sets it moving; from then
 * on onStep holds the height over the ground, notes velocity and place, and looks for lamps. A
 * collision goes to a Bumper, which may turn the shot, or to destroySelf, which hurts the target,
 * marks a wall or, when the blow is refused, lets the shot fly on from what onStep noted. Touches
 * count only while alive is set, which Shoot does and a spent shot undoes. A spent pooled shot is
 * hidden and later switched off; others are deleted.
 */
#include "game/actors/bullet.h"

#include <array>

#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/bumper.h"
#include "game/actors/hitters/explosion.h"
#include "game/actors/player_global.h"
#include "game/core/scripts/switching.h"
#include "game/core/solids.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/fire_lamp.h"
#include "game/rooms/game_room.h"

COMPONENT(Bullet, Component,
          FIELDS(damage, damageType, poiseDamage, shootSpeed, fall, fallSpeed, radius, impactPrefab,
                 bulletHolePrefab, soundHitEventId, pooled, isFromPlayer))

namespace {
constexpr float untilGone = 1;  // seconds for which a spent shot is still there, unseen
}

// --- Ready to be shot

void Bullet::onCreate() {
    deleter = object().get<TimedDelete>();
    particles = object().getInChildren<ParticleSystem>();
    mesh = object().getInChildren<MeshRenderer>();
    lightSource = object().getInChildren<Light>();
}

void Bullet::onStart() {
    if (lightSource) lightSource->setEnabled(false);
    speed = shootSpeed;
    // PreSpawn may have been called before the start; a second call would spawn another impact
    // effect.
    if (!didPreSpawn) PreSpawn();
}

void Bullet::PreSpawn() {
    didPreSpawn = true;
    if (!pooled || !impactPrefab) return;
    pooledImpact = spawn(impactPrefab, object().position());
    pooledImpact->setOn(false);
}

void Bullet::Shoot(Vec3 dir, float power) {
    body = object().get<Body>();
    speed = shootSpeed * power;
    shootVector = dir;
    setFlight(dir * speed);
    alive = true;
    // Otherwise a pooled shot fired again within a second of being spent would be switched off in
    // mid-flight.
    poolStopTimer = 0;
    if (pooled && particles) particles->play();
    if (pooled && mesh) mesh->setEnabled(true);
    if (deleter) deleter->setEnabled(true);
}

// --- In flight

void Bullet::onStep() {
    // Comes before the velocity is noted, so that flyOn goes on with the corrected climb.
    if (alive) maintainElevation();
    if (body) flightVelocity = body->velocity();
    flightPlace = object().position();
    if (countDown(poolStopTimer, Clock::stepTime)) object().setOn(false);
    fireCheck();
}

/// By its vertical speed, not by its place, so that the picture shows an even flight.
void Bullet::maintainElevation() {
    constexpr float sinkSpeed = 6, abovePlayer = 1;
    if (!body) return;
    // Takes out the climb added in the last step. What is left upward comes from elsewhere, and
    // then no ground is looked for.
    const Vec3 velocity = body->velocity() - axis::up * climb, here = object().position();
    const auto ground = velocity.y <= 0
                            ? findSolid(here + flat(velocity) * Clock::stepTime, -axis::up, radius)
                            : std::nullopt;
    climb = 0;
    if (ground) {
        // The speed that closes the gap in one step: at height 0.9 over ground at 0, with radius 1
        // and steps of 0.02 seconds, 0.1 / 0.02 = 5 units a second. It is worked out anew in each
        // step, so it doesn't build up.
        climb = (ground->point.y + radius - here.y) / Clock::stepTime;
        fall = false;
    } else if (PlayerGlobal::instance &&
               here.y <= PlayerGlobal::instance->object().position().y + abovePlayer) {
        // Low enough: the sinking ends for good, even if the player later stands lower.
        fall = false;
    } else if (fall) {
        climb = -sinkSpeed * fallSpeed;
    }
    body->setVelocity(flat(velocity) + axis::up * climb);
}

void Bullet::fireCheck() {
    constexpr float reach = 1;                                            // of a lamp's fire
    constexpr float restReach = 0.1f, restBehind = 2, restLength = 0.5f;  // without a body
    std::array<physics::Hit, 8> hits;
    const LayerMask lamps = LayerMask::of({"NoArrows"});
    const Vec3 here = object().position(), ahead = object().forward();
    // With a body the sweep covers the way of one step, so that a fast shot doesn't skip a lamp:
    // 20 units a second and steps of 0.02 seconds make 0.4 units. Without one it covers a short
    // stretch behind the shot, from 2 to 1.5 units back.
    const std::size_t count = body ? physics::sphereSweep(here, reach, body->velocity(),
                                                          speed * Clock::stepTime, hits, lamps)
                                   : physics::sphereSweep(here - ahead * restBehind, restReach,
                                                          ahead, restLength, hits, lamps);
    for (const physics::Hit& hit : std::span(hits.data(), count)) {
        FireLamp* lamp = hit.collider ? hit.collider->object().get<FireLamp>() : nullptr;
        if (!lamp) continue;
        if (!lamp->IsLit()) {
            if (onFire) lamp->ArrowTrigger();
        } else if (!onFire) {
            // Takes effect at once: an unlit lamp later in the same hits is already lit by this
            // shot.
            setOnFire();
        }
    }
}

void Bullet::setOnFire() {
    onFire = true;
    logInfo("SET ON FIRE");
}

void Bullet::ChangeDirection(Vec3 newDir, float multiplier) {
    constexpr float slowest = 20;
    shootVector = unit(flat(newDir));
    speed = std::max(speed, slowest);
    if (!body) body = object().get<Body>();
    // The multiplier isn't kept in speed. A shot at 12 with multiplier 1.5 gets speed 20 and flies
    // at 30, but a later Reflect sends it on at 20.
    setFlight(shootVector * speed * multiplier);
}

// The normal must have length one, or the mirrored direction changes its length and with it the
// pace.
void Bullet::Reflect(Vec3 normal) {
    shootVector = glm::reflect(shootVector, normal);
    setFlight(shootVector * speed);
}

void Bullet::setFlight(Vec3 velocity) {
    // maintainElevation subtracts climb from the body's velocity; an old value, which the new
    // velocity doesn't contain, would look like a push up or down.
    climb = 0;
    flightVelocity = velocity;
    flightPlace = object().position();
    if (body) body->setVelocity(velocity);
}

void Bullet::setLevelFlight(Vec3 velocity) {
    // Here climb stays and is put into the velocity, so that the next subtraction in
    // maintainElevation comes out even.
    flightVelocity = flat(velocity) + axis::up * climb;
    if (body) body->setVelocity(flightVelocity);
}

void Bullet::flyOn() {
    if (!body) return;
    // By now the collision may have stopped or turned the body, so place and velocity come from
    // the last step: from x = 10 at 20 units a second, a step of 0.02 seconds leads to 10.4.
    object().setPosition(flightPlace + flightVelocity * Clock::stepTime);
    body->setVelocity(flightVelocity);
}

// --- What it touches

void Bullet::onCollisionEnter(const Collision& collision) {
    if (!alive) return;
    // Others only bounce if they are still alive in the next step.
    if (Bumper* bumper = isFromPlayer ? collision.object().get<Bumper>() : nullptr)
        bumper->GetHit(*this, collision);
    else
        destroySelf(collision);
}

// Serves whatever outlived the first touch. A target that refused the blow is offered it again
// while the contact lasts, and one that has become invulnerable meanwhile spends the shot like a
// wall.
void Bullet::onCollisionStay(const Collision& collision) {
    if (!alive) return;
    if (Bumper* bumper = collision.object().get<Bumper>())
        bumper->GetHit(*this, collision);
    else
        destroySelf(collision);
}

void Bullet::destroySelf(const Collision& collision) {
    const Vec3 contact = collision.contacts.front().point;
    const std::string& struck = collision.object().name;
    logInfo("HIT: ", struck);
    Damageable* target = Damageable::of(&collision.other);
    if (!target || target->IsInvul()) {
        destroyOnWall(collision);
    } else {
        // Leaves before anything is hidden or alive is cleared, so a refused blow costs the shot
        // nothing. The blow counts as coming from one shootVector before the contact.
        if (damage <= 0 ||
            !applyDamage(*target, contact - shootVector, contact, damage, poiseDamage, damageType))
            return flyOn();
        logInfo("HIT CONF: ", struck);
        createSpark(contact, -shootVector, false);
        soundHit("Enemy", soundHitEventId);
    }
    deathContactPoint = contact;
    if (pooled) {
        // The object has to stay on for this second, as onStep counts it down; meanwhile the
        // particles can fade.
        poolStopTimer = untilGone;
        if (body) body->setVelocity(Vec3(0));
    } else {
        disappear();
        destroy();
    }
    if (particles) particles->stop();
    if (mesh) mesh->setEnabled(false);
    if (lightSource) lightSource->setEnabled(false);
    alive = false;
}

void Bullet::disappear() {
    if (!deleter) deleter = &object().add<TimedDelete>();
    deleter->setEnabled(true);
    deleter->timer = untilGone;
    // Without a body the remains neither move nor collide while they wait for deletion.
    if (body) body->destroy();
}

void Bullet::destroyOnWall(const Collision& collision) {
    const ContactPoint& contact = collision.contacts.front();
    createSpark(contact.point - shootVector * 0.1f, contact.normal, true);
    ScreenShake::ShakeXY(1, 2, 8, 0, &object());
    soundHit("Wall", soundHitEventId);
}

bool Bullet::applyDamage(Damageable& dmg, Vec3 p1, Vec3 p2, float damageValue,
                         float poiseDamageValue, DamageType t) {
    // Looks at the shot's own damage, not at damageValue: a shot with 0 hurts nobody, whatever is
    // passed.
    if (damage <= 0 || (dmg.playerDamageOnly && !isFromPlayer)) return false;
    return dmg.ReceiveDamage(
        {.damage = damageValue, .poise = poiseDamageValue, .from = p1, .at = p2, .type = t});
}

// --- What is seen and heard of it

void Bullet::createSpark(Vec3 pos, Vec3 n, bool scorch) {
    if (pooled) {
        logInfo("SPARK IMPACT POOLED: ", pos);
        if (!pooledImpact) return;
        pooledImpact->setOn(false);  // the last one may still be running
        pooledImpact->setPose(pos, lookAlong(n));
        pooledImpact->setOn(true);
        if (Explosion* explosion = pooledImpact->get<Explosion>()) explosion->ForceExplode();
        return;
    }
    if (!impactPrefab) return;
    spawn(impactPrefab, pos, lookAlong(n), GameRoom::GetCurrentContents());
    // Reached by shots that aren't pooled; pooled ones leave no mark, whatever scorch says.
    if (!scorch || !bulletHolePrefab) return;
    constexpr float scatter = 0.1f, smallest = 0.8f, largest = 1.4f;
    const auto some = [] { return chance().range(-scatter, scatter); };
    const Vec3 place = pos + Vec3(some(), some(), some());
    spawn(bulletHolePrefab, place, lookAlong(-n), GameRoom::GetCurrentContents())
        ->setLocalScale(Vec3(chance().range(smallest, largest)));
}

void Bullet::soundHit(std::string_view surface, std::string_view event) {
    // The surface is set first, so that the event sounds with it.
    SoundEngine::Switch("ArrowCollision", surface, &object());
    if (!event.empty()) SoundEngine::Event(event, &object());
}

void Bullet::SetLightIntensity(float intensity, float range) {
    if (!lightSource) return;
    lightSource->intensity = intensity;
    lightSource->range = range;
}

Vec3 Bullet::GetVelocity() const { return body ? body->velocity() : Vec3(0); }
