/*
 * Runs a melee swing from the input to the damage. Attack() checks stamina and lock, then starts
 * the animation and the timer; onStep() carries the player along slashVector until the timer ends
 * and finishSlash() clears up. The hit tests don't depend on that timer: they sweep a sphere and
 * pass what they find to hitSomething(), which deals the damage and gathers the struck in
 * struckNow. unleashEnchants() empties that list at the end of a test. The flags that
 * beginHitTest() resets are shared by all the tests.
 */
#include "game/weapons/melee/weapon.h"

#include <array>

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/damageable_character.h"
#include "game/actors/damageable_grass.h"
#include "game/actors/damageable_variants.h"
#include "game/actors/hit_back_projectile.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player/input_lock.h"
#include "game/actors/player/player_animation.h"
#include "game/actors/player_global.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/enchants/enchant.h"
#include "game/weapons/inventory.h"
#include "game/weapons/melee/slash_ring.h"
#include "game/weapons/melee/weapon_attack_references.h"
#include "game/weapons/melee/weapon_control.h"
#include "game/weapons/powers/ui_arrow_charge_bar.h"

COMPONENT(_Weapon, BufferableInput,
          FIELDS(debugId, baseDamage, poiseDamage, slashPower, slashTime, slashSpeedTween,
                 slashPrefab, slashLinePrefab, sparkPrefab, swordSlash, slashRadius, stamina,
                 switchDirectionsOnSwing, color, weaponType, biggerScale, rollSlash, attackName,
                 damageType, minSlashRot, maxSlashRot))

void _Weapon::Initialise(WeaponControl& wc) {
    control = &wc;
    playerControl = wc.object().get<CharacterMovementControl>();
    inputLock = wc.object().get<InputLock>();
    animationControl = wc.playerVisuals->getInChildren<PlayerAnimation>();
    animRoot = animationControl->object().get<Animator>();
    attackReference = object().getInParents<WeaponAttackReferences>();
    weaponEnchant = object().getInChildren<_Enchant>();
    // Emptied first, so that a second call doesn't list the lights twice.
    lightSource.clear();
    for (Light* light : object().getAllInChildren<Light>()) lightSource.push_back(light);
    // An umbrella leaves the animator's type as it is until it attacks.
    if (weaponType != WeaponType::Umbrella) animRoot->setInt("weapon_type", int(weaponType));
}

SceneObject* _Weapon::player() const { return &control->object(); }

void _Weapon::setBool(std::string_view parameter, bool value) {
    animRoot->setBool(parameter, value);
}

void _Weapon::setFloat(std::string_view parameter, float value) {
    animRoot->setFloat(parameter, value);
}

// --- The swing

bool _Weapon::Attack(bool bypassInputLock, bool) {
    constexpr float finisher = 0.9f;
    constexpr float lockEndsEarlier = 0.1f;  // than the swing
    // Any rest of stamina is enough, even if the swing costs more than is left.
    if (control->stamina <= 0) return false;
    if (!bypassInputLock && inputLock->Locked(this)) return false;

    setNoCharge();
    if (rollSlash) setFloat("roll_slash", 1);
    animRoot->setInt("weapon_type", int(weaponType));
    setSlashActive();
    control->UseStamina(stamina);
    // When the cost has used up the stamina, the swing runs at 0.9 of its speed. VisualSlash()
    // also knows the last swing by this value.
    timeModifier = control->stamina > 0 ? 1 : finisher;
    startPlayerAnimation();

    const float length = slashTime * Inventory::GetDexterityModifier() * extraSlashPower;
    // The timer runs at timeModifier's pace, so the division gives real seconds: a length of 0.45
    // at 0.9 lasts 0.5 seconds and locks for 0.4.
    inputLock->Lock(length / timeModifier - lockEndsEarlier);
    clearBuffer();
    updateDirectionVector();
    slashTimer = length;
    // Spent on the length above, where 1.25 stretches a swing of 0.4 seconds to 0.5. The next
    // attack is a common one again.
    extraSlashPower = 1;
    attacking = didAttack = true;
    return true;
}

void _Weapon::setNoCharge() { setBool("chargeattack", false); }

void _Weapon::setSlashActive() {
    constexpr int steps = 5;
    // Counted down once per onStep(); a held charge sets it anew in each step and so keeps it up.
    slashActive = steps;
}

void _Weapon::startPlayerAnimation() {
    setBool("full_charge", false);
    animationControl->Slash(control->slashDirection);
}

void _Weapon::updateDirectionVector() {
    constexpr float reach = 1.2f;
    const Vec3 input = playerControl->GetInputVector();
    // Without a direction the vector of an earlier swing stays, with its length, and the player
    // isn't turned.
    if (input == Vec3(0)) return;
    // getSlashPower() is virtual: charged weapons shorten the lunge here when the charge is small.
    slashVector = unit(input) * reach * getSlashPower();
    playerControl->UpdateRotation(1, input, 180);
}

void _Weapon::onStep() {
    // Attack() clears the buffer only once it has started, so a refused attack is tried again in
    // the next step as long as it stays buffered. Coming first, it gets its first bit of motion in
    // this same step.
    if (buffered) Attack(false, true);
    if (checkBulletDeflections) checkBulletHits();
    if (slashTimer > 0) swing();
    if (slashActive > 0) --slashActive;
}

void _Weapon::swing() {
    control->AttackInProgress();
    const bool isOver = countDown(slashTimer, Clock::stepTime * timeModifier);
    if (isOver) finishSlash(false);
    playerControl->SetCanLimitVelocity(isOver);
    // Also runs in the step that ends the swing. The timer is 0 by then, so the curve is read at
    // its end.
    lunge();
}

/// It carries nobody over an edge, nor past whom he strikes.
void _Weapon::lunge() {
    constexpr float fasterPerLevel = 0.3f;
    if (PlayerGlobal::instance->InputPaused()) return;
    const GroundSensor* sensor = playerControl->groundSensor.get();
    // Asked along the lunge, not along the player's view, since the two can differ when there was
    // no input.
    if (sensor && sensor->IsAtEdge(slashVector)) return playerControl->SetVelocity(Vec3(0));
    // The timer starts at the length that dexterity has shortened, but is measured against the
    // full slashTime. With a factor of 0.8 progress begins at 0.2.
    const float progress = 1 - slashTimer / slashTime;
    const float share = extraSlashPower > 1 ? 1 - progress : slashSpeedTween(progress);
    const float dexterity = Inventory::GetDexterityLevel();
    // Dexterity shortens the time, and the higher speed makes up for lost ground: level 2 moves
    // him 1.6 times as fast.
    const Vec3 velocity = slashVector * share * timeModifier * (1 + fasterPerLevel * dexterity);
    // Without dexterity the sweep is spared altogether.
    const bool isHeld = dexterity > 0 && runsInto(velocity);
    playerControl->SetVelocity(isHeld ? Vec3(0) : velocity);
}

/// With dexterity he is so quick that he would slip past what he strikes before the blow lands. What lies
/// loose he pushes along.
bool _Weapon::runsInto(Vec3 velocity) const {
    constexpr float width = 0.4f, ahead = 0.3f;  // the cosine of 73 degrees
    constexpr int steps = 2;                     // his body follows a step later
    if (velocity == Vec3(0)) return false;
    const Vec3 from = object().position() + playerControl->GetCentrePoint(), way = unit(velocity);
    // At 10 units per second and steps of 0.02 seconds this looks 0.4 units ahead.
    const auto met = sweep(from, width, way, length(velocity) * steps * Clock::stepTime);
    return std::ranges::any_of(met, [&](const physics::Hit& hit) {
        const Damageable* target = targetOf(hit);
        const bool isLoose =
            hit.collider->body() && !hit.collider->object().get<DamageableCharacter>();
        // The angle lets him slide past whoever stands beside or behind him, though the sphere
        // touches them. The dead don't hold him either.
        return target && !isLoose && &target->object() != player() && target->IsAlive() &&
               dot(unit(flat(hit.collider->closestPoint(from) - from)), way) > ahead;
    });
}

void _Weapon::finishSlash(bool forceFinish) {
    checkBulletDeflections = didAttack = false;
    slashTimer = 0;
    extraSlashPower = 1;
    // If the references refuse, the animation runs on with its flags, while the timer and the
    // velocity limit are reset all the same. A forced finish doesn't ask.
    if (forceFinish || attackReference->CanFinishSlash()) {
        animationControl->EndSlash();
        setBool("chargeattack", false);
        setBool("full_charge", false);
    }
    playerControl->SetCanLimitVelocity(true);
    if (rollSlash) setFloat("roll_slash", 0);
}

void _Weapon::Cancel(bool forceCancel) {
    checkBulletDeflections = false;
    finishSlash(forceCancel);
}

// Starts nothing by itself: it prepares the extra for the Attack() that follows.
void _Weapon::ForceSlashInstant() { extraSlashPower = 1.25f; }

// --- What is seen and heard of it

void _Weapon::VisualSlash(bool playSound) {
    attacking = true;
    for (Light& light : living(lightSource)) light.colour = color;
    if (slashPrefab) {
        const Ref<SceneObject> made = spawn(slashPrefab, object().position(), object().rotation());
        // A new ring replaces the last one for each swing. Without a prefab the ring set by the
        // scene is used again.
        swordSlash = made->getInChildren<SlashRing>();
        const float range = Inventory::GetMeleeRangeModifier();
        made->setLocalScale({range, 1, range});
        if (swordSlash) {
            swordSlash->SetColor(color);
            // Allowed only for a ring just made. On one that is kept, the factor would multiply
            // with every swing.
            swordSlash->swingTime *= Inventory::GetDexterityModifier();
        }
    }
    const bool isLast = timeModifier < 1;
    if (swordSlash) {
        // Must come before Trigger(), which reads the side and then changes it for the next time.
        swordSlash->SetDirection(!control->slashDirection);
        swordSlash->Trigger(isLast ? biggerScale : 1);
    }
    if (!playSound) return;
    const bool isPlain = attackName == "SwordSwing";
    // Just the plain swing has a sound of its own for the last blow; other names are played as
    // they are.
    SoundEngine::Event(isLast && isPlain ? std::string_view("FinalSwordSwing") : attackName,
                       &object());
}

/// The ring stays with the player.
void _Weapon::onLateFrame() {
    SceneObject* ring = swordSlash ? swordSlash->object().parent() : nullptr;
    // Moves the ring's parent, the root of what was spawned. Its rotation stays that of the moment
    // of the swing, even if the player turns.
    if (ring) ring->setPosition(object().position());
}

void _Weapon::SetSlashDirection() { ForceSlashDirection(!control->slashDirection); }

void _Weapon::ForceSlashDirection(bool side) {
    if (swordSlash) swordSlash->SetDirection(side);
}

void _Weapon::SetColor(Colour c) {
    color = c;
    if (swordSlash) swordSlash->SetColor(c);
}

void _Weapon::SetHeavy(bool on) {
    animIsHeavy = on;
    setBool("heavy_weapon", on);
    setFloat("heavy_weapon_f", on ? 1 : 0);
}

void _Weapon::SetHolsterOverride(bool on) {
    holsterOverride = on;
    // animIsHeavy isn't touched, so taking the override back restores the heavy pose.
    const bool isCarried = animIsHeavy && !on;
    setBool("heavy_weapon", isCarried);
    setFloat("heavy_weapon_f", isCarried ? 1 : 0);
}

// --- What it hits

std::span<physics::Hit> _Weapon::sweep(Vec3 from, float radius, Vec3 way, float length) {
    // One buffer serves all weapons, so a result holds only until the next sweep, and whoever
    // deals damage in between must copy it. Anything beyond 64 hits is dropped.
    static std::array<physics::Hit, 64> hits;
    return std::span(hits).first(
        physics::sphereSweep(from, radius, way, length, hits, LayerMask::all()));
}

/// A sweep touches several at its start. By value: what is hit may strike back at once, with a hit test of
/// its own.
std::vector<physics::Hit> _Weapon::nearestFirst(std::span<physics::Hit> found) const {
    const Vec3 from = object().position() + playerControl->GetCentrePoint();
    std::vector<physics::Hit> hits(found.begin(), found.end());
    // Sorted by the nearest point of the collider, since the sweep's own distance can't order
    // those it touches at its start. Equal ones keep their order.
    std::ranges::stable_sort(hits, {}, [&](const physics::Hit& hit) {
        return distance(from, hit.collider->closestPoint(from));
    });
    return hits;
}

Damageable* _Weapon::targetOf(const physics::Hit& hit) {
    return hit.collider->object().get<Damageable>();
}

/// Grass has no health: whatever passes with an edge cuts it.
void _Weapon::mow(const physics::Hit& hit) const {
    const SceneObject& one = hit.collider->object();
    auto* grass = one.get<Slashable>() ? one.get<DamageableGrass>() : nullptr;
    if (grass) grass->ReceiveDamage(object().position(), hit.point, damageType, 1);
}

void _Weapon::beginHitTest() {
    // struckNow isn't among these, because unleashEnchants() has emptied it at the end of the test
    // before.
    hitAtLeastOne = sparkedThisFrame = playedHitSoundThisFrame = false;
    lastSingular = nullptr;
    addCharges = 0;
}

void _Weapon::checkCollisions() {
    beginHitTest();
    // The blow itself ends the watch for projectiles that CheckBulletCollisions() began.
    attacking = checkBulletDeflections = false;
    const float radius = slashRadius * Inventory::GetMeleeRangeModifier();
    const Vec3 from = object().position() + playerControl->GetCentrePoint();
    const Vec3 ahead = -object().forward();

    // The sphere starts one radius ahead, so it doesn't reach behind the player. With a radius of
    // 1.5 and no extra power its front gets 4 units far: twice the radius plus 1.
    const auto hits = nearestFirst(sweep(from + ahead * radius, radius, ahead, extraSlashPower));
    const auto shield = std::find_if(hits.begin(), hits.end(), [](const physics::Hit& hit) {
        return hit.collider->object().tag == "Shield";
    });
    // The nearest shield covers whatever the sweep meets later than it. Without one the limit is
    // endless.
    const float farthest = shield == hits.end() ? physics::endless : shield->distance;
    for (const physics::Hit& hit : hits) {
        // Before the tests below, so grass is cut behind a shield, too.
        mow(hit);
        Damageable* target = targetOf(hit);
        if (hit.distance > farthest || !target || &target->object() == player()) continue;
        if (!target->IsInvul() && target->CanHit(object().position(), damageType))
            hitInSight(from, *target, hit);
    }
    unleashEnchants();
    // One call per test, however many were struck; further single-hit targets count through
    // addCharges.
    if (hitAtLeastOne) addArrowCharge(1);
    // The sound flag is still down when nothing took damage, so the blade may have met a wall or a
    // shield.
    if (!playedHitSoundThisFrame) glanceOff(from, ahead);
}

/// Once all have felt the blade: it would spare whom lightning has struck first.
void _Weapon::unleashEnchants() {
    // Taken out before the loop, because an effect may lead to another hit test that fills
    // struckNow while this list is still being walked.
    const std::vector<Ref<Damageable>> all = std::exchange(struckNow, {});
    for (const Ref<Damageable>& one : all) {
        if (one) control->SuccessfulHit(*one, baseDamage);
        // Checked again, as the line above may have ended the target.
        if (one && weaponEnchant) weaponEnchant->ActiveAbility(*one, baseDamage);
    }
}

/// What can't be hurt answers, too.
void _Weapon::glanceOff(Vec3 from, Vec3 ahead) {
    constexpr float shake = 2;
    constexpr int shakeFrames = 3;
    if (!Globals::instance) return;
    const auto wall = physics::ray(from, ahead, slashRadius * 2, Globals::instance->solidLayers,
                                   physics::Triggers::ignore);
    // Uphill it is the ground, and people who can't be hurt aren't of stone, either.
    constexpr float steep = 0.5f;
    // A normal with y above 0.5 belongs to a surface tilted less than 60 degrees from level, which
    // counts as ground.
    if (!wall || targetOf(*wall) || wall->normal.y > steep ||
        wall->collider->object().getInChildren<SkinnedMeshRenderer>())
        return;
    const bool isShield = wall->collider->object().tag == "Shield";
    createSpark(wall->point);
    ScreenShake::ShakeXY(shake, shake, shakeFrames, 0);
    SoundEngine::Switch("SwordCollision", isShield ? "Shield" : "Stone");
    SoundEngine::Event("SwordHit");
}

void _Weapon::checkTip(const SceneObject* tip) {
    constexpr float reach = 0.1f;
    beginHitTest();
    if (!tip) return;
    // The sphere moves just 0.1 units, so in effect it is what touches the tip now.
    for (const physics::Hit& hit :
         nearestFirst(sweep(tip->position(), slashRadius, -object().forward(), reach))) {
        Damageable* target = targetOf(hit);
        if (target && &target->object() != player() && !target->IsInvul())
            hitSomething(tip->position(), *target, hit);
    }
    unleashEnchants();
}

/// A wall protects; a shield that can be hurt takes the blow.
void _Weapon::hitInSight(Vec3 from, Damageable& target, const physics::Hit& hit) {
    Vec3 to = target.object().position();
    // Levelled, so that a target's height doesn't tilt the line into the floor or over a low
    // shield.
    to.y = from.y;
    const float length = distance(from, to);
    const auto first = physics::ray(from, to - from, length, LayerMask::all());
    // Uphill the floor itself lies in the level line: then it counts whether his chest is in sight.
    const auto isBlocked = [&](Vec3 place) {
        return physics::ray(from, place - from, distance(from, place),
                            Globals::instance->solidLayers, physics::Triggers::ignore)
            .has_value();
    };
    const Vec3 chest = target.object().position() + playerControl->GetCentrePoint();
    // Both lines must be blocked. A slope may cut the level one while the chest is in plain view,
    // and then the blow counts.
    const bool isWallBetween = Globals::instance && isBlocked(to) && isBlocked(chest);
    const bool isShieldBetween = first && first->collider->object().tag == "Shield";
    if (!first || (!isShieldBetween && !isWallBetween)) return hitSomething(from, target, hit);
    // Whatever is in between takes the blow in the target's place if it can be hurt; otherwise the
    // blow is lost. If the ray met the target's own collider, there is nobody to pass it to.
    Damageable* between = first->collider == hit.collider ? nullptr : targetOf(*first);
    if (between) hitSomething(from, *between, *first);
}

void _Weapon::hitSomething(Vec3 origin, Damageable& target, const physics::Hit& hit) {
    if (&target.object() == player()) return logInfo("STOP HITTING YOURSELF");
    // The damage may destroy the target, so everything needed from it afterwards is read
    // beforehand, and the reference tells whether it is still there.
    const Ref<Damageable> struck = &target;
    const Vec3 place = hit.collider->closestPoint(origin);
    const bool isSingle = target.object().get<DamageSingle>();
    const bool sparks = target.ShouldSparkWhenHit(), isCut = target.spawnSlashEffects;
    SoundEngine::Switch("SwordCollision", target.soundHitType);
    // A refused blow leaves no trace: no spark, no shake, no enchant. The sound flag stays down,
    // too, so checkCollisions() may still let the blade glance off.
    if (!applyDamage(target, place)) return;
    hitAtLeastOne = struck && struck->ShouldRefuelArrowCharge();
    if (isSingle) {
        // The first single-hit target adds nothing. With three of them addCharges is 2, and
        // addArrowCharge() gives 3.
        if (lastSingular) ++addCharges;
        lastSingular = struck;
    }
    SoundEngine::Switch("SwordCollision", "Default", &object());
    // One spark and one sound per test are enough for a whole crowd, whereas the shake is asked
    // for with every target.
    if (sparks && !std::exchange(sparkedThisFrame, true)) createSpark(place);
    feelImpact();
    struckNow.push_back(struck);
    if (isCut) spawnSlashLine(place);
    if (!std::exchange(playedHitSoundThisFrame, true)) SoundEngine::Event("SwordHit");
}

bool _Weapon::applyDamage(Damageable& target, Vec3 impactPos) {
    attackReference->DidDamageWithWeapon();
    return target.ReceiveDamage({.damage = baseDamage * Inventory::GetMeleeDamageModifier(),
                                 .poise = poiseDamage,
                                 .from = object().position(),
                                 .at = impactPos,
                                 .type = damageType});
}

/// What is hit shakes the same for every weapon. A heavy one is felt as such.
void _Weapon::feelImpact() const {
    constexpr float shakePerPoise = 3, rumblePerPoise = 0.1f, strongest = 0.8f;
    constexpr int shakeFrames = 5;
    constexpr float rumbleTime = 0.12f;
    ScreenShake::ShakeXY(poiseDamage * shakePerPoise, poiseDamage * shakePerPoise, shakeFrames, 0);
    // A poise damage of 2 rumbles with 0.2; from 8 on it stays at 0.8. The shake has no such
    // limit.
    rumble(std::min(poiseDamage * rumblePerPoise, strongest), rumbleTime,
           RumbleShake::RumbleCurve::Fast);
}

void _Weapon::createSpark(Vec3 place) {
    spawn(sparkPrefab, place, lookAlong(object().position() - place));
}

void _Weapon::spawnSlashLine(Vec3 place) {
    if (!slashLinePrefab) return;
    const float side = control->slashDirection ? -1.0f : 1.0f;
    // The side turns the tilt and, below, mirrors the line, so cuts lean with the direction of the
    // swing.
    const float tilt = side * chance().range(minSlashRot, maxSlashRot);
    spawn(slashLinePrefab, place, object().rotation() * turnAbout(axis::forward, tilt))
        ->setLocalScale({side, 1, 1});
}

void _Weapon::CheckBulletCollisions() {
    // From now on onStep() repeats the test, so projectiles that arrive during the swing are met
    // as well. checkCollisions() or the end of the swing stops it.
    checkBulletDeflections = true;
    checkBulletHits();
}

void _Weapon::checkBulletHits() {
    const Vec3 from = object().position() + playerControl->GetCentrePoint();
    const Vec3 ahead = -object().forward();
    beginHitTest();
    const auto found = sweep(from + ahead * slashRadius, slashRadius, ahead, extraSlashPower);
    // Copied for the same reason as in nearestFirst(): a projectile struck may cause another sweep
    // into the shared buffer. The order doesn't matter here.
    const std::vector<physics::Hit> hits(found.begin(), found.end());
    for (const physics::Hit& hit : hits) {
        auto* shot = hit.collider->object().get<HitBackProjectile>();
        // Goes straight to the hit, without asking for walls or shields in between.
        if (shot && !shot->IsInvul()) hitSomething(from, *shot, hit);
    }
    unleashEnchants();
    if (hitAtLeastOne) addArrowCharge(1);
}

/// Once for each thing beyond the first that only takes single hits, too.
void _Weapon::addArrowCharge(int n) {
    // Without a charge bar nothing is gained, but the count is cleared all the same.
    for (; n > 0 && UIArrowChargeBar::instance; --n)
        UIArrowChargeBar::instance->GainCharge(float(addCharges + 1));
    addCharges = 0;
}
