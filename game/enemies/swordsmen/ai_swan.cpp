/*
 * A state machine driven from two sides: onStep watches distance and timer, and the clips call the
 * Anim_ methods at their moments. Near the player a round goes from PrepAttack through the cut to
 * Attack, then PrepDash, BackStep, PrepSwordSlam and, with the crossed blades, Attack again.
 * decideAttack joins these parts and picks what comes next from the distance and slashCount. One
 * timer serves several states, so whoever enters a timed state has to set it.
 */
#include "game/enemies/swordsmen/ai_swan.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "game/actors/bullet.h"
#include "game/actors/hitters/weapon_hitboxes.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/ai/ai_pathfinder.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/melee/slash_ring.h"

COMPONENT(AI_Swan, AI_Brain,
          FIELDS(slashBulletPrefab, shotSpawnPositionList, slashLeft, slashRight, slashRing, xRing,
                 attackRange, chaseRange)
              CALLS(GetHit, Stagger, Anim_PrepSlash, Anim_Slash, Anim_EndSlash, Anim_DoubleBullet,
                    Anim_EndShock, Anim_StartJumpBack, Anim_EndJumpBack, Anim_StartWalk,
                    Anim_Switch))

void AI_Swan::onStart() {
    AI_Brain::onStart();
    need(*this, lookIk, control, pathfinder, anim, slashRing, slashLeft, slashRight);
}

void AI_Swan::onFrame() {
    if (PlayerGlobal::instance) lookIk->LookAt(playerPosition(), 1);
}

// --- From state to state

bool AI_Swan::SetState(AIState newState) {
    if (!AI_Brain::SetState(newState)) return false;
    logInfo("State: ", enumName(newState));
    // Done before enter, so that it can't undo what the new state switches on.
    if (oldState == AIState::Chase) {
        setBool("walk", false);
        aimWalk = false;
    }
    enter(newState);
    return true;
}

void AI_Swan::enter(AIState newState) {
    switch (newState) {
        case AIState::Chase:
            setBool("walk", true);
            logInfo("WALK!!!!!!!!!!!!!");
            return;
        case AIState::Attack: control->AbsorbCurrentAngle(); return stopWalking();
        case AIState::BackStep: return stopWalking();
        case AIState::PrepAttack: return beginCut();
        case AIState::PrepSwordSlam: return trigger("doubleslash");
        default: return;
    }
}

void AI_Swan::decideAttack() {
    // The two ranges leave a gap against flickering. By the defaults he walks until he is nearer
    // than 8, but after a cut at distance 9 he fights on, and only from 10 does he walk again.
    if (playerDistance() >= chaseRange) {
        SetState(AIState::Chase);
    } else if (slashCount <= 0) {
        SetState(AIState::PrepAttack);
    } else {
        slashCount = 0;
        // An empty timer makes act start the leap in the next step.
        timer = 0;
        SetState(AIState::PrepDash);
        // Has to follow SetState, which clears walk when he comes from Chase.
        setBool("walk", true);
    }
}

void AI_Swan::CommunicateTargetPosition(Vec3 /*point*/) {
    logInfo("CommunicateTargetPosition");
    if (state == AIState::Idle) SetState(AIState::Chase);
}

/// From however far.
void AI_Swan::GetHit() {
    if (state == AIState::Idle) EngageCombat();
}

// The timer holds him in Interrupt for a second, then act decides anew. Were attacking left on,
// beginCut would return early and no new cut would start.
void AI_Swan::Stagger() {
    trigger("stagger");
    timer = 1;
    attacking = false;  // the clip that would end his cut is over
    SetState(AIState::Interrupt);
    logInfo("STAGGER");
}

// --- Each step

void AI_Swan::onStep() {
    if (!PlayerGlobal::instance) return;
    countDown(timer, Clock::stepTime);
    act();
}

void AI_Swan::act() {
    constexpr float nearTarget = 2;
    switch (state) {
        case AIState::Idle:
            if (CanSeePlayer(fov, false)) SetState(AIState::Chase);
            return;
        case AIState::Chase:
            if (playerDistance() < attackRange) return decideAttack();
            // Waits for aimWalk, so he doesn't move off before the clip has taken its first step.
            if (aimWalk) pathfinder->MoveToPoint(playerPosition(), nearTarget);
            return;
        case AIState::Attack:
        case AIState::Interrupt:
            if (timer <= 0) decideAttack();
            return;
        case AIState::PrepAttack:
            if (aimSlash) aim(0.025f);
            return;
        case AIState::PrepSwordSlam: return aim(0.035f);
        case AIState::BackStep:
            // A way out after 2 seconds, should the clip not report the end of the leap.
            // slashCount is 0 by then, so near the player he cuts again.
            if (timer <= 0) decideAttack();
            if (aimSlash) aim(0.1f);
            return;
        case AIState::PrepDash:
            if (timer <= 0) jumpBack(true);
            return;
        default: return;
    }
}

void AI_Swan::AimSlash(bool on) {
    aimSlash = on;
    logInfo("AimSlash: ", on ? "True" : "False");
}

void AI_Swan::aim(float share) { control->UpdateRotation(share, -toPlayer(), 180); }

void AI_Swan::stopWalking() { pathfinder->StopMovement(); }

void AI_Swan::Anim_StartWalk() {
    // The clip may call this repeatedly; only the first call in a chase goes further, until
    // leaving Chase clears aimWalk.
    if (std::exchange(aimWalk, true)) return;
    control->AbsorbCurrentAngle();
}

// --- One cut

void AI_Swan::beginCut() {
    logInfo("PREP ATTACK");
    // The rest after a cut can run out before Anim_EndSlash, and act then enters PrepAttack again.
    // This keeps the slash from being triggered twice.
    if (std::exchange(attacking, true)) return;
    anim->setFloat("side", dir ? 1 : -1);
    trigger("slash");
    dir = !dir;
}

void AI_Swan::Anim_PrepSlash(int /*side*/) {
    sound("SwanPrepSlash");
    AimSlash(true);
}

void AI_Swan::Anim_Slash(int side) {
    constexpr float rest = 0.5f;
    logInfo("BIG ROTATION");
    aim(0.2f);
    slashRing->SetDirection(side == 1);
    slashRing->Trigger(1);
    sound("SwordSwing");
    // Set together with the state, as act leaves Attack as soon as the timer is empty.
    timer = rest;
    SetState(AIState::Attack);
    AimSlash(false);
    // The clip's 0 means the left blade, but hitCheck takes 0 for both, so it becomes -1.
    hitCheck(side == 0 ? -1 : side);
}

void AI_Swan::Anim_EndSlash() {
    // Counted before the decision, so that near the player he leaps back instead of cutting again.
    ++slashCount;
    decideAttack();
    if (state != AIState::PrepAttack) attacking = false;
}

/// -1: with the left blade, 1: with the right one, else with both.
void AI_Swan::hitCheck(int side) {
    constexpr float time = 0.1f;
    logInfo(" HIT CHECK TIMER");
    if (side != 1) slashLeft->Check(time);
    if (side != -1) slashRight->Check(time);
}

// --- Back, and both blades

void AI_Swan::jumpBack(bool slam) {
    constexpr float longest = 2;
    slamAfterJumpBack = slam;
    trigger("jumpback");
    SetState(AIState::BackStep);
    // The timer is still empty from PrepDash; without this he would leave BackStep in the next
    // step.
    timer = longest;
}

void AI_Swan::Anim_EndJumpBack() {
    AimSlash(false);
    logInfo("END JUMP");
    if (slamAfterJumpBack)
        SetState(AIState::PrepSwordSlam);
    else
        decideAttack();
}

void AI_Swan::Anim_DoubleBullet() {
    constexpr float rest = 1.6f;
    ScreenShake::ShakeXY(6, 20, 12, 0, &object());
    for (const Ref<SceneObject>& from : shotSpawnPositionList) {
        const auto slash =
            from ? spawn(slashBulletPrefab, from->position(), object().rotation()) : nullptr;
        // Flies along the line from his position through the spawn point, so the places in the
        // list set the spread.
        if (auto* bullet = slash ? slash->get<Bullet>() : nullptr)
            bullet->Shoot(unit(from->position() - object().position()), 1);
    }
    // The longest rest; Anim_EndShock can end it sooner.
    timer = rest;
    SetState(AIState::Attack);
    for (SlashRing& ring : living(xRing)) ring.Trigger(1);
    sound("SwordSwing");
    hitCheck(0);
}
