#include "engine/render/particle_system.h"

#include "engine/core/living.h"
#include "game/actors/hitters/pulse_pusher.h"
#include "game/actors/hitters/weapon_hitboxes.h"
#include "game/ai/game_node.h"
#include "game/bosses/redeemer/redeemer.h"
#include "game/bosses/redeemer/redeemer_laser.h"
#include "game/bosses/redeemer/redeemer_missile_pool.h"
#include "game/bosses/redeemer/redeemer_parts.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"

namespace {

constexpr float laserFadeTime = 0.5f;  // seconds

}  // namespace

// --- Fists: two sweeps, then a spin. Who stands behind it gets the spin at once.

bool Redeemer::playerOnRight() const { return dot(flat(toPlayer()), object().right()) > 0; }
bool Redeemer::playerBehind() const { return dot(flat(toPlayer()), object().forward()) < 0; }

void Redeemer::punch() {
    constexpr float pause = 3, pauseAfterSpin = 5;  // from the blow's beginning
    constexpr int sweeps = 2;
    logInfo("Do Punch");
    const bool spins = count == sweeps || playerBehind();
    punchCooldown = spins ? pauseAfterSpin : pause;
    currentHand = !spins && playerOnRight();
    setBool("side", currentHand);
    if (spins) {
        count = 0;
        trigger("spin");
    } else {
        ++count;
        setBool("in_front", true);
        trigger("punch_swipe");
    }
}

void Redeemer::Anim_SwipeStart() {
    swiping = true;
    hand()->canDamage = true;
    rumble(0.6f, 0.2f);
}

/// Sparks fly where the fist scrapes over the ground, from its second frame on.
void Redeemer::swipe() {
    constexpr float sideways = 45;
    setFootDown();
    const Vec3 here = object().position(), fist = hand()->object().position();
    const float yaw = heading(fist - here) + (currentHand ? sideways : -sideways);
    const bool begins = ++frameCount == 2;
    for (const Ref<ParticleSystem>& one : {sparkParticles, punchDustParticles}) {
        one->object().setPose({fist.x, here.y, fist.z}, fromEuler({-30, yaw, 0}));
        if (begins) one->play();
    }
}

void Redeemer::stopSparks() {
    for (const Ref<ParticleSystem>& one : {sparkParticles, punchDustParticles}) one->stop();
    frameCount = 0;
    swiping = false;
    for (const Ref<MovingHitbox>& one : {leftHand, rightHand}) one->canDamage = false;
}

void Redeemer::Anim_SwipeEnd() {
    stopSparks();
    SetState(AIState::DecideAttack);
    produceSteam_Gargoyle(currentHand ? 1 : -1);
    rumble(0.6f, 0.25f);
}

void Redeemer::Anim_PunchImpact(int drill) {
    sound(drill == 1 ? "RedeemerDrill" : "Redeemer180Scrape");
    sound("RedeemerSlam");
    ScreenShake::ShakeXY(10, 30, 16, 0);
    impactAt(hand());
    rumble(0.8f, 0.25f);
}

void Redeemer::Anim_DoublePunchImpact() {
    sound("RedeemerSlam");
    ScreenShake::ShakeXY(15, 40, 20, 0);
    impactAtBoth();
    rumble(0.8f, 0.25f);
    SetState(AIState::Chase);
}

void Redeemer::impactAt(const Ref<MovingHitbox>& one) const {
    const Vec3 place = one->object().position();
    spawn(impactSlamPrefab, {place.x, object().position().y, place.z}, fromEuler({-90, 0, 0}));
}

void Redeemer::impactAtBoth() const {
    impactAt(leftHand);
    impactAt(rightHand);
}

// --- Leaps: the clip lifts it, the way is its own

void Redeemer::push(bool on) const { pulser->SetPulse(on); }

void Redeemer::Anim_StartThrusters() {
    sound("RedeemerTakeOff");
    for (RedeemerThruster& one : living(coreThrusters)) one.StartThruster();
}

void Redeemer::Anim_StopThrusters() {
    sound("RedeemerDrop");
    for (RedeemerThruster& one : living(coreThrusters)) one.StopThruster();
}

void Redeemer::Anim_Jump() {
    constexpr float speed = 25, shortest = 2;  // units a second; seconds
    const bool hasAnchor = bool(partControl->targetRoot1);
    jumpStart = object().position();
    jumpTween = 0;
    push(true);
    if (prepLaser) {
        jumpEnd = hasAnchor ? partControl->targetRoot1->position() : jumpStart;
        SetState(LeapToCentre);
    } else {
        const Vec3 player = playerPosition();
        jumpEnd = {player.x, jumpStart.y, player.z};
        SetState(AIState::Jump);
    }
    jumpTime = std::max(distance(jumpStart, jumpEnd) / speed, shortest);
}

/// Only for the share `cap` of the way.
void Redeemer::leap(Vec3 lookAt, float cap, float time) {
    constexpr float turning = 2;
    if (jumpTween >= 1) return;
    produceSteam_Front(0);
    jumpTween += time / jumpTime;
    const Vec3 place = blend(jumpStart, jumpEnd, jumpCurve(jumpTween) * cap);
    trackAngle = blendAngle(trackAngle, heading(lookAt - place), turning * time);
    object().setPose(place, blend(object().rotation(), turnAbout(axis::up, trackAngle), jumpTween));
    if (jumpTween >= 1) trigger("drop");
}

void Redeemer::Anim_Land() {
    push(false);
    sound("RedeemerLand");
    ScreenShake::ShakeXY(15, 40, 20, 0);
    impactAtBoth();
    jumpCooldown = maxJumpCooldown;
    SetState(prepLaser ? ChargeLaser : AIState::Land);
    rumble(0.8f, 0.25f);
}

// --- The laser, from its anchor

void Redeemer::Anim_Anchor() {
    ScreenShake::ShakeXY(15, 40, 20, 0);
    impactAtBoth();
    partControl->SeparateAndAim();
    setBool("walk", false);
    push(true);
    SetState(AIState::Laser);
}

void Redeemer::holdLaser() {
    partControl->TrackPlayer();
    if (timer <= laserFadeTime) theLaser->EndShoot();
    if (timer > 0) return;
    partControl->RevertToNormal();
    trigger("laser_end");
    SetState(AIState::TeleportEnd);
    push(false);
    jumpCooldown = maxJumpCooldown;
}

void Redeemer::StopLaser() {
    if (state == AIState::Laser) timer = std::min(timer, laserFadeTime);
}

// --- Missiles, beside all else

void Redeemer::shootMissiles() {
    constexpr float warning = 2;  // seconds
    setBool("rocket", true);
    rocketCountdown = warning;
    missileCount = 0;
    missileTimer = 0;
    canFireMissilesTimer = missileCooldown;
}

void Redeemer::updateMissiles(float time) {
    if (countDown(rocketCountdown, time)) shooting = true;
    if (!shooting) {
        countDown(canFireMissilesTimer, time);
        return;
    }
    missileTimer -= time;
    if (missileTimer <= 0) fireMissile();
}

void Redeemer::fireMissile() {
    const int volley = currentPhase == 2 ? maxMissileCount : maxMissileCount / 2;
    if (++missileCount >= volley) {
        shooting = false;
        setBool("rocket", false);
    }
    missileTimer += timeBetweenMissiles;
    sound("RedeemerMissileFire");
    ScreenShake::ShakeXY(0, 16, 8, 0);
    const Vec3 target = missileTarget();
    side = !side;
    const Ref<SceneObject>& launcher = side ? leftMissileLauncher : rightMissileLauncher;
    missilePool->SpawnMissile(launcher->position(), target);
}

/// Around the player, and every other time as close to him as there is a place.
Vec3 Redeemer::missileTarget() const {
    constexpr float range = 24;
    const Vec3 player = playerPosition(), near{player.x, object().position().y, player.z};
    return side ? GameNode::GrabPosition(near, range, false)
                : GameNode::GrabClosestPosition(near, range);
}

// --- Steam

void Redeemer::produceSteam_Front(int ofSide) {
    for (const int vent : {0, 1}) {
        const bool isMeant = ofSide == 0 || (ofSide > 0) == (vent == 1);
        if (!isMeant || vent >= int(steamParticles.size())) continue;
        const Ref<ParticleSystem>& one = steamParticles[std::size_t(vent)];
        if (one && !one->isPlaying()) one->play();
    }
}

void Redeemer::produceSteam_Gargoyle(int ofSide) {
    for (const int vent : {2, 3}) {
        const bool isMeant = ofSide == 0 || (ofSide > 0) == (vent == 3);
        if (!isMeant || vent >= int(steamParticles.size())) continue;
        if (const Ref<ParticleSystem>& one = steamParticles[std::size_t(vent)]) one->play();
    }
}

void Redeemer::produceSteam_Back() {
    constexpr std::size_t vent = 4;
    if (vent < steamParticles.size() && steamParticles[vent]) steamParticles[vent]->play();
}

void Redeemer::SteamAll() {
    produceSteam_Gargoyle(0);
    produceSteam_Front(0);
    produceSteam_Back();
}
