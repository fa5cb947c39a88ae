// The yeti's blows, as her clips tell them.
#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/particle_system.h"
#include "game/actors/bullet.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/strike.h"
#include "game/bosses/yeti/betty.h"
#include "game/bosses/yeti/icicle.h"
#include "game/core/globals.h"
#include "game/effects/temporary_particles.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/game_room.h"

namespace {

using RumbleCurve = RumbleShake::RumbleCurve;

const Quat upwards = fromEuler({-90, 0, 0});  // an impact's forward axis is the ground's normal
constexpr float aheadOfHer = 2;

}  // namespace

void Betty::land(const Ref<SceneObject>& impact, Vec3 place, float scale) const {
    if (const auto made = spawn(impact, onFloor(place), upwards))
        made->setLocalScale(made->localScale() * scale);
}

void Betty::strike(Vec3 place) const {
    constexpr float radius = 4;
    for (const Strike::Target& one : Strike(place, radius, axis::up, 0.1f))
        if (one->object().tag == "Player")
            one->ReceiveDamage({.from = object().position(), .at = place});
}

// --- Punches, and swipes at who stands beside her

void Betty::Anim_PunchDrop() { startTurning(5, 0.5f); }

void Betty::Anim_PunchSlam() {
    stopTurning();
    ScreenShake::ShakeXY(4, 30, 12, 0);
    rumble(1, 0.2f);
    land(smallImpactPrefab, rightHand ? rightHandPos : leftHandPos);
    sound("BettyPunch");
    SetState(BetweenPunches);
}

void Betty::Anim_StartSlash() {
    startTurning(20);
    sweep();
}

void Betty::Anim_SwipeStart(int hand) {
    swipeSide = hand == 1;
    isSwiping = true;
}

/// Sparks fly where her hand scrapes over the ground.
void Betty::sweep() {
    constexpr float sparksPerSecond = 500, sideways = 45;
    const Vec3 hand = swipeSide ? rightHandPos : leftHandPos, here = object().position();
    const float yaw = heading(hand - here) + (swipeSide ? sideways : -sideways);
    sparkParticles->object().setPose({hand.x, here.y, hand.z}, fromEuler({-30, yaw, 0}));
    sparkParticles->emit(int(sparksPerSecond * Clock::frameTime()));
    ScreenShake::ShakeXY(10, 30, 10, 0);
    rumble(0.6f, 0.2f);
}

void Betty::Anim_ImpactSlash() {
    stopTurning();
    ScreenShake::ShakeXY(10, 10, 12, 0);
    rumble(0.8f, 0.1f);
    sound("BettySwing");
}

// --- Leaps

void Betty::Anim_PunchJump() {
    startTurning(3, 0.5f);
    setInAir(true);
    sound("BettyBigJump");
}

void Betty::Anim_DoublePunchSlam() {
    stopTurning();
    ScreenShake::ShakeXY(6, 40, 12, 0);
    rumble(1, 0.25f);
    land(impactPrefab, (leftHandPos + rightHandPos) * 0.5f, 0.9f);
    sound("BettyBigJumpLand");
    setInAir(false);
    bigImpact();
}

void Betty::Anim_DoublePunchEnd() {
    if (attackBlockCounter <= 0 || smashesFloor())
        SetState(AIState::DecideAttack);
    else
        startPunches();
}

void Betty::Anim_HopInAir() {
    startTurning(10);
    sound("BettySmallJump");
}

void Betty::Anim_HopLand() {
    ScreenShake::ShakeXY(4, 20, 8, 0);
    rumble(0.8f, 0.15f);
    setInAir(false);
    stopTurning();
    SetState(state == HopToCentre ? DrumOnFloor : rollCount <= 0 ? Roar : CurlUp);
    bigImpact();
    sound("BettyLand");
}

// --- The roll from wall to wall

void Betty::Anim_JumpSpin() {
    sound("BettyPrepRoll");
    startTurning(5);
    setInAir(true);
}

void Betty::Anim_SpinStartLand() {
    setInAir(false);
    ScreenShake::ShakeXY(6, 24, 12, 0);
    rumble(0.8f, 0.2f);
    stopTurning();
    land(impactPrefab, object().position() + object().forward() * aheadOfHer);
    SetState(Roll);
    rollerDustParticles->ratePerUnit = 2;
}

void Betty::roll() {
    constexpr float looksAhead = 4, turning = 10, rumbleTime = 0.1f, rumbleRange = 30;
    control->UpdateRotation(turning * Clock::stepTime, dashVector, 0);
    if (timer > 0)
        return body->setVelocity(Vec3(0));  // on the spot: one sees which way she will come
    const Vec3 here = object().position() + axis::up;
    if (Globals::instance &&
        physics::lineBlocked(here, here + dashVector * looksAhead,
                             Globals::instance->solidLayersIncHookshot, physics::Triggers::ignore))
        return crash();
    strike(rollingHitbox->position());
    body->setVelocity(dashVector * dashSpeed);
    ScreenShake::Shake(4, 5, 0);
    rumbleFrom(object().position(), 0.3f, rumbleTime, rumbleRange, RumbleCurve::Constant);
}

void Betty::crash() {
    constexpr float bounce = 10, wall = 3, rumbleRange = 45, bounceTime = 0.75f;
    ScreenShake::ShakeVector({dashVector.x, dashVector.y}, 30, 12, -1);
    trigger("endmegadash");
    aimLeap(object().position() - dashVector * bounce, bounce);
    jumpTime = bounceTime;
    SetState(AIState::Stunned);
    spawn(impactPrefab, object().position() + dashVector * wall + axis::up * wall,
          lookAlong(-dashVector));
    rollerDustParticles->ratePerUnit = 0;
    setInAir(true);
    rumbleFrom(object().position(), 1, 0.25f, rumbleRange, RumbleCurve::Fast);
    sound("BettyRollHit");
}

void Betty::Anim_MegaDashCollideEnd() {
    sound("BettyRollLand");
    setInAir(false);
    stopTurning();
    ScreenShake::ShakeXY(4, 40, 12, 0);
    rumble(0.8f, 0.2f);
    land(impactPrefab, object().position() + object().forward() * aheadOfHer);
    wait(rollCount <= 0 ? AIState::DecideAttack : CurlUp, 0.5f);
    bigImpact();
}

// --- Her roar, and how she drums on the floor

void Betty::Anim_RoarShout() {
    sound("BettyRoar");
    ScreenShake::Shake(10, 40, 0);
    rumble(0.8f, 0.4f, RumbleCurve::Slow);
    shoutLines->Emit(0.5f);
}

void Betty::Anim_RoarSlam() {
    ScreenShake::ShakeXY(6, 30, 10, 0);
    rumble(0.6f, 0.1f);
}

void Betty::Anim_FistSlam(int hand) {
    const bool left = hand != 2, right = hand != 1;
    ScreenShake::ShakeXY(6, 40, 10, 0);
    setInAir(false);
    if (left) land(smallImpactPrefab, leftHandPos);
    if (right) land(smallImpactPrefab, rightHandPos);
    sound(left && right ? "BettyBigPunch" : "BettyDrummingSlam");
    rumble(0.8f, 0.2f);
    bigImpact();
}

// --- Snow and ice

void Betty::Anim_SpawnSnowball() {
    if (snowballBullet) return;
    sound("BettyPrepThrow");
    startTurning(5);
    snowballBullet = spawn(snowballPrefab, snowballBone->position(), noTurn, snowballBone.get());
    if (Body* ball = snowballBullet ? snowballBullet->object().get<Body>() : nullptr)
        ball->isKinematic = true;
}

/// From her hand, which is beside her, to where she looks.
void Betty::Anim_ThrowSnowball() {
    stopTurning();
    if (snowballBullet) {
        sound("BettyThrow");
        snowballBullet->object().setParent(GameRoom::GetCurrentContents());
        if (auto* ball = snowballBullet->object().get<Body>()) ball->isKinematic = false;
        const Vec3 aim = object().position() + object().forward() * length(flat(toPlayer()));
        snowballBullet->Shoot(unit(flat(aim - snowballBullet->object().position())), 1);
        snowballBullet = nullptr;
    }
    wait(AIState::DecideAttack, 0.5f);
}

void Betty::bigImpact() {
    if (bossPhase == Phase::Three) spawnIcicle(2);
}

void Betty::spawnIcicle(int count) const {
    constexpr float nearest = 6, height = 200;
    if (!iciclePrefab || !roomCentre) return;
    for (int i = 0; i < count; ++i) {
        Vec3 way{chance().range(-1.0f, 1.0f), 0, chance().range(-1.0f, 1.0f)};
        way = length(way) < 0.01f ? axis::right : unit(way);
        const Vec3 place = roomCentre->position() + way * chance().range(nearest, roomSize);
        const Vec3 above = place + axis::up * height;
        const auto made =
            spawn(iciclePrefab, above, turnAbout(axis::up, chance().range(0.0f, 360.0f)),
                  GameRoom::GetCurrentContents());
        if (auto* icicle = made->get<Icicle>()) icicle->Fall(above, place);
    }
}
