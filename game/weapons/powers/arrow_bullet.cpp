/*
 * Takes an arrow from the hand to its end. While it is held, the charge calls set its colour, glow
 * and pulsing rings; Shoot then bends the aim towards a target and hands the flight to Bullet. In
 * each step it turns along its way and, if it is the player's, looks for targets that physics
 * wouldn't report. destroySelf settles what a contact means: flying on, a strike or a wall. Unless
 * it flies on, endFlight notes the place and destroys the object, and onDestroy may then strike
 * enemies close to that place.
 */
#include "game/weapons/powers/arrow_bullet.h"

#include <array>

#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/bumper.h"
#include "game/actors/burn_debuff.h"
#include "game/actors/game_tools.h"
#include "game/actors/strike.h"
#include "game/core/globals.h"
#include "game/core/scripts/switching.h"
#include "game/core/solids.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/fire_lamp.h"
#include "game/rooms/game_room.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory.h"
#include "game/weapons/powers/low_target.h"
#include "game/weapons/weapon_switcher.h"

COMPONENT(ArrowBullet, Bullet,
          FIELDS(homingAngle, homingLayers, ignoreInvul, stretch, arrowHitSoundId, pulse, pulseMin,
                 arrowRenderer, fireParticles, slashLinePrefab))

namespace {

constexpr float homingDistance = 50;
const ValueName colorName = "_Color", glowName = "_Glow", emissionName = "_EmissionColor";

/// A vine, a lamp on its chain: whoever walks there isn't held up. A blow hits them all the same.
bool isSoft(const Collider& collider) {
    // A single solid collider on the object is enough to make it not soft, since physics then
    // reports the contact itself.
    return Damageable::of(&collider) &&
           std::ranges::all_of(collider.object().getAll<Collider>(),
                               [](const Collider* one) { return one->isTrigger; });
}

}  // namespace

// --- In the hand

void ArrowBullet::SetPowerCharge(float value) {
    if (mesh) {
        mesh->properties.set(colorName, color);
        mesh->properties.set(glowName, getGlowAmount(value));
    }
    if (!lightSource) return;
    lightSource->setEnabled(true);
    lightSource->intensity = value;
    lightSource->colour = color;
}

float ArrowBullet::getGlowAmount(float value) const {
    constexpr float least = 0.2f;
    // The glow is strongest in the middle: a charge of 0.1 gives 1, 0.5 gives 4 and a full one
    // gives 2.
    return value >= 1 ? 2 : value >= least ? 4 : 1;
}

void ArrowBullet::SetColor(Colour c) {
    color = c;
    if (mesh) mesh->properties.set(colorName, c);
    if (lightSource) lightSource->colour = c;
}

void ArrowBullet::SetAllRenderersColor(Colour c) {
    for (Drawable* one : object().getAllInChildren<Drawable>()) one->properties.set(colorName, c);
}

void ArrowBullet::MinCharged() {
    // The exchange lets only the first call through, so the ring isn't switched on again once it
    // has faded.
    if (!std::exchange(minCharged, true) && pulseMin) pulseMin->object().setOn(true);
}

void ArrowBullet::FullyCharged(std::string_view soundId) {
    constexpr float glow = 3;
    if (std::exchange(fullyCharged, true)) return;
    if (!soundId.empty()) SoundEngine::Event(soundId, &object());
    if (mesh) mesh->properties.set(emissionName, color * glow);
    startPulse();
}

void ArrowBullet::FullySecondaryCharged(std::string_view soundId) {
    constexpr float glow = 10;
    pulseModifier = 2;
    // Unlike the two stages before, this has no guard against repetition: each call doubles the
    // damage again, so it must come once per arrow.
    damage *= 2;
    if (!soundId.empty()) SoundEngine::Event(soundId, &object());
    if (arrowRenderer) arrowRenderer->properties.set("_GlowMulti", glow);
    startPulse();
}

void ArrowBullet::startPulse() {
    pulseTween = 0;
    if (pulse) pulse->object().setOn(true);
}

void ArrowBullet::onFrame() { animatePulses(); }

void ArrowBullet::animatePulses() {
    constexpr float speed = 4;  // a second
    // Colour and opacity fall to nothing as the tween goes from 0 to 1. At 1 the ring is switched
    // off, which also ends its animation, as only rings that are on are advanced.
    const auto fade = [this](MeshRenderer& ring, float tween, float glow) {
        ring.properties.set(emissionName, color * ((1 - tween) * glow));
        ring.properties.set(colorName, color.withAlpha(1 - tween));
        if (tween >= 1) ring.object().setOn(false);
    };
    if (pulse && pulse->object().isOn()) {
        constexpr float glow = 4, back = 0.4f;
        pulseTween += speed * Clock::frameTime() / pulseModifier;
        fade(*pulse, pulseTween, glow);
        // A larger modifier makes the ring slower and wider. At 2 the tween gains 2 a second, so
        // it lasts half a second, and the growth reaches 2, for a final scale of 2.5 by 1.5.
        const float growth = pulseTween * pulseModifier;
        pulse->object().setLocalScale({growth + 0.5f, growth * 0.5f + 0.5f, 1});
        const Vec3 middle = mesh ? mesh->object().localPosition() : Vec3(0);
        pulse->object().setLocalPosition(middle - axis::forward * back * growth);
    }
    if (pulseMin && pulseMin->object().isOn()) {
        constexpr float glow = 2;
        pulseTween2 += speed * Clock::frameTime();
        fade(*pulseMin, pulseTween2, glow);
    }
}

// --- The shot

void ArrowBullet::Shoot(Vec3 dir, float power) {
    // Comes before the flight begins, so that the arrow can touch things even if its colliders
    // were off in the hand.
    for (Collider* collider : object().getAllInChildren<Collider>()) collider->setEnabled(true);
    Bullet::Shoot(homing(dir), power);
    object().setLocalScale({1, 1, stretch});
    face();
}

void ArrowBullet::onStep() {
    Bullet::onStep();
    if (alive) face();
    if (alive && isFromPlayer) hitWhatIsSoft();
}

/// Physics tells a shot only of solid things.
void ArrowBullet::hitWhatIsSoft() {
    constexpr float thickness = 0.2f;
    static const LayerMask enemies = LayerMask::of({"Enemy"});
    if (!body) return;
    // Covers just the stretch that the arrow flies in one step, so that it doesn't skip a thin
    // target between two positions.
    const Vec3 here = object().position(), way = body->velocity() * Clock::stepTime;
    std::array<physics::Hit, 8> hits;
    const std::size_t count =
        physics::sphereSweep(here, thickness, way, length(way), hits, enemies);
    for (const physics::Hit& hit : std::span(hits.data(), count)) {
        const Vec3 there = hit.point - here;
        // Solid targets are left to physics, or they would be struck twice. Invulnerable ones, and
        // those with something solid in between, are passed over.
        if (!isSoft(*hit.collider) || Damageable::of(hit.collider.get())->IsInvul() ||
            findSolid(here, there, length(there)))
            continue;
        const ContactPoint contact{hit.point, hit.normal};
        // Makes up a collision, so that a soft target goes the same way as a solid one. The return
        // leaves it at one target a step.
        return onCollisionEnter({.own = *object().get<Collider>(),
                                 .other = *hit.collider,
                                 .otherBody = hit.collider->body(),
                                 .contacts = {&contact, 1},
                                 .relativeVelocity = body->velocity()});
    }
}

void ArrowBullet::face() {
    // Looks against the flight, and only in the plane, so an arrow that sinks stays level. Without
    // any horizontal speed it keeps its last rotation, as there is no direction to take.
    if (body && flat(body->velocity()) != Vec3(0))
        object().setRotation(lookAlong(-flat(body->velocity())));
}

Vec3 ArrowBullet::homing(Vec3 dir) {
    // A lamp comes before any enemy, but only if the arrow would arrive there burning and so could
    // light it.
    if (const auto lamp = GetHomingLanternPosition(dir)) {
        const Vec3 way = unit(*lamp - object().position());
        if (willBeOnFire(way)) return way;
    }
    return isFromPlayer ? findWay(dir) : getHomingVector(dir, homingDistance);
}

// Tries the choices in order: a low enemy ahead that is nearer than anything level, then the level
// search, then any low target ahead, then a low enemy to the side. If none fits, the arrow keeps
// the level way.
Vec3 ArrowBullet::findWay(Vec3 dir) {
    const auto ahead = findLowTarget(*this, dir, homingDistance);
    const bool isEnemy = ahead && ahead->target->homingTarget;
    // With a low enemy at 8 and a level target at 12 the arrow sinks; with the level target at 5
    // it goes on to the level search.
    if (isEnemy && distance(object().position(), ahead->place) < levelReach(dir))
        return sinkTo(ahead->place);
    const Vec3 way = getHomingVector(dir, homingDistance);
    // levelReach gives the full distance when it finds nothing worth hitting, so anything less
    // means that this way has a target.
    if (levelReach(flat(way)) < homingDistance) return way;
    if (ahead) return sinkTo(ahead->place);
    const auto beside = findLowEnemyBeside(*this, dir, homingAngle, homingDistance);
    if (!beside) return way;
    beside->target->IsBeingHomedOn(this);
    return sinkTo(beside->place);
}

Vec3 ArrowBullet::getHomingVector(Vec3 input, float maxDist) {
    constexpr float least = 0.1f;
    // An angle of 0.1 or less switches the search off.
    if (homingAngle <= least || isAimedAtSomebody(input, maxDist)) return input;
    return GameTools::GetHomingVector(this, input, homingLayers, homingAngle, maxDist, damageType,
                                      0, nullptr);
}

/// Then the search, which looks only to both sides, must not lead it away.
bool ArrowBullet::isAimedAtSomebody(Vec3 dir, float maxDist) const {
    const auto hit = physics::ray(object().position(), dir, maxDist, homingLayers);
    const Damageable* target = hit ? Damageable::of(hit->collider.get()) : nullptr;
    // Only the first thing on the ray counts, so a wall in front of an enemy makes this false.
    return target && target->IsAlive() && target->homingTarget &&
           target->CanGetHitByDamageType(damageType);
}

float ArrowBullet::levelReach(Vec3 way) const {
    std::array<physics::Hit, 16> hits;
    const std::size_t count =
        physics::rayAll(object().position(), way, homingDistance, hits, homingLayers);
    for (const physics::Hit& hit : std::span(hits.data(), count)) {
        // Triggers that aren't soft don't stop an arrow. The first other hit decides, which relies
        // on the hits being sorted from near to far; a wall there gives the full distance, just as
        // empty space does.
        if (hit.collider->isTrigger && !isSoft(*hit.collider)) continue;
        const SceneObject& met = hit.collider->object();
        const Damageable* target = met.get<Damageable>();
        const bool isMeant =
            (target && !target->IsInvul()) || met.get<FireLamp>() || met.get<Bumper>();
        return isMeant ? hit.distance : homingDistance;
    }
    return homingDistance;
}

Vec3 ArrowBullet::sinkTo(Vec3 place) {
    // Remembers the height for maintainElevation, which ends the descent there.
    sinksTo = place.y;
    return unit(place - object().position());
}

void ArrowBullet::maintainElevation() {
    const Vec3 velocity = body ? body->velocity() : Vec3(0);
    const float toSink = sinksTo ? object().position().y - *sinksTo : 0;
    // Limits the fall so that one step can't carry it below the target's height: with 0.1 left and
    // a step of 0.02 seconds, it falls by 5 a second at most.
    if (toSink > 0 && velocity.y < 0)
        return body->setVelocity(
            {velocity.x, std::max(velocity.y, -toSink / Clock::stepTime), velocity.z});
    // Once the height is reached, or the arrow isn't falling, the target height is forgotten and
    // the base keeps the elevation from then on.
    sinksTo = std::nullopt;
    Bullet::maintainElevation();
}

/// An unlit lamp beside the aim.
std::optional<Vec3> ArrowBullet::GetHomingLanternPosition(Vec3 dir) const {
    constexpr int raysPerSide = 8;
    std::array<physics::Hit, 32> hits;
    for (int k = 1; k <= raysPerSide; ++k)
        for (const float side : {-1.0f, 1.0f}) {
            // Fans out from the aim, so the lamp at the smallest angle wins. With a homing angle
            // of 40 the rays lie at 5 degrees to either side, then 10, and so on to 40.
            const Vec3 way = turnAbout(axis::up, side * float(k) * homingAngle / raysPerSide) * dir;
            const std::size_t count =
                physics::rayAll(object().position(), way, homingDistance, hits, homingLayers);
            for (std::size_t i = 0; i < count; ++i) {
                const FireLamp* lamp = hits[i].collider->object().get<FireLamp>();
                if (lamp && !lamp->IsOn()) return lamp->object().position();
            }
        }
    return std::nullopt;
}

/// It burns, or flies through fire first.
bool ArrowBullet::willBeOnFire(Vec3 dir) const {
    if (onFire) return true;
    const auto hit = physics::ray(object().position(), dir, homingDistance, homingLayers);
    const FireLamp* lamp = hit ? hit->collider->object().get<FireLamp>() : nullptr;
    // Only a lit lamp that is the first thing on the way counts.
    return lamp && lamp->IsOn();
}

void ArrowBullet::setOnFire() {
    constexpr float burningSpeed = 60;
    if (onFire) return;
    Bullet::setOnFire();
    SoundEngine::Event("ArrowLit", &object());
    if (fireParticles) fireParticles->play();
    // The stored speeds are raised along with the velocity, so that later steps work with the same
    // value. The direction stays.
    shootSpeed = speed = burningSpeed;
    if (body) body->setVelocity(unit(body->velocity()) * burningSpeed);
}

void ArrowBullet::Stop() {
    if (body) body->setVelocity(Vec3(0));
}

// --- What it touches

/// Charms are for his own shots.
EnchantController* ArrowBullet::enchants() const {
    return isFromPlayer ? EnchantController::instance.get() : nullptr;
}

void ArrowBullet::destroySelf(const Collision& collision) {
    // Contacts that arrive after the arrow is spent change nothing.
    if (!alive) return;
    // Must come before any spark: a bomb finds out here whether it was swallowed.
    checkSpecialCollision(collision);
    const Vec3 contact = collision.contacts.front().point;
    Damageable* target = Damageable::of(&collision.other);
    // An invulnerable target doesn't stop the arrow, unless this arrow is set to ignore that
    // state.
    if (target && target->IsInvul() && !ignoreInvul) return flyOn();
    if (collision.object().tag == "Shield" || (target && isShielded(contact))) {
        // Once it is cleared, applyDamage refuses and onDestroy leaves out its last search.
        alive = false;  // it reaches nobody behind
        hitWall(collision);
    } else if (!target) {
        hitWall(collision);
    } else if (strike(*target, contact)) {
        createSpark(contact, -shootVector, false);
        soundHit("Enemy", arrowHitSoundId);
        if (enchants()) {
            enchants()->ActiveAbility(*target, damage);
            enchants()->ActiveArrowAbility(object().position(), shootVector);
        }
    } else if (!target->canPotentiallyDodge) {
        hitWall(collision);
    } else if (handleWeirdCollision(collision)) {
        return;
    }
    endFlight(contact);
}

bool ArrowBullet::isShielded(Vec3 contact) const {
    std::array<physics::Hit, 16> hits;
    // Starts one shootVector behind the arrow, so that a shield it has already entered or passed
    // is still found.
    const Vec3 from = object().position() - shootVector, way = contact - from;
    const std::size_t count = physics::rayAll(from, way, glm::length(way), hits);
    return std::any_of(hits.begin(), hits.begin() + count, [](const physics::Hit& hit) {
        return hit.collider->object().tag == "Shield";
    });
}

bool ArrowBullet::strike(Damageable& target, Vec3 contact) {
    const float value = enchants() ? enchants()->ArrowDamageModifier(damage) : damage;
    const DamageType type = enchants() ? enchants()->GetArrowDamageType(damageType) : damageType;
    // Noted even if the damage is refused, so that the search at the end doesn't try this target
    // again.
    struck = &target;
    const auto hits = [&](DamageType kind) {
        return applyDamage(target, contact - shootVector, contact, value, poiseDamage, kind);
    };
    // A thing that withstands what a charm has made of the arrow is still struck by the arrow itself.
    const bool staysArrow = type != damageType && !target.FeelsElements();
    // The second try runs only after the first was refused, so nobody takes the damage twice. A
    // target that feels elements gets just the one try.
    if (!hits(type) && (!staysArrow || !hits(damageType))) return false;
    spawnSlashLine(contact);
    return true;
}

bool ArrowBullet::applyDamage(Damageable& dmg, Vec3 p1, Vec3 p2, float damageValue,
                              float poiseDamageValue, DamageType t) {
    if (!alive || damage <= 0) return false;
    damageValue *= Inventory::GetMagicDamageModifier();
    // Either the arrow itself is alight, or it does fire damage and the "fire" upgrade is there.
    const bool burns = onFire || (t == DamageType::Fire && WeaponSwitcher::instance &&
                                  WeaponSwitcher::instance->IsUpgraded("fire"));
    // The player is never set alight: even a burning arrow reaches him as an ordinary hit of the
    // given type.
    if (!burns || dmg.object().tag == "Player")
        return Bullet::applyDamage(dmg, p1, p2, damageValue, poiseDamageValue, t);
    if (!dmg.ReceiveDamage({.damage = damageValue,
                            .poise = poiseDamageValue,
                            .from = p1,
                            .at = p2,
                            .type = DamageType::Fire}))
        return false;
    // Asked after the damage, so that only a survivor catches fire.
    if (dmg.IsAlive())
        BurnDebuff::SetOnFire(dmg,
                              Globals::instance ? Globals::instance->GetBurnDebuff(0) : nullptr);
    return true;
}

bool ArrowBullet::handleWeirdCollision(const Collision&) {
    flyOn();
    // Moves it past the one who evaded, so that it doesn't meet the same collider again at once.
    // True tells destroySelf not to end the flight.
    object().setPosition(object().position() + shootVector);
    return true;
}

void ArrowBullet::hitWall(const Collision& collision) {
    const ContactPoint& contact = collision.contacts.front();
    if (enchants()) enchants()->ActiveArrowAbility(object().position(), shootVector);
    // The spark sits slightly in front of the surface, a tenth of shootVector back.
    createSpark(contact.point - shootVector * 0.1f, contact.normal, true);
    ScreenShake::ShakeXY(6, 6, 8, 0);
    soundHit("Wall", arrowHitSoundId);
}

void ArrowBullet::spawnSlashLine(Vec3 impactPos) {
    spawn(slashLinePrefab, impactPos, object().rotation());
}

// --- The end

void ArrowBullet::endFlight(Vec3 contact) {
    // The place and the flag have to be set before the object is destroyed, since onDestroy reads
    // both.
    deathContactPoint = contact;
    hasLanded = true;
    deleteObject();
    if (particles) particles->stop();
    if (lightSource) lightSource->setEnabled(false);
    for (MeshRenderer& ring : living({pulse, pulseMin})) ring.object().setOn(false);
}

void ArrowBullet::deleteObject() {
    // The flames are detached first; as a child of the arrow they would vanish with it.
    if (onFire && fireParticles) leaveBehind(*fireParticles);
    object().destroy();
}

void ArrowBullet::leaveBehind(ParticleSystem& flames) {
    constexpr float untilBurntDown = 2;  // seconds
    SceneObject& remains = flames.object();
    // Flames on the arrow's own object can't be left behind, because that object is about to be
    // destroyed.
    if (&remains == &object()) return;
    remains.setParent(GameRoom::GetCurrentContents());
    flames.stop();
    auto* gone = remains.get<TimedDelete>();
    // A timer that is already there keeps its own duration; only a new one gets the two seconds.
    if (!gone)
        gone = &remains.add<TimedDelete>([](TimedDelete& one) { one.timer = untilBurntDown; });
    gone->setEnabled(true);
}

void ArrowBullet::onDestroy() {
    // An arrow that is removed without having landed hurts nobody, nor does one that a shield has
    // stopped.
    if (alive && hasLanded) checkCollisionsOnDestroy();
}

void ArrowBullet::checkCollisionsOnDestroy() {
    constexpr float reach = 0.5f, length = 0.1f;
    static const LayerMask enemies = LayerMask::of({"Enemy"});
    if (!Globals::instance) return;
    // Leaves out the target already struck, anything not on the enemy layer and the invulnerable.
    // The others take the arrow's own damage and type, without the charms that strike applies.
    for (const Strike::Target& one : Strike(deathContactPoint, reach, object().forward(), length,
                                            Globals::instance->enemyLayers))
        if (one.struck != struck && enemies.has(one->object().layer()) && !one->IsInvul())
            applyDamage(*one.struck, one.hit.point - shootVector, one.hit.point, damage,
                        poiseDamage, damageType);
}
