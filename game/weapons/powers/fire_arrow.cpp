/*
 * Runs a fireball from its growth in the hand to its end. Without a body it flickers and grows;
 * once shot, each step renews its flight and sweeps the space ahead for enemies and lamps. A hit
 * records the enemy and turns the ball to the next one, so the sweep, the list of those hit and
 * the flight direction depend on each other. Physical collisions go to destroySelf(), which
 * ignores what the sweep handles and ends the flight at the rest. It also ends when the thrower
 * catches it or the current room changes.
 */
#include "game/weapons/powers/fire_arrow.h"

#include <array>

#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/game_tools.h"
#include "game/core/globals.h"
#include "game/core/solids.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/fire_lamp.h"
#include "game/rooms/game_room.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/powers/arrow_fire_blast.h"

COMPONENT(FireArrow, ArrowBullet, FIELDS(enemyLayer, mRend, maxScale))

namespace {

constexpr float slowest = 1;  // units a second; slower ones are spent

}  // namespace

// --- In the hand

void FireArrow::onStart() {
    Bullet::onStart();
    need(*this, lightSource, particles);
}

void FireArrow::growInHand() {
    constexpr float growth = 2, size = 0.4f, steady = 0.8f, flicker = 0.2f;
    // Full after half a second, at a growth of 2 per second.
    charge = std::min(charge + growth * Clock::frameTime(), 1.0f);
    const bool isFull = charge >= 1;
    // Strength jumps from just under 1 to 2 when full, so the size leaps from about 0.32 to 0.4 up
    // to 0.64 to 0.8, flicker included.
    const float strength = isFull ? 2 : charge;
    object().setLocalScale(Vec3(size * strength * (steady + chance().range(0.0f, flicker))));
    lightSource->intensity = isFull ? 1 : 0.2f;
    for (MeshRenderer& one : living(mRend)) one.properties.set("_Glow", isFull ? 3.0f : 1.0f);
}

void FireArrow::FullyCharged(std::string_view soundId) {
    // Keeps the particle systems from being started again by a second call.
    if (fullyCharged) return;
    ArrowBullet::FullyCharged(soundId);
    for (ParticleSystem* one : object().getAllInChildren<ParticleSystem>()) one->play();
}

// --- In flight

void FireArrow::SetMaster(ArrowFireBlast* m) { master = m; }

void FireArrow::Shoot(Vec3 dir, float power) {
    constexpr float untilCaught = 0.1f;
    // The direction as thrown, before homing. rehome() searches around it, so the ball keeps to
    // the general way of the throw however often it turns.
    originalShootVector = dir;
    ArrowBullet::Shoot(dir, power);
    // The ball starts within catching distance, so without this delay it would be caught at once.
    shotTimer = untilCaught;
    currentRoom = GameRoom::currentRoom;
    object().setPosition(findStart());
    maintainElevation();
}

/// Past the thrower, but not through a wall that he stands at.
Vec3 FireArrow::findStart() const {
    const Vec3 ahead = object().position() + shootVector;
    if (!master) return ahead;
    const Vec3 thrower = master->object().position() + axis::up, way = ahead - thrower;
    // Looks from a unit above the thrower to the planned start. If something solid lies between,
    // the ball starts at the thrower's side of it.
    return findSolid(thrower, way, glm::length(way)) ? thrower : ahead;
}

/// Level until the ground ends from which it was thrown.
Vec3 FireArrow::sinkTo(Vec3 place) {
    constexpr float above = 0.9f;  // it also burns what is below it
    // Remembered for dive(), while the direction returned has no height, so the ball first flies
    // level.
    below = place + axis::up * above;
    return unit(flat(place - object().position()));
}

void FireArrow::dive() {
    constexpr float past = 0.5f;  // the edge
    const Vec3 here = object().position();
    // Looks for ground half a unit behind the ball, so that the ball itself has cleared the edge
    // before it turns down.
    if (!below || findSolid(here - shootVector * past, -axis::up, radius)) return;
    const Vec3 way = *below - here;
    // Turns only if the target is lower and still ahead. It calls the base's sinkTo(), because the
    // override would store the target again and return a level direction.
    if (way.y < 0 && dot(way, shootVector) > 0) shootVector = ArrowBullet::sinkTo(*below);
    // Cleared even if the ball didn't turn: there is one chance to dive, at the first edge.
    below = std::nullopt;
}

void FireArrow::onStep() {
    if (alive) {
        dive();
        setFlight(shootVector * speed);
    }
    ArrowBullet::onStep();
    // Ends the time in which destroySelf() lets the ball pass the enemy it last hurt.
    if (countDown(lastDamagedTimer, Clock::stepTime)) lastDamaged = nullptr;
    // Settled anew each step; the renewal of the flight above uses the answer from the step
    // before.
    alive = body && master && speed >= slowest;
    if (alive) sweep();
}

void FireArrow::onFrame() {
    ArrowBullet::onFrame();
    // Without a body the ball is still in the hand, and nothing below applies.
    if (!body) return growInHand();
    stretch();
    countDown(shotTimer, Clock::frameTime());
    if (isCaught())
        comeBack();
    else if (currentRoom != GameRoom::currentRoom)
        DestroyThis();
}

// At full speed the length is 1.5 + 1 = 2.5, at half speed 1.75, and it nears 1 as the ball slows.
void FireArrow::stretch() { object().setLocalScale({1, 1, maxScale * speed / shootSpeed + 1}); }

bool FireArrow::isCaught() const {
    constexpr float reach = 2;
    return shotTimer <= 0 && master &&
           distance(object().position(), master->object().position()) < reach;
}

void FireArrow::comeBack() {
    for (ParticleSystem* one : object().getAllInChildren<ParticleSystem>()) leaveBehind(*one);
    object().destroy();
    // Needs a master, which isCaught() has checked just before.
    master->Returned();
}

// --- Through enemies and lamps

bool FireArrow::canHit(const Damageable& target) const {
    return (!target.IsInvul() || ignoreInvul) && target.CanGetHitByDamageType(damageType);
}

bool FireArrow::hasHit(const Damageable& target) const {
    return lastDamaged == &target ||
           std::find(dmgHomedList.begin(), dmgHomedList.end(), &target) != dmgHomedList.end();
}

bool FireArrow::isBehindWall(const physics::Hit& hit) const {
    // Without Globals there are no solid layers to ask for, so nothing counts as a wall.
    if (!Globals::instance) return false;
    const Vec3 from = object().position();
    const Vec3 way = hit.collider->closestPoint(from) - from;
    const auto wall = physics::ray(from, way, glm::length(way), Globals::instance->solidLayers,
                                   physics::Triggers::ignore);
    // The ray may meet the struck collider itself, if that is solid; only another one in front of
    // it hides it.
    return wall && wall->collider != hit.collider;
}

void FireArrow::sweep() {
    constexpr float reach = 1;
    std::array<physics::Hit, 32> hits;
    const std::size_t count = physics::sphereSweep(object().position(), reach, shootVector,
                                                   speed * Clock::stepTime, hits, enemyLayer);
    // Stop() dooms the ball in mid-loop, and the remaining hits must then be left alone.
    for (std::size_t i = 0; i < count && !object().isDoomed(); ++i) {
        if (!hits[i].collider) continue;
        const SceneObject& struck = hits[i].collider->object();
        FireLamp* lamp = struck.get<FireLamp>();
        Damageable* target = struck.get<Damageable>();
        // The sweeps of successive steps can meet the same things again. This keeps an enemy from
        // being hurt twice and the last lamp from being lit over and over.
        if ((lamp && lamp == theLamp) || (target && hasHit(*target))) continue;
        if (isBehindWall(hits[i])) continue;
        logTrace("COL_CAST: ", struck.name);
        if (target && canHit(*target)) hit(*target, hits[i].point);
        if (lamp) light(*lamp);
        // Asked even of a target that couldn't be hurt: one that swallows fire ends the flight.
        if (target && target->Swallow(DamageType::Fire, shootVector)) Stop();
    }
}

void FireArrow::hit(Damageable& target, Vec3 point) {
    constexpr float restTime = 1;
    EnchantController* enchants = EnchantController::instance.get();
    const float value = enchants ? enchants->ArrowDamageModifier(damage) : damage;
    // A ball without damage neither draws the slash nor turns to another enemy, but the hit is
    // still recorded.
    if (damage > 0) {
        spawnSlashLine(point);
        rehome(target);
    }
    applyDamage(target, point - shootVector, point, value, poiseDamage, damageType);
    dmgHomedList.push_back(&target);
    createSpark(object().position(), -shootVector, false);
    soundHit("Enemy", arrowHitSoundId);
    // The ability gets the plain damage, not the value that the enchantments have already
    // modified.
    if (enchants) enchants->ActiveAbility(target, damage);
    lastDamaged = &target;
    lastDamagedTimer = restTime;
}

/// On to the next one.
void FireArrow::rehome(const Damageable& ignore) {
    constexpr float reach = 20, past = 2.5f;
    logInfo("Homed rehome");
    // Flattened, so the ball stays level, with the enemy just hit left out of the search.
    shootVector = unit(flat(GameTools::GetHomingVector(
        this, originalShootVector, homingLayers, homingAngle, reach, damageType, past, &ignore)));
    setFlight(shootVector * speed);
    logInfo("REHOMED: ", shootVector * speed);
}

void FireArrow::light(FireLamp& lamp) {
    // Moves the ball to a unit above the lamp and one step's flight ahead in its direction.
    object().setPosition(lamp.object().position() + axis::up + shootVector * Clock::stepTime);
    theLamp = &lamp;
    lamp.TurnOn(false);
    soundHit("Wall", arrowHitSoundId);
}

// --- The end

void FireArrow::destroySelf(const Collision& collision) {  // instead of ArrowBullet's
    const ContactPoint& contact = collision.contacts.front();
    deathContactPoint = contact.point;
    const Damageable* target = Damageable::of(&collision.other);
    // An enemy just hurt may be invulnerable now, so canHit() alone would end the flight on it.
    // Being lastDamaged lets the ball pass.
    const bool isSweeps = (target && (target == lastDamaged || canHit(*target))) ||
                          collision.object().get<FireLamp>();
    if (isSweeps) return flyOn();
    logInfo("Collision: ", collision.object().name, " at pos: ", contact.point);
    // A ball that barely touches something ends without spark, shake, sound or enchantment.
    if (glm::length(collision.relativeVelocity) > slowest) {
        if (EnchantController::instance)
            EnchantController::instance->ActiveArrowAbility(object().position(), shootVector);
        createSpark(object().position(), shootVector, false);
        ScreenShake::ShakeXY(6, 6, 8, 0);
        soundHit("Wall", arrowHitSoundId);
    }
    Stop();
}

void FireArrow::Stop() {
    ArrowBullet::Stop();
    // The particles are detached first, since they would otherwise go with the object.
    leaveBehind(*particles);
    object().destroy();
}

void FireArrow::DestroyThis() {
    createSpark(object().position(), axis::up, false);
    object().destroy();
}
