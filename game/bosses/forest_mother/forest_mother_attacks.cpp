/*
 * Holds the attacks that act calls in each state, and the answers to clips, vines and collisions
 * that move them on. Two volleys of slams lead to a sweep, the sweep to a roll between the walls,
 * and the roll back to the centre, where she rises and throws spores. Two broken vines bring her
 * down, and Land starts the round again. The attacks share `timer`, which enter or the attack
 * itself sets, and they borrow the flower base's speed and accelTime, which must be given back.
 */
#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/bosses/forest_mother/damageable_vine.h"
#include "game/bosses/forest_mother/flower_base.h"
#include "game/bosses/forest_mother/forest_mother.h"
#include "game/core/spawn_part.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/world/objects/pots/hurl_pot.h"

namespace {

// Both vines of a pair report their landing, and the second report within this time is dropped.
// ShootSpore uses the same guard for its clip.
constexpr float impactPause = 0.1f;  // a pair of vines lands once
constexpr float sweepTime = 5;       // seconds

/// The vines that strike together.
constexpr std::size_t pair(bool alt, int which) {
    constexpr std::size_t pairs[2][2] = {{0, 3}, {1, 2}};
    return pairs[alt][which];
}

}  // namespace

// --- The vines beat the ground in pairs, while she turns

void ForestMother::slam() {
    constexpr const char* sounds[] = {"PlantBossAttackPrep1", "PlantBossAttackPrep2",
                                      "PlantBossAttackPrep3", "PlantBossAttackPrep4"};
    if (timer > 0) return;
    // Flipped before the triggers, so the first slam belongs to vines 1 and 2. StartSlamDamage
    // reads the same flag later to arm the pair that is striking.
    slamAlt = !slamAlt;
    logInfo("SLAM SWITCH ", slamAlt ? "True" : "False");
    trigger(slamAlt ? "slam2" : "slam1");
    trigger(slamAlt ? "slam3" : "slam4");
    timer = timeBetweenSlams;
    // The fourth sound serves for all slams after the third. The count rises here, before the
    // vines land, so VineSlamImpact sees 1 for the first slam.
    sound(sounds[std::min(slamCount++, 3)]);
    if (slamCount >= maxSlams + (bigSlamCount > 1 ? 1 : 0)) SetState(EndVineSlams);
}

void ForestMother::endVolley() {
    if (timer > 0) return;
    ++bigSlamCount;
    // The first volley leads to another, the second to the sweep. PrepDash sets the count back to
    // zero.
    SetState(bigSlamCount >= 2 ? SlowSpin : VineSlams);
}

void ForestMother::setVinesDamage(bool on) const {
    for (DamageableVine& vine : living(vines)) vine.SetDoDamage(on);
}

void ForestMother::StartSlamDamage() {
    for (int i : {0, 1})
        if (const std::size_t which = pair(slamAlt, i); which < vines.size() && vines[which])
            vines[which]->SetDoDamage(true);
}

// All vines are disarmed, not just the striking pair, so it does not matter whether slamAlt has
// flipped since.
void ForestMother::EndSlamDamage() { setVinesDamage(false); }

void ForestMother::VineSlamImpact() {
    constexpr const char* sounds[] = {"PlantBossAttackSlam1", "PlantBossAttackSlam2",
                                      "PlantBossAttackSlam3"};
    if (slamTimer > 0) return;
    logInfo("Vine slam: ", slamCount);
    if (slamCount >= 1 && slamCount <= 3) sound(sounds[slamCount - 1]);
    slamTimer = impactPause;
    // The impacts flip a flag of their own, because slam may have moved slamAlt on to the next
    // pair before these vines land.
    slamAltVisual = !slamAltVisual;
    logInfo("SLAM: ", slamAltVisual ? "True" : "False");
    for (int i : {0, 1})
        if (const std::size_t which = pair(slamAltVisual, i); which < vines.size() && vines[which])
            vines[which]->BurstParticles(1);
    rumble(0.6f, 0.1f);
}

void ForestMother::AllVinesSlamImpact() {
    for (DamageableVine& vine : living(vines)) vine.BurstParticles(1);
    rumble(0.8f, 0.1f);
}

// --- They lie on the ground and sweep it

void ForestMother::startSlowSpin() {
    constexpr float quickStop = 0.25f;  // seconds
    trigger("slam_slow");
    vinesDown = startedVines = false;  // those of an earlier time are up again
    vineTimer = vineTimer2 = 0;
    // slowDown divides by accelTime, so the base now comes to a stand within a quarter of a
    // second. The former value is put back when the sweep starts, and again in stopSlowSpin in
    // case it never did.
    oldAccelTime = std::exchange(flowerBase->accelTime, quickStop);
    flowerBase->EndSpin(false);
}

void ForestMother::VinesDown(bool down) {
    vinesDown = down;
    startedVines = false;
    // Time that was counted while the base still ran from the slams must not shorten the sweep.
    vineTimer2 = 0;
}

void ForestMother::spinSlowly() {
    constexpr float standing = 0.01f, moving = 0.2f, fullSpeed = 0.95f, pause = 0.2f;
    const float speed = flowerBase->GetSpeed();
    if (vinesDown && speed > moving) {
        ScreenShake::Shake(speed * 3, 4, 0);
        rumble(0.1f, 0.1f);
        for (DamageableVine& vine : living(vines)) vine.BurstParticles(speed * 0.2f);
    }
    // The sweep waits for two things, vines on the ground and a base at rest. `startedVines` lets
    // the pause be set once, or it would begin anew each step while the base stands.
    if (vinesDown && speed <= standing && !std::exchange(startedVines, true)) vineTimer = pause;
    if (countDown(vineTimer, Clock::stepTime)) {
        flowerBase->StartSlowSpin();
        flowerBase->accelTime = oldAccelTime;
        trigger("slowspin");
        setVinesDamage(true);
    }
    // GetSpeed gives the value of the curve, without the factor of the slow spin, so 0.95 means
    // nearly full speed here too. Only from then on do the five seconds count.
    if (speed < fullSpeed) return;
    vineTimer2 += Clock::stepTime;
    if (vineTimer2 < sweepTime) return;
    VineDidDamage();
    SetState(AIState::DecideAttack);
}

/// The sweep has an end, also by itself.
void ForestMother::VineDidDamage() {
    // Vines also report blows from the slams, which must not touch the sweep's timer.
    if (state != SlowSpin) return;
    // With the time used up, spinSlowly ends the sweep at its next step at full speed. A blow
    // during the run-up thus ends it as soon as that speed is reached.
    vineTimer2 = sweepTime;
    setVinesDamage(false);  // they still turn for a while
    // A blow and the end of the sweep that follows it both come here, and the stop is heard once.
    if (stopRotateTimer > 0) return;
    stopRotateTimer = 1;
    sound("PlantBossRotateAttackStop");
}

void ForestMother::stopSlowSpin() {
    trigger("endspin");
    flowerBase->accelTime = oldAccelTime;
    flowerBase->EndSpin(false);
    setVinesDamage(false);
    timer = 1;
}

// --- She rolls from wall to wall

void ForestMother::prepareDash() {
    // The dust thickens as the second runs out: at 0.5 left it is 2 particles a step, at 0 it is
    // 4.
    emitDust(int((1 - timer) * 4));
    if (timer <= 0) SetState(AIState::Dash);
}

void ForestMother::dash() {
    constexpr float push = 0.6f, pushWhenHurt = 0.8f;  // speed gained a step
    constexpr float upright = 0.3149f;                 // how much of it she keeps
    if (!PlayerGlobal::instance) return;
    const Vec3 way = dashVector;
    // A bounce can leave a direction of almost no length, and a steep one would drive her up or
    // down. Either is replaced by the way from the player.
    if (length(way) < 0.1f || std::abs(way.y) > std::abs(way.x) + std::abs(way.z))
        dashVector = -unit(toPlayer());
    emitDust(4);
    // The push is added to the speed she has, so she gathers pace until something slows her.
    Vec3 speed = body->velocity() + unit(dashVector) * (lessThanHalfHP ? pushWhenHurt : push);
    speed.y *= upright;
    control->SetVelocity(speed, true);
    rumbleFrom(object().position(), 0.1f, 0.1f, 20);
}

void ForestMother::onCollisionEnter(const Collision& collision) {
    if (state != AIState::Dash) return;
    logInfo("Collision: ", collision.object().name);
    bump(collision);
}

/// A wall may be one with the floor that she rolls on.
void ForestMother::onCollisionStay(const Collision& collision) {
    // The player is left out here, so he is struck when a contact begins and not at each step that
    // it lasts.
    if (state == AIState::Dash && collision.object().tag != "Player") bump(collision);
}

void ForestMother::bump(const Collision& collision) {
    constexpr float aboveFloor = 0.5f;
    const Vec3 here = object().position();
    for (const ContactPoint& contact : collision.contacts) {
        // Contacts near the floor are passed over, and the first higher one decides alone.
        if (contact.point.y <= here.y + aboveFloor) continue;
        if (collision.object().layer() == layers::find("World")) {
            // Only a wall that she is moving into counts: rolling along (1,0,0) against a normal
            // of (-1,0,0) gives -1. After the bounce she usually leads away from it, so lasting
            // contact does not count again.
            if (dot(contact.normal, dashVector) < 0) bounceOffWall();
        } else if (collision.object().tag == "Player") {
            if (Damageable* player = Damageable::of(&collision.other))
                player->ReceiveDamage({.poise = 5, .from = here, .at = contact.point});
        }
        return;
    }
}

void ForestMother::bounceOffWall() {
    constexpr int mostBounces = 3;  // the next one ends it
    if (hitWallTimer > 0) return;
    hitWallTimer = 0.1f;
    ScreenShake::ShakeVector({dashVector.x, dashVector.y}, 20, 12, -1);
    rumble(0.8f, 0.3f);
    // Three walls turn her round, and the fourth sends her to the centre with the count at zero
    // for the next roll.
    if (hitWallCount >= mostBounces) {
        sound("PlantBossSpinAttackHitWallLastTime");
        hitWallCount = 0;
        SetState(ReturnToCentre);
        return;
    }
    sound("PlantBossSpinAttackHitWall");
    if (++hitWallCount == 1) timer = 1;
    const Vec3 toCentre = centre ? unit(flat(centre->position() - object().position())) : Vec3(0);
    // The mean of the ways to the centre and to the player. If they are opposite it is about zero,
    // and dash then chooses the way from the player, which is the way to the centre.
    dashVector = (toCentre + unit(flat(toPlayer()))) * 0.5f;
    control->SetVelocity(dashVector, true);
}

void ForestMother::returnToCentre() {
    constexpr float arrived = 1, braking = 0.83f, standing = 0.1f, push = 1.666f;
    // Without a centre the distance is zero, so she brakes where she is.
    const Vec3 way = centre ? flat(centre->position() - object().position()) : Vec3(0);
    const Vec3 speed = flat(body->velocity());
    if (length(way) >= arrived) {
        control->SetVelocity(speed + unit(way) * push, true);
    } else if (length(speed) > standing) {
        control->SetVelocity(speed * braking, true);
    } else {
        trigger("endhyper");
        // The forced end makes the base stop at once and turn to its rest angle before she rises.
        flowerBase->EndSpin(true);
        SetState(Settle);
    }
}

// --- She stands up and throws spores, until her vines are broken

void ForestMother::settle() {
    constexpr float braking = 0.9f;
    control->SetVelocity(flat(body->velocity()) * braking, true);
    if (timer > 0) return;
    trigger("lift");
    // No step work belongs to this state. It lasts until the lift clip reports OffFloor, which
    // makes the vines breakable and starts the spores.
    SetState(AIState::BeingBorn);
}

void ForestMother::OffFloor() {
    for (DamageableVine& vine : living(vines)) vine.SetTakeDamage(true);
    SetState(ThrowSpores);
}

void ForestMother::throwSpores() {
    // One broken vine already ends the shooting, though she still stands.
    if (timer > 0 || vineBroken) return;
    timer = timeBetweenShots;
    trigger("shoot");
}

void ForestMother::ShootSpore() {
    if (slamTimer > 0) return;
    slamTimer = impactPause;
    sound("PlantBossBombFire");
    ScreenShake::ShakeXY(4, 10, 8, 0);
    rumble(0.6f, 0.1f);
    if (auto* thrown = spawnPart<HurlPot>(sporePrefab, shootPos + axis::up))
        thrown->ThrowAt(sporeTarget());
}

/// The player's place, but not so near that it would fall on herself.
Vec3 ForestMother::sporeTarget() const {
    constexpr float nearest = 6;
    const Vec3 way = flat(toPlayer()), player = playerPosition();
    if (length(way) >= nearest) return player;
    // If he is exactly at her place there is no direction to keep, so a random one is taken. A
    // player 2 away gives a target 6 away on the same side, at his height.
    const Vec3 ahead = way == Vec3(0) ? direction(float(chance().range(0, 360))) : unit(way);
    const Vec3 here = object().position();
    return Vec3(here.x, player.y, here.z) + ahead * nearest;
}

void ForestMother::VineBroke(bool right) {
    if (state != ThrowSpores) return;  // she is falling already
    // The exchange gives the old value and flips it: the first break finds false and stores true,
    // the second finds true and stores false, ready for the next round. A broken vine ignores
    // hits, so the second break comes from another vine.
    if (!std::exchange(vineBroken, !vineBroken)) {
        sound("PlantBossLegBreak1");
        trigger(right ? "vinehurt_r" : "vinehurt_l");
        return;
    }
    sound("PlantBossLegBreak2");
    // Nothing may come after the fall but its landing.
    for (const char* name : {"vinehurt_l", "vinehurt_r", "shoot"}) anim->clearTrigger(name);
    trigger("fall");
    body->isKinematic = false;
    mainCollider->setEnabled(true);
    // Nothing is done in this state either; the clip of the fall ends it with Land.
    SetState(AIState::Feared);
}

void ForestMother::Land() {
    emitDust(30);
    // This also mends the broken vines and gives them back their colour, before the new round
    // begins.
    for (DamageableVine& vine : living(vines)) vine.SetTakeDamage(false);
    SetState(VineSlams);
    rumble(0.8f, 0.35f);
}
