/*
 * Drives a heavy fighter whose clips do most of the timing: they call in to begin and end aiming,
 * charging, leaping and striking. Each step counts down two timers, tells the animator on which
 * side the player is and runs the branch for the present state. decideAttack is the crossroads:
 * beyond meleeRange he chases, within it he prepares a slam. A slam passes through EndAttack, from
 * where he charges or, after a rest, decides again. `timer` means something else in each state,
 * and SetState gives it a new value for several of them.
 */
#include "game/enemies/fighters/ai_knight.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/render/drawable.h"
#include "game/actors/damageable_character.h"
#include "game/actors/hitters/weapon_hitboxes.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/character_move_root_anim.h"
#include "game/effects/character_lightning.h"
#include "game/input_camera/screen_shake.h"

namespace {

constexpr int longestRow = 3;  // of slams

}  // namespace

COMPONENT(AI_Knight, AI_Brain,
          FIELDS(meleeRange, dashRange, weaponHitBox, weaponImpactTransform, slamImpactTemplate,
                 handIk, ikOffset, forcejumpPoint, jumpCurve)
              CALLS(GetHit, OnDeath, Anim_StartAttackAim, Anim_SetAimSpeed, Anim_Start180,
                    Anim_SlamImpact, Anim_PreppedEngage, Anim_CheckPreppedSlam, Anim_DashStart,
                    Anim_EndDash, Anim_EndAttackAim, Anim_StartJump, Anim_Step, Anim_StepUp,
                    boredOfChasing, decideMultiSlam))

void AI_Knight::onStart() {
    constexpr float turning = 5;
    AI_Brain::onStart();
    need(*this, movement, pathfinder, anim, weaponHitBox, dmgComponent);
    lightningControl = object().getInChildren<CharacterLightning>();
    movement->SetDefaultRotationOffset(180);  // paths lead backwards
    movement->SetRotationSpeed(turning);
    movement->FootUp(0);
}

// --- From state to state

bool AI_Knight::SetState(AIState newState) {
    constexpr float betweenDashes = 4, takeOff = 5;
    // A refused change must not set off triggers or timers, so nothing happens before this.
    if (!AI_Brain::SetState(newState)) return false;
    logInfo("SetState( ", enumName(newState), ")");
    switch (newState) {
        // The second that passes before chase may try a charge.
        case AIState::Chase: timer = 1; break;
        case AIState::Attack: timer = 0.2f; break;
        case AIState::PrepAttack:
            stopMoving();
            trigger("start_slam");
            slamCount = 0;
            break;
        case AIState::EndAttack:
            stopMoving();
            timer = 1.5f;
            break;
        case AIState::Dash:
            logInfo("Dashing");
            // Counted from the start of the charge, not from its end.
            dashTimer = betweenDashes;
            trigger("dash");
            attackAimSpeed = 0;
            slamCount = 0;
            movement->FootUp(0);
            break;
        case AIState::Jump:
            trigger("jump");
            // The longest he waits in this state; when he lands, updateJump replaces it with a
            // rest of 1 second.
            timer = takeOff;
            break;
        default: break;
    }
    return true;
}

void AI_Knight::stopMoving() {
    attackAimSpeed = 0;
    pathfinder->StopMovement();
    if (!movement) return;  // he hasn't started
    movement->Stop();
    movement->FootUp(0);
}

void AI_Knight::EngageCombat() {
    AI_Brain::EngageCombat();
    if (state != AIState::Idle) return;  // he fights already
    // With a point to leap to he opens the fight by leaping there, however near the player is.
    if (forcejumpPoint)
        SetState(AIState::Jump);
    else
        decideAttack();
}

/// From however far.
void AI_Knight::GetHit() {
    if (state == AIState::Idle) EngageCombat();
}

void AI_Knight::decideAttack() {
    SetState(playerDistance() > meleeRange ? AIState::Chase : AIState::PrepAttack);
}

// --- Each step

void AI_Knight::onStep() {
    // Comes before the test for a player, so the corpse dissolves even when there is none.
    if (state == AIState::Dead) return decayAway();
    if (!PlayerGlobal::instance) return;
    countDown(dashTimer, Clock::stepTime);
    countDown(timer, Clock::stepTime);
    updateDir();
    act();
}

void AI_Knight::act() {
    switch (state) {
        case AIState::Idle:
            if (CanSeePlayer(fov, false)) EngageCombat();
            return;
        case AIState::Chase: return chase();
        case AIState::Attack:
            // A speed of 0 means that he doesn't aim. No timer ends this state; the clip does,
            // through Anim_SlamImpact or Anim_EndAttackAim.
            if (attackAimSpeed > 0) rawRotateTo(playerPosition(), attackAimSpeed);
            return;
        case AIState::EndAttack:
            if (timer <= 0) decideAttack();
            return;
        case AIState::Dash: return dash();
        case AIState::Jump:
            updateJump();
            if (timer <= 0) decideAttack();
            return;
        default: return;
    }
}

/// On which side the player is, for the clips that turn.
void AI_Knight::updateDir() {
    constexpr float ahead = 0.2f, speed = 10;
    const Vec3 way = unit(toPlayer());
    const bool isAhead = dot(object().forward(), way) > ahead;
    // Within about 78 degrees of straight ahead, where the cosine is above 0.2, the player counts
    // as in front and gives 0. Otherwise it is -1 for the right and 1 for the left, and the easing
    // below keeps the clips from jumping between them.
    targetDir = isAhead ? 0 : dot(object().right(), way) > 0 ? -1 : 1;
    realDir = blend(realDir, targetDir, speed * Clock::stepTime);
    anim->setFloat("dir", realDir);
}

void AI_Knight::chase() {
    constexpr float nearTarget = 2;
    pathfinder->MoveToPoint(playerPosition(), nearTarget);
    // tryDash wants the player beyond meleeRange and the slam wants him within it, so the two
    // don't compete in one step.
    if (timer <= 0) tryDash();
    if (playerDistance() < meleeRange) SetState(AIState::PrepAttack);
}

void AI_Knight::rawRotateTo(Vec3 point, float speed) {
    if (turning180) {
        // startTurnForward is his right-hand side as it was when the turn began, so a value above
        // 0 means that the player is on that side. With a direction of 1 a player there ends the
        // turning here; with another direction, one on the left does.
        const float ahead = dot(startTurnForward, unit(toPlayer()));
        if ((ahead > 0) == turning180dir) return;  // that way the blow itself turns him
    }
    movement->UpdateRotation(speed * Clock::stepTime, point - object().position(), 0);
}

// --- The charge

void AI_Knight::tryDash() {
    constexpr float beforeHim = 0.65f;
    const float away = playerDistance();
    // The player has to be between the two ranges: too near is a case for the slam, too far is
    // left to the chase.
    if (dashTimer > 0 || away <= meleeRange || away >= dashRange) return;
    // A cosine of 0.65 allows about 49 degrees to either side.
    if (dot(object().forward(), unit(toPlayer())) > beforeHim) SetState(AIState::Dash);
}

void AI_Knight::dash() {
    constexpr float fast = 10, slow = 2, sharpest = 3;
    // Until the clip calls Anim_DashStart he is only getting ready, and a player who comes within
    // reach gets a slam instead.
    if (!isDashing) {
        if (playerDistance() < meleeRange) dashCancel();
        return;
    }
    // Turns sharply for the first half second after Anim_DashStart, then hardly. The second turn
    // below adds to it: its speed starts at 0 and grows by 1 a second up to 3.
    rawRotateTo(playerPosition(), timer > 0 ? fast : slow);
    attackAimSpeed = std::min(attackAimSpeed + Clock::stepTime, sharpest);
    rawRotateTo(playerPosition(), attackAimSpeed);
}

void AI_Knight::dashCancel() {
    logInfo("dashing cancel");
    // Leaves him in EndAttack, which the states chosen below replace; between the two ranges he
    // stays there and rests. The trigger is cleared so that the animator doesn't start the charge
    // after all.
    Anim_EndAttackAim();
    anim->clearTrigger("dash");
    if (playerDistance() < meleeRange)
        SetState(AIState::PrepAttack);
    else if (playerDistance() > dashRange)
        SetState(AIState::Chase);
}

void AI_Knight::Anim_DashStart() {
    isDashing = true;
    timer = 0.5f;
}

// --- The slam

void AI_Knight::Anim_StartAttackAim(float speed) {
    SetState(AIState::Attack);
    attackAimSpeed = speed;
}

void AI_Knight::Anim_Start180(int dir) {
    // Holds until Anim_SlamImpact; meanwhile rawRotateTo leaves out the turning that the clip does
    // itself.
    turning180 = true;
    turning180dir = dir == 1;
    startTurnForward = object().right();
    sound("PoshKnightPrep180Slam");
}

void AI_Knight::Anim_PreppedEngage() { anim->setFloat("engage_value", 1); }

/// The player has stepped back from it.
void AI_Knight::Anim_CheckPreppedSlam() {
    // Unlike tryDash this asks neither for the time since the last charge nor for the direction. A
    // leap isn't broken off for it.
    if (state != AIState::Jump && playerDistance() > meleeRange) SetState(AIState::Dash);
}

void AI_Knight::Anim_SlamImpact() {
    if (!weaponImpactTransform) return;
    ScreenShake::ShakeXY(4, 16, 12, 0, &object());
    spawn(slamImpactTemplate, weaponImpactTransform->position());
    weaponHitBox->TryDamagePlayer(object().position());
    sound("PoshKnightSlam");
    if (lightningControl) lightningControl->Flash();
    countSlam();
    Anim_EndAttackAim();
    Anim_PreppedEngage();
    turning180 = false;
    // Has to be last: Anim_EndAttackAim sets EndAttack and would end a charge begun before it.
    tryDash();
}

void AI_Knight::decideMultiSlam() {
    // Takes back the request that countSlam may have made, since that one allows the player 2 more
    // than meleeRange.
    if (playerDistance() > meleeRange)
        anim->clearTrigger("extra_slam");
    else if (slamCount < longestRow)
        anim->setTrigger("extra_slam");
}

void AI_Knight::countSlam() {
    constexpr float stillNear = 2;
    // The animator gets the count from before this slam: 0, 1 and 2 in a full row. After the
    // third, slamCount is 3 and no further one is asked for.
    anim->setFloat("slam_count", float(slamCount));
    ++slamCount;
    if (playerDistance() <= meleeRange + stillNear && slamCount < longestRow)
        anim->setTrigger("extra_slam");
}

void AI_Knight::Anim_EndAttackAim() {
    isDashing = false;
    movement->AbsorbCurrentAngle();
    // Entering EndAttack also stops his path and his aiming, and starts the rest of 1.5 seconds.
    SetState(AIState::EndAttack);
}

// --- Steps

void AI_Knight::Anim_Step() {
    movement->FootUp(0);
    ScreenShake::ShakeXY(3, 8, 6, 0, &object());
    sound("PoshKnightStep");
}

void AI_Knight::Anim_StepUp() {
    // Anim_Step puts it back to 0. So do stopMoving and the start of a charge, in case the step is
    // broken off before that.
    movement->FootUp(1);
    sound("PoshKnightPreStep");
}

// --- The leap

void AI_Knight::Anim_StartJump() {
    logInfo("KNIGHT: Start Jump");
    // Counts down from 1 to 0; at 0 updateJump has nothing to do, so he doesn't leave the ground
    // before the clip calls this.
    initialJumpTween = 1;
    jumpStart = object().position();
}

void AI_Knight::updateJump() {
    constexpr float flight = 0.4f, rest = 1;
    if (initialJumpTween <= 0 || !forcejumpPoint) return;
    // The flight takes 0.4 seconds: a step of 0.02 takes off 0.05. Stopping at 0 makes the way end
    // at exactly 1, on the point itself.
    initialJumpTween = std::max(initialJumpTween - Clock::stepTime / flight, 0.0f);
    const float way = 1 - initialJumpTween;
    object().setPosition(blend(jumpStart, forcejumpPoint->position(), way) +
                         axis::up * jumpCurve(way));
    if (initialJumpTween > 0) return;
    trigger("end_jump");
    timer = rest;
}

void AI_Knight::onLateFrame() {
    // The offset is measured from the target of the hand itself, so a call moves it on from
    // wherever it is at that moment.
    if (handIk) handIk->setPosition(handIk->pointToWorld(ikOffset));
}

// --- His end

void AI_Knight::OnDeath() {
    DisengageCombat();
    stopMoving();
    setBool("dead", true);
    SetState(AIState::Dead);
}

void AI_Knight::decayAway() {
    static const ValueName name = "_Decay";
    constexpr float time = 3;
    // Grows from 0 to 1 in 3 seconds, a third each second, and he is removed once it is full.
    decay += Clock::stepTime / time;
    for (Drawable& one : living(dmgComponent->mesh)) one.properties.set(name, decay);
    if (decay >= 1) object().destroy();
}
