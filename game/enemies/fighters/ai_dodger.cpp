/*
 * States end by a clip's call, by `timer`, or by what he sees and how far the player is;
 * `SetState` starts their clips and timers. Close by, he strikes, strikes again if the player
 * stays, dashes aside, lands and decides anew. If the player keeps away long enough, he leaps
 * instead of walking. The leap alone runs in `onFrame`, where curves place him. `stateTimer`
 * restarts with each change of state and returns him to Chase when a state lasts too long.
 */
#include "game/enemies/fighters/ai_dodger.h"

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/character_move_root_anim.h"
#include "game/core/globals.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/melee/slash_ring.h"

COMPONENT(AI_Dodger, AI_Brain,
          FIELDS(meleeRange, leftSwordHit, rightSwordHit, slash, slash2, maxTimeOutOfRange,
                 maxJumpRange, jumpTime, jumpCurve, jumpXZCurve, jumpHeight, slamImpactTemplate,
                 slamAhead)
              CALLS(GetHit, OnDeath, Anim_LockInDashVector, Anim_StartAttackDash, Anim_ShowSlash,
                    Anim_DoDamage, Anim_EndAttackSwing, Anim_DashState, Anim_Jump, Anim_Footstep))

void AI_Dodger::onStart() {
    constexpr float turning = 0.6f;
    AI_Brain::onStart();
    need(*this, movement, anim, pathfinder);
    movement->turningTime = turning;
    movement->SetDefaultRotationOffset(180);  // paths lead backwards
}

// --- From state to state

bool AI_Dodger::SetState(AIState newState) {
    if (!AI_Brain::SetState(newState)) return false;
    stateTimer = 0;
    switch (newState) {
        case AIState::Attack: timer = 2 * Clock::stepTime; break;
        case AIState::PrepAttack:
            timer = 0.5f;
            // `secondAttack` picks the clip here, so it must be set before this state is entered.
            trigger(secondAttack ? "attack2" : "attack");
            break;
        case AIState::PrepJump:
            chooseDash();
            trigger("dash");
            break;
        case AIState::Land:
            timer = 0.5f;
            anim->setFloat("side", dot(object().right(), toPlayer()) > 0 ? 1 : 0);
            break;
        case AIState::MegaSlam:
            // `didJump` holds `fly` back until the clip calls `Anim_Jump`. The triggers are
            // cleared so that a pending swing can't start in place of the leap or after it.
            secondAttack = didJump = false;
            anim->clearTrigger("attack2");
            anim->clearTrigger("attack");
            stopMoving();
            trigger("jump");
            break;
        default: break;
    }
    return true;
}

void AI_Dodger::stopMoving() {
    pathfinder->StopMovement();
    movement->Stop();
}

void AI_Dodger::strikeOrChase() {
    SetState(playerDistance() < meleeRange ? AIState::PrepAttack : AIState::Chase);
}

// --- Each step

void AI_Dodger::onStep() {
    constexpr float longest = 4;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || state == AIState::Dead) return;
    // Starts over as soon as the player is within `maxJumpRange`, so only an unbroken absence
    // leads to a leap.
    outOfRangeTimer = playerDistance() > maxJumpRange ? outOfRangeTimer + Clock::stepTime : 0;
    countDown(timer, Clock::stepTime);
    stateTimer += Clock::stepTime;
    if (isEngaged && engagedValue < 1) {
        engagedValue += Clock::stepTime;
        anim->setFloat("engagement", engagedValue);
    }
    // The leap counts too: its wind-up and `jumpTime` together must stay under 4 seconds, or he
    // would leave MegaSlam in mid-air and `fly` would stop.
    if (stateTimer > longest && state != AIState::Idle && state != AIState::Chase)
        SetState(AIState::Chase);  // a clip was cut short
    act();
}

void AI_Dodger::act() {
    switch (state) {
        case AIState::Idle:
            if (!CanSeePlayer(fov, false)) return;
            EngageCombat();
            return strikeOrChase();
        case AIState::Chase: return chase();
        case AIState::Attack:
            if (timer > 0) turn(-dashVector, 40);
            return;
        case AIState::Dash:
            if (timer > 0) turn(dashVector, 50);
            return;
        case AIState::PrepJump: return turn(dashVector, 10);
        case AIState::Land:
            if (timer <= 0) strikeOrChase();
            return;
        default: return;
    }
}

void AI_Dodger::chase() {
    constexpr float nearTarget = 2;
    if (playerDistance() <= meleeRange) {
        stopMoving();
        SetState(AIState::PrepAttack);
    } else if (outOfRangeTimer >= maxTimeOutOfRange && DistanceToPoint(leapGoal()) > meleeRange) {
        // For a player who isn't safe the goal is `GetSafePos`, which may lie close to him; then
        // he walks on instead.
        SetState(AIState::MegaSlam);
    } else {
        pathfinder->MoveToPoint(playerPosition(), nearTarget);
    }
}

/// `speed`: share of the way a second.
void AI_Dodger::turn(Vec3 towards, float speed) {
    movement->UpdateRotation(speed * Clock::stepTime, towards, 0);
}

// --- His blades

void AI_Dodger::Anim_ShowSlash(int second) {
    Anim_DoDamage(second);
    const Ref<SlashRing>& arc = second == 1 ? slash2 : slash;
    if (arc) arc->Trigger(1);
    sound("SwordSwing");
}

void AI_Dodger::Anim_DoDamage(int second) {
    const Ref<SphereCollider>& blade = second == 1 ? rightSwordHit : leftSwordHit;
    if (blade) strikePlayer(object(), blade->object().pointToWorld(blade->centre), blade->radius);
}

void AI_Dodger::Anim_EndAttackSwing() {
    // In range, a first swing leads to a second, and a second to the dash. Beyond the range,
    // either leads to Chase.
    if (!secondAttack && playerDistance() < meleeRange) {
        secondAttack = true;
        SetState(AIState::PrepAttack);
        return;
    }
    secondAttack = false;
    SetState(playerDistance() > meleeRange ? AIState::Chase : AIState::PrepJump);
}

// --- The spring aside

void AI_Dodger::chooseDash() {
    // Taking away his forward direction leaves the side on which the player stands: with the
    // player 10 degrees to the right, it points 95 degrees to the right. If he faces the player
    // exactly, nothing is left and he dashes straight ahead at him.
    const Vec3 aside = unit(unit(flat(toPlayer())) - object().forward());
    if (!findClear(aside) && !findClear(-aside)) dashVector = unit(flat(toPlayer()));
}

/// That way, or a little beside it.
bool AI_Dodger::findClear(Vec3 way) {
    constexpr float angle = 5.625f;
    constexpr int tries = 8;
    if (way == Vec3(0)) return false;
    for (int i = 0; i < tries; ++i)
        for (const float side : {-1.0f, 1.0f}) {
            // Fans out from the middle: 0, then 5.625 degrees to either side, up to 39.375. The
            // first clear way wins, so the dash stays close to the wanted one.
            const Vec3 turned = turnAbout(axis::up, side * float(i) * angle) * way;
            if (!isClear(turned)) continue;
            dashVector = turned;
            return true;
        }
    return false;
}

/// Nothing in the way, and ground at its end.
bool AI_Dodger::isClear(Vec3 way) const {
    constexpr float reach = 4, depth = 3, height = 0.25f;
    if (!Globals::instance) return true;
    const LayerMask solid = Globals::instance->solidLayers;
    const Vec3 from = object().position() + axis::up * height + way;
    return !physics::ray(from, way, reach, solid) && physics::ray(from, -axis::up, depth, solid);
}

void AI_Dodger::Anim_DashState(int dashing) {
    SetState(dashing == 1 ? AIState::Dash : AIState::Land);
}

// --- The leap

void AI_Dodger::Anim_Jump() {
    didFall = didLand = false;
    didJump = true;
    jumpTween = 0;
    jumpStart = object().position();
    aimLeap();
}

Vec3 AI_Dodger::leapGoal() const {
    const PlayerGlobal& player = *PlayerGlobal::instance;
    return player.IsSafe() ? player.object().position() : player.GetSafePos();
}

void AI_Dodger::aimLeap() {
    constexpr float above = 10, depth = 30;
    const Vec3 goal = leapGoal();
    Vec3 way = goal - object().position();
    // Measured from where he is now: with a range of 20, a goal 50 away gives a point 20 away on
    // the same line.
    if (length(way) > maxJumpRange) way = unit(way) * maxJumpRange;
    jumpTrackedTarget = object().position() + way;
    if (!Globals::instance) return;
    // Starts 10 above the point and reaches 20 below it; if it meets no ground, the goal's own
    // height serves.
    const auto ground = physics::ray(jumpTrackedTarget + axis::up * above, -axis::up, depth,
                                     Globals::instance->solidLayers);
    jumpTrackedTarget.y = ground ? ground->point.y : goal.y;
}

void AI_Dodger::onFrame() {
    if (state == AIState::MegaSlam && didJump && PlayerGlobal::instance) fly();
}

void AI_Dodger::fly() {
    constexpr float aimsUntil = 0.1f, landsFrom = 0.9f, turning = 10;
    if (jumpTween >= 1) return;
    // Capped at exactly 1, so that the last frame reaches the end and the test for landing below
    // holds.
    jumpTween = std::min(jumpTween + Clock::frameTime() / jumpTime, 1.0f);
    // The aim follows the goal for the first tenth of the leap and is then fixed. With `jumpTime`
    // 1, the player has 0.9 seconds to get away.
    if (jumpTween <= aimsUntil) aimLeap();
    if (jumpTween > aimsUntil && !std::exchange(didFall, true)) anim->setTrigger("fall");
    if (jumpTween > landsFrom && !std::exchange(didLand, true)) anim->setTrigger("land");
    if (!didLand)
        movement->UpdateRotation(turning * Clock::frameTime(), jumpTrackedTarget - jumpStart, 0);
    // The height comes on top of the line between both ends, so `jumpCurve` must end at 0 and
    // `jumpXZCurve` at 1 for him to land on the target.
    object().setPosition(blend(jumpStart, jumpTrackedTarget, clamp01(jumpXZCurve(jumpTween))) +
                         axis::up * jumpCurve(jumpTween) * jumpHeight);
    if (jumpTween == 1) landSlam();
}

void AI_Dodger::landSlam() {
    constexpr float size = 0.75f, rest = 1.2f, rumbleRange = 30;
    const Vec3 place = object().position() + object().forward() * slamAhead;
    if (const auto impact = spawn(slamImpactTemplate, place, fromEuler({-90, 0, 0})))
        impact->setLocalScale(Vec3(size));
    stopMoving();
    ScreenShake::ShakeXY(4, 15, 12, 0);
    rumbleFrom(object().position(), 1, 0.15f, rumbleRange);
    SetState(AIState::Land);
    // Must follow `SetState`, which has just set the usual 0.5 seconds for Land.
    timer = rest;
}

// --- Others

void AI_Dodger::GetHit() {
    if (isEngaged) return;
    EngageCombat();
    strikeOrChase();
}

void AI_Dodger::OnDeath() {
    DisengageCombat();
    // `onStep` no longer acts for the dead, so a path under way is stopped here.
    stopMoving();
    setBool("dead", true);
    SetState(AIState::Dead);
}

void AI_Dodger::Anim_Footstep(int half) {
    sound(half ? "ChunkyDodgerHalfStep" : "ChunkyDodgerStep");
}
