/*
 * Carries out the attacks that the fight chooses. Punch, leap and laser are coroutines that set a
 * trigger, wait for the clip to report a moment, and then switch damage, pushing or effects on and
 * off. The laser attack uses the same leap as the jump, but towards its anchor. Missiles run apart
 * from these: shootMissiles only arms a volley, and updateMissiles fires it frame by frame while
 * other moves go on. Steam and slams are shared by several attacks.
 */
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

// --- Fists: two sweeps, then a spin

bool Redeemer::playerOnRight() const { return dot(flat(toPlayer()), object().right()) > 0; }

Move Redeemer::punch() {
    constexpr float pause = 3;  // from the blow's beginning
    constexpr int sweeps = 2;
    SetState(AIState::Attack);
    logInfo("Do Punch");
    // count goes 0, 1, 2 over two sweeps; the third punch finds 2, spins and sets it back to 0.
    const bool spins = count == sweeps;
    punchCooldown = pause;
    // A spin uses the left hand, wherever the player is.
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

    co_await clip("Anim_SwipeStart");
    // The fist can hurt from here until stopSparks, which breakOff also calls if the clip is cut
    // off in between.
    hand()->canDamage = true;
    rumble(0.6f, 0.2f);
    co_await nextStep;
    // The emitters are moved to the fist before they play, so no sparks start at the place of the
    // last sweep.
    scrape();
    for (const Ref<ParticleSystem>& one : {sparkParticles, punchDustParticles}) one->play();
    co_await clip("Anim_SwipeEnd", [&] { scrape(); });
    stopSparks();
    produceSteam_Gargoyle(currentHand ? 1 : -1);
    rumble(0.6f, 0.25f);
}

/// Sparks fly where the fist is on the ground.
void Redeemer::scrape() {
    constexpr float sideways = 45;
    setFootDown();
    const Vec3 here = object().position(), fist = hand()->object().position();
    // Turned 45 degrees on from the line between body and fist, to the right for the right hand
    // and to the left for the other.
    const float yaw = heading(fist - here) + (currentHand ? sideways : -sideways);
    for (const Ref<ParticleSystem>& one : {sparkParticles, punchDustParticles})
        one->object().setPose({fist.x, here.y, fist.z}, fromEuler({-30, yaw, 0}));
}

void Redeemer::stopSparks() {
    for (const Ref<ParticleSystem>& one : {sparkParticles, punchDustParticles}) one->stop();
    for (const Ref<MovingHitbox>& one : {leftHand, rightHand}) one->canDamage = false;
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
}

void Redeemer::impactAt(const Ref<MovingHitbox>& one) const {
    // The slam appears below the fist at the machine's own height, not at the fist's.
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

Move Redeemer::leapAtPlayer() {
    constexpr float rest = 1;
    SetState(AIState::PrepJump);
    produceSteam_Front(0);
    co_await leap(AIState::Jump);
    SetState(AIState::Land);
    co_await wait(rest);
}

/// Towards the player, not quite as far as he stood, or onto its anchor.
Move Redeemer::leap(AIState flight) {
    constexpr float speed = 25, shortest = 2;  // units a second; seconds
    constexpr float turning = 2;
    trigger("jump");
    co_await clip("Anim_Jump");
    push(true);
    SetState(flight);
    const bool toAnchor = flight == LeapToCentre;
    // The goal is fixed at take-off, so a player who moves on can get away from the landing,
    // although the machine keeps turning towards him.
    const Vec3 start = object().position(), player = playerPosition();
    Vec3 end{player.x, start.y, player.z};
    // Without an anchor it leaps on the spot.
    if (toAnchor) end = partControl->targetRoot1 ? partControl->targetRoot1->position() : start;
    const float reach = toAnchor ? 1 : 0.85f;
    // A way of 60 units takes 2.4 seconds; one of 30 would take 1.2 and is stretched to 2.
    const float time = std::max(distance(start, end) / speed, shortest);
    float yaw = object().eulerAngles().y;
    for (float share = 0; share < 1;) {
        co_await nextStep;
        produceSteam_Front(0);
        share += Clock::stepTime / time;
        const Vec3 place = blend(start, end, jumpCurve(share) * reach);
        const Vec3 lookAt = toAnchor ? roomCentre->position() : playerPosition();
        yaw = blendAngle(yaw, heading(lookAt - place), turning * Clock::stepTime);
        // The share also weighs the turn, so it is slight at take-off and nearly complete on
        // landing.
        object().setPose(place, blend(object().rotation(), turnAbout(axis::up, yaw), share));
    }

    trigger("drop");
    co_await clip("Anim_Land");
    push(false);
    sound("RedeemerLand");
    ScreenShake::ShakeXY(15, 40, 20, 0);
    impactAtBoth();
    rumble(0.8f, 0.25f);
}

// --- The laser, from its anchor

Move Redeemer::fireLaser() {
    constexpr float betweenLasers = 30, betweenLastLasers = 28;  // seconds
    constexpr float rest = 1, burning = 7.5f, fading = 0.5f;
    // Set at the beginning, so the leap and the burning count towards the 30 or 28 seconds.
    laserCooldown = currentPhase == 1 ? betweenLasers : betweenLastLasers;
    SetState(PrepLeapToCentre);
    co_await leap(LeapToCentre);
    SetState(ChargeLaser);
    co_await wait(rest);

    SetState(AIState::Shoot);
    setBool("walk", false);
    trigger("laser");
    co_await clip("Anim_Anchor");
    ScreenShake::ShakeXY(15, 40, 20, 0);
    impactAtBoth();
    partControl->SeparateAndAim();
    push(true);

    SetState(AIState::Laser);
    theLaser->StartShoot();
    // In the last phase a volley comes with the laser, whatever is left of the missile cooldown.
    if (currentPhase == 2) shootMissiles();
    // The time is kept in a member so that StopLaser can end the wait from outside by setting it
    // to 0; the fading and the return to one piece still follow.
    for (timer = burning; timer > 0; countDown(timer, Clock::stepTime)) co_await nextStep;
    theLaser->EndShoot();
    co_await wait(fading);

    SetState(AIState::TeleportEnd);
    partControl->RevertToNormal();
    trigger("laser_end");
    push(false);
    co_await clip("Anim_UnAnchor");
}

void Redeemer::StopLaser() { timer = 0; }

// --- Missiles, beside all else

void Redeemer::shootMissiles() {
    constexpr float warning = 2;  // seconds
    setBool("rocket", true);
    rocketCountdown = warning;
    missileCount = 0;
    missileTimer = 0;
    // This runs during the two seconds of warning but stands still while missiles fly out. Of 12
    // seconds, 10 are left when the volley ends.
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
    // Checked before the launch, so the last missile of the volley still flies. With a maximum of
    // 24, a volley has 12 before the last phase.
    if (++missileCount >= volley) {
        shooting = false;
        setBool("rocket", false);
    }
    // Adding keeps the rhythm when a frame comes late. At most one missile leaves per frame.
    missileTimer += timeBetweenMissiles;
    sound("RedeemerMissileFire");
    ScreenShake::ShakeXY(0, 16, 8, 0);
    // Chosen before the side changes: missiles from the left launcher get the closest place, those
    // from the right one the other kind. Swapping the two lines would swap that.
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
        // Side -1 picks vent 0, side 1 picks vent 1, and 0 picks both. A list that is too short is
        // skipped over.
        const bool isMeant = ofSide == 0 || (ofSide > 0) == (vent == 1);
        if (!isMeant || vent >= int(steamParticles.size())) continue;
        const Ref<ParticleSystem>& one = steamParticles[std::size_t(vent)];
        // leap calls this at every step of the flight, so a vent that is already steaming is left
        // alone.
        if (one && !one->isPlaying()) one->play();
    }
}

void Redeemer::produceSteam_Gargoyle(int ofSide) {
    for (const int vent : {2, 3}) {
        // The same choice as in front, with vent 2 on the left and 3 on the right.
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
