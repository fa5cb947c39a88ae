/*
 * Controls an enemy that patrols, runs from a player who is too near and otherwise rolls at him.
 * engage chooses the course by distance, but clip events carry it on: Anim_Hop turns it and leads
 * from Turn to BackStep, Anim_IsRolling begins the Dash, and Anim_GotUp ends the stun in Idle. A
 * roll ends in Interrupt, at an obstacle or when its time is up. Losing the head takes its sight
 * and sends the choices that would prepare a roll elsewhere.
 */
#include "game/enemies/rollers/ai_head_roller.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable_character.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/ai_patrol.h"
#include "game/ai/character_move_root_anim.h"
#include "game/core/globals.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(AI_HeadRoller, AI_Wanderer,
          FIELDS(turnSpeed, fallenCollider, backCollider, impactPrefab, dustParticles,
                 tooCloseRange, tooFarRange, headless, headlessRagdollPrefab)
              CALLS(startleAwake, DestroyHead, GetHit, StopPatrol, Anim_Hop, Anim_IsRolling,
                    Anim_SheildUp, Anim_OnBack, Anim_GotUp))

namespace {

using RumbleCurve = RumbleShake::RumbleCurve;

constexpr float nearGoal = 2;

void enable(const Ref<Collider>& collider, bool on) {
    if (collider) collider->setEnabled(on);
}

// Switches off the whole object, not just the collider, so a later enable from a clip doesn't
// bring it back.
void hide(const Ref<Collider>& collider) {
    if (collider) collider->object().setOn(false);
}

}  // namespace

void AI_HeadRoller::onStart() {
    AI_Wanderer::onStart();
    need(*this, dmgChar, movement, dustParticles, backCollider, lookIk, body, impactPrefab);
    // Comes after need, since DestroyHead uses the parts found there.
    if (headless) DestroyHead();
}

void AI_HeadRoller::DestroyHead() {
    headless = true;
    dmgChar->ragDollPrefab = headlessRagdollPrefab;
    hide(backCollider);
    hide(fallenCollider);
    // The flag alone only changes the choice of states; sight is taken by zeroing the numbers that
    // its tests work with.
    fov = visionDistance = 0;
}

// --- From state to state

void AI_HeadRoller::stop() {
    // The roll's clock is cleared with the movement, so that the next roll has its full time.
    backupInteruptTimer = 0;
    pathfinder->StopMovement();
    movement->Stop();
    dustParticles->stop();
}

bool AI_HeadRoller::SetState(AIState newState) {
    constexpr float rest = 3;
    // What follows also happens when the base reports no change: setting Idle again starts the
    // rest anew.
    const bool isNew = AI_Wanderer::SetState(newState);
    switch (newState) {
        case AIState::Idle:
            timer = rest;
            stop();
            if (!CanSeePlayer(fov, false)) trigger("look");
            break;
        case AIState::BackStep:
            stop();
            // Has to follow stop, which would cancel the path that it starts.
            chooseRunPoint();
            break;
        case AIState::Interrupt:
            trigger("stun");
            DisengageCombat();
            break;
        case AIState::PrepDash: trigger("engage"); break;
        case AIState::Dash: backupInteruptTimer = 0; break;
        case AIState::Turn:
            stop();
            trigger("run");
            break;
        default: break;
    }
    return isNew;
}

void AI_HeadRoller::startleAwake() {
    SetState(AIState::Turn);
    EngageCombat();
}

/// Not while it lies on its back.
void AI_HeadRoller::GetHit() {
    if (!IsInCombat() && backCollider->isEnabled()) startleAwake();
}

void AI_HeadRoller::StopPatrol() {
    stop();
    trigger("look");
}

// --- Each step

void AI_HeadRoller::onStep() {
    countDown(timer, Clock::stepTime);
    if (PlayerGlobal::instance) act();
}

void AI_HeadRoller::onFrame() {
    if (PlayerGlobal::instance && IsInCombat()) lookIk->LookAt(playerPosition(), 1);
}

// Height is left out: a player 3 ahead and 4 above is 3 away, not 5.
float AI_HeadRoller::levelDistance() const { return length(flat(toPlayer())); }

void AI_HeadRoller::act() {
    switch (state) {
        case AIState::Idle: return idle();
        case AIState::Patrol:
            updateWander();
            if (CanSeePlayer(fov, false)) engage();
            return;
        case AIState::Chase: return chase();
        case AIState::BackStep: return flee();
        case AIState::PrepDash:
        case AIState::Turn:
            // It turns only during a hop and stands still between two of them.
            if (hop) turnHop();
            return;
        case AIState::Dash: return roll();
        default: return;
    }
}

void AI_HeadRoller::idle() {
    // Sight is tested before the rest, so a player in view doesn't have to wait for the timer.
    // Once the rest is over without him, combat ends and it goes on patrol or wanders.
    if (CanSeePlayer(fov, false)) return engage();
    if (timer > 0) return;
    if (IsInCombat()) DisengageCombat();
    if (patrol && patrol->HasPatrolRoute())
        patrol->FollowPatrolRoute();
    else if (wanderIdle)
        SetState(AIState::Patrol);
}

void AI_HeadRoller::engage() {
    if (!isEngaged) {
        EngageCombat();
        sound("HeadrollerEngage");
    }
    const float away = levelDistance();
    if (away < tooCloseRange) {
        if (IsInCombat()) SetState(AIState::Turn);
    } else if (away < tooFarRange) {
        SetState(AIState::Chase);
    } else {
        SetState(headless ? AIState::BackStep : AIState::PrepDash);
    }
    EngageCombat();
}

void AI_HeadRoller::chase() {
    if (levelDistance() < tooFarRange || pathfinder->PathFailed()) return endRun();
    pathfinder->MoveToPoint(playerPosition(), nearGoal);
}

// The common end of chase and flee: with its head it prepares a roll, without it goes back to
// resting.
void AI_HeadRoller::endRun() {
    stop();
    SetState(headless ? AIState::Idle : AIState::PrepDash);
}

// --- Away from who is too near

void AI_HeadRoller::flee() {
    if (pathfinder->PathFailed()) {
        logInfo("Fail");
        return endRun();
    }
    const bool isThere = length(flat(runPoint - object().position())) < nearGoal;
    // Enough distance or arrival at the chosen place ends the flight, whichever comes first.
    if (levelDistance() > tooCloseRange || isThere) return endRun();
    pathfinder->MoveToPoint(runPoint, nearGoal);
}

/// Straight away from him or to one of the sides, wherever there is most room.
void AI_HeadRoller::chooseRunPoint() {
    if (!PlayerGlobal::instance) return;
    const Vec3 here = object().position();
    const Vec3 way = playerPosition() - here;
    // With the player 5 ahead on z, this looks along -z and the loop along both directions of x.
    // Only the direction matters, as probe sets the length itself. A side must offer strictly more
    // room, so straight back wins a tie.
    runPoint = probe(here - way);
    for (const float side : {90.0f, -90.0f}) {
        const Vec3 other = probe(here - turnAbout(axis::up, side) * way);
        if (distance(other, here) > distance(runPoint, here)) runPoint = other;
    }
    pathfinder->MoveToPoint(runPoint, nearGoal);
}

Vec3 AI_HeadRoller::probe(Vec3 target) const {
    constexpr float share = 0.8f;  // of the free way, and of the longest one
    const Vec3 here = object().position(), way = unit(target - here);
    const float longest = tooFarRange * share;
    // With a tooFarRange of 10 it looks 8 far: a wall at 5 gives a place 4 away, a free way one 8
    // away. The ray starts a unit up, to pass over the floor. Without Globals there is no ray, and
    // the way counts as free.
    const auto wall = Globals::instance ? physics::ray(here + axis::up, way, longest,
                                                       Globals::instance->solidLayers)
                                        : std::nullopt;
    return here + way * (wall ? wall->distance * share : longest);
}

// --- It turns in hops

void AI_HeadRoller::aimHop() {
    angle = object().eulerAngles().y;
    if (!PlayerGlobal::instance) return;
    playerAngle = heading(toPlayer());
    // In Turn it aims at the opposite heading, so that it faces away from him before it runs.
    if (state == AIState::Turn) playerAngle += 180;
}

// Sent at both ends of a hop. The start sets the aim; a landing in Turn begins the flight, so a
// single hop has to do the whole turn.
void AI_HeadRoller::Anim_Hop(bool start) {
    hop = start;
    movement->AbsorbCurrentAngle();
    if (start) {
        aimHop();
        hopTween = 0;
    } else if (state == AIState::Turn) {
        SetState(AIState::BackStep);
    }
}

void AI_HeadRoller::turnHop() {
    constexpr float hopsASecond = 2.4f;
    if (hopTween >= 1) return;
    // Reaches 1 after about 0.42 seconds. The share applies to what is left of the turn from the
    // present angle, and the last one is clamped to 1, so the hop ends exactly on the aim even if
    // the player moves.
    hopTween += hopsASecond * Clock::stepTime;
    aimHop();
    turnTo(playerAngle, hopTween);
}

void AI_HeadRoller::turnTo(float yaw, float share) {
    const float now = object().eulerAngles().y;
    // A share of 0.25 takes it from 30 degrees to 45 on the way to 90. The clamp keeps a large
    // share from turning it too far.
    object().setRotation(turnAbout(axis::up, now + clamp01(share) * angleDifference(now, yaw)));
}

// --- The roll

void AI_HeadRoller::Anim_IsRolling() {
    SetState(AIState::Dash);
    dustParticles->play();
}

void AI_HeadRoller::roll() {
    constexpr float safeTime = 0.2f, longestRoll = 10;
    // Renewed in each step, so it runs out by itself 0.2 seconds after the roll and nobody has to
    // clear it.
    dmgChar->SetInvul(safeTime);
    // Only steers; no speed is set here. As a small share of the turn in each step, it lets the
    // player sidestep.
    turnTo(heading(toPlayer()), turnSpeed * Clock::stepTime);
    backupInteruptTimer += Clock::stepTime;
    rumbleFrom(object().position(), 0.2f, 0.1f, 30, RumbleCurve::Constant);
    // A roll that meets nothing ends with the same bash, turned half round. One that has lost its
    // head goes straight to Interrupt, without bash or recoil.
    if (backupInteruptTimer >= longestRoll)
        endRoll(-object().forward());
    else if (headless)
        SetState(AIState::Interrupt);
}

void AI_HeadRoller::touch(const Collision& collision) {
    constexpr float steepest = 0.2f, headOn = -0.24f, poiseDamage = 5;
    if (state != AIState::Dash) return;
    const ContactPoint contact = collision.contacts.front();
    // Leaves out floors and slopes by the height of the normal, and walls that it only grazes: a
    // head-on hit gives -1, a wall alongside 0. Up to about 76 degrees from head-on counts as a
    // hit.
    if (std::abs(contact.normal.y) >= steepest || dot(contact.normal, object().forward()) >= headOn)
        return;
    if (const Ref<Damageable> struck = Damageable::of(&collision.other)) {
        // Returns before endRoll, so it rolls on through whoever can't be hurt just now.
        if (struck->IsInvul()) return;
        struck->ReceiveDamage(
            {.poise = poiseDamage, .from = object().position(), .at = contact.point});
    }
    // The normal points from the obstacle to it, so the reverse makes it face what it struck. The
    // impact below is spawned after this turn and takes the new rotation.
    endRoll(-contact.normal);
    spawn(impactPrefab, contact.point, object().rotation());
    rumbleFrom(object().position(), 0.9f, 0.2f, 25, RumbleCurve::Fast);
}

void AI_HeadRoller::endRoll(Vec3 facing) {
    stop();
    // Turned first, because the recoil below goes by the new forward direction.
    object().setRotation(turnAbout(axis::up, heading(facing)));
    body->setVelocity(Vec3(0));
    ScreenShake::Recoil(object().forward(), 3, 6, &object());
    sound("HeadrollerBash");
    movement->AbsorbCurrentAngle();
    SetState(AIState::Interrupt);
}

// --- How it lies

void AI_HeadRoller::Anim_OnBack() {
    // The two colliders swap between lying and standing. GetHit reads backCollider to tell which
    // it is, so they must change together.
    enable(fallenCollider, true);
    enable(backCollider, false);
}

void AI_HeadRoller::Anim_SheildUp() {
    enable(fallenCollider, false);
    enable(backCollider, true);
}

void AI_HeadRoller::Anim_GotUp() {
    Anim_SheildUp();
    // act does nothing in Interrupt, so the steps alone don't end the stun; this event does. The
    // colliders are set upright before the sight test in Idle can start a new attack.
    SetState(AIState::Idle);
}
