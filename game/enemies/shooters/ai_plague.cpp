/*
 * Drives a bomb thrower who picks between a slam, a walk to a better place and a shot. onStep
 * moves the aim and the timers and then lets act work for the present state; decideAttack is where
 * most ways meet. His clips carry an attack on from there: they throw the bomb, start the slam,
 * let it land and send him back to deciding. aimIkOn, set by the states, tells whether his arm
 * follows the aim target.
 */
#include "game/enemies/shooters/ai_plague.h"

#include "engine/animation/animator.h"
#include "engine/animation/ik.h"
#include "engine/core/living.h"
#include "engine/render/particle_system.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/player_sensor.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/game_room.h"
#include "game/world/objects/pots/hurl_pot.h"

COMPONENT(AI_Plague, AI_Brain,
          FIELDS(meleeRange, monoShotRange, shootTime, plagueBomb, bombBone, aimIkTarget,
                 lookIkTarget, aimScale, turnCurve, impactSlamTemplate)
              CALLS(Anim_ShootBomb, Anim_FinishedShoot, Anim_StartSlam, Anim_Slam, calculateTurn))

namespace {

constexpr float nearPoint = 2;  // of the place where he shoots from
constexpr float aimingTurn = 2, slamTurn = 5;

}  // namespace

void AI_Plague::onStart() {
    constexpr float turning = 25;
    AI_Brain::onStart();
    need(*this, aimIk, control, pnodeTracker, anim, pathfinder, bombBone);
    // The targets must not move along with him, so they go to the contents of the room. From then
    // on he has to destroy them himself, as onDestroy does.
    for (SceneObject& target : living({aimIkTarget, lookIkTarget}))
        target.setParent(GameRoom::GetCurrentContents());
    aimIk->target = aimIkTarget;
    if (auto* look = object().getInChildren<LookAtSolver>()) look->target = lookIkTarget;
    control->SetDefaultRotationOffset(0);
    control->SetRotationSpeed(turning);
    decideAttack();
}

void AI_Plague::onDestroy() {
    AI_Brain::onDestroy();
    for (SceneObject& target : living({aimIkTarget, lookIkTarget})) target.destroy();
}

// --- From state to state

bool AI_Plague::SetState(AIState newState) {
    constexpr float untilNextShot = 0.5f;
    // Triggers and timers come after the base class has agreed, so a refused change leaves them as
    // they were.
    if (!AI_Brain::SetState(newState)) return false;
    logInfo("PLAGUE SET STATE: ", enumName(newState));
    switch (newState) {
        case AIState::Shoot:
            aimIkOn = true;
            // One "fire" for each time he enters this state; shoot sets it again once it is sent.
            didShoot = false;
            attackTimer = untilNextShot;
            trigger("prep_shoot");
            trigger("shoot");
            break;
        case AIState::PrepAttack:
            aimIkOn = false;
            attackTimer = untilNextShot;
            trigger("melee");
            break;
        case AIState::Idle: trigger("idle"); break;
        default: break;
    }
    return true;
}

void AI_Plague::decideAttack() {
    if (!PlayerGlobal::instance || !PlayerGlobal::instance->IsAlive()) return;
    const bool isNear = isInMeleeRange(), canShoot = isInReach();
    // The fight is over while the player is out of his reach.
    const bool reaches = isNear || canShoot;
    // Calls only on a change, not on each step that he decides.
    if (reaches != IsInCombat()) reaches ? EngageCombat() : DisengageCombat();
    // The order is the choice: the slam goes before the walk, the walk before the shot.
    // checkTrackedNodes changes the state itself and must stand before attackTimer, or he would
    // wait for the shot's pause before he sets off.
    if (isNear)
        SetState(AIState::PrepAttack);
    else if (!checkTrackedNodes() && attackTimer <= 0 && canShoot)
        SetState(AIState::Shoot);
}

/// Off to the place that belongs to the sensor with the player in it.
bool AI_Plague::checkTrackedNodes() {
    // On his way he keeps moveToPoint until he is there. It also lets decideAttack, called by
    // chase at the end, go on to the shot.
    if (state == AIState::Chase) return false;
    moveToPoint = pnodeTracker->GetTarget();
    return DistanceToPoint(moveToPoint) > nearPoint && SetState(AIState::Chase);
}

bool AI_Plague::isInMeleeRange() const {
    constexpr float above = 1;
    // The slam doesn't reach down: from a height of 3 he won't strike at a player at 1.5, however
    // near. A player above him counts by distance alone.
    return object().position().y - playerPosition().y <= above && playerDistance() < meleeRange;
}

bool AI_Plague::isInReach() const {
    logTrace("mono: ", playerDistance(), " monoShotR: ", monoShotRange);
    return pnodeTracker->PlayerIsInSensor() || playerDistance() < monoShotRange;
}

// --- Each step

void AI_Plague::onStep() {
    updateAimIk(aimIkOn);
    countDown(attackTimer, Clock::stepTime);
    countDown(timer, Clock::stepTime);
    act();
}

void AI_Plague::act() {
    switch (state) {
        case AIState::Idle: return decideAttack();
        case AIState::Chase: return chase();
        case AIState::Attack: return rotateTo(playerPosition(), slamTurn);
        case AIState::DecideAttack:
            rotateTo(playerPosition(), aimingTurn);
            calculateAiming();
            return decideAttack();
        case AIState::Shoot: return shoot();
        default: return;
    }
}

void AI_Plague::chase() {
    aimIkOn = false;
    const bool isThere = DistanceToPoint(moveToPoint) < nearPoint;
    anim->setFloat("speed", isThere ? 0 : 1);
    if (!isThere) {
        pathfinder->MoveToPoint(moveToPoint, nearPoint);
        return;
    }
    // Drops what is left of the pause, so he can shoot as soon as he arrives.
    attackTimer = 0;
    decideAttack();
}

void AI_Plague::shoot() {
    // The player may have gone to another sensor. The state is Chase then, and the rest of the
    // shot must not run.
    if (checkTrackedNodes()) return;
    calculateAiming();
    rotateTo(playerPosition(), aimingTurn);
    // The timer comes from Anim_ShootBomb, so shootTime counts from the last bomb and not from the
    // start of this state.
    if (!didShoot && timer <= 0) {
        trigger("fire");
        didShoot = true;
    }
    if (isInMeleeRange()) SetState(AIState::PrepAttack);
}

// --- Turning and aiming

void AI_Plague::calculateTurn() {
    constexpr float beside = 0.2f;
    const Vec3 way = unit(toPlayer());
    // 0.2 is about 78 degrees to either side; within that he needs no turning clip.
    if (dot(object().forward(), way) >= beside) return;
    const bool left = dot(object().right(), way) < 0;
    logInfo(left ? "TURN LEFT" : "TURN RIGHT");
    trigger(left ? "turn_left" : "turn_right");
}

void AI_Plague::rotateTo(Vec3 point, float speed) {
    constexpr float jerks = 1.2f, slowest = 0.1f;  // a second; of the speed
    turnCurveTween += jerks * Clock::stepTime;
    if (turnCurveTween > 1) turnCurveTween = 0;
    const float now = heading(object().forward());
    // The curve makes him turn in jerks, starting over about every 0.83 seconds, and slowest keeps
    // him moving where it is 0. It is a share of the angle that is left: with a step of 0.02, a
    // speed of 2 and the curve at 1 it is 0.044, about 4 of 90 degrees.
    const float share = Clock::stepTime * speed * (turnCurve(turnCurveTween) + slowest);
    const float turn = angleDifference(now, heading(point - object().position())) * clamp01(share);
    object().setRotation(turnAbout(axis::up, now + turn));
    control->AbsorbCurrentAngle();
}

void AI_Plague::calculateAiming() {
    constexpr float follow = 4, headHeight = 2;  // share of the way a second
    const float away = std::max(playerDistance(), 1.0f);
    // Straight ahead of his body and not at the player, so the weapon swings round only as fast as
    // rotateTo turns him. His look does follow the player.
    const Vec3 aim = object().position() + flat(object().forward()) * away;
    const auto lead = [](const Ref<SceneObject>& target, Vec3 place) {
        if (target)
            target->setPosition(
                blend(target->position(), place, clamp01(follow * Clock::stepTime)));
    };
    // Higher the nearer the player is: an aimScale of 20 gives 10 at a distance of 2, and 1 at 20.
    // The lower limit of 1 for away keeps the division from running off.
    lead(aimIkTarget, aim + axis::up * (aimScale / away));
    lead(lookIkTarget, playerPosition() + axis::up * headHeight);
}

void AI_Plague::updateAimIk(bool on) {
    // Rises by a share of what is missing, so ever more slowly, but falls evenly: from 1 to 0 in
    // 0.2 seconds.
    constexpr float rise = 3, fall = 5;  // a second
    aimIk->weight = on ? blend(aimIk->weight, 1, clamp01(rise * Clock::stepTime))
                       : std::max(0.0f, aimIk->weight - fall * Clock::stepTime);
}

void AI_Plague::onLateFrame() {
    // Kept for Anim_ShootBomb, which throws from this pose and not from where the bone is at the
    // moment of its call.
    bombSpawnPos = bombBone->position();
    bombSpawnRotation = bombBone->rotation();
}

// --- Told by his clips

void AI_Plague::Anim_ShootBomb() {
    constexpr float lob = 100, highest = 20;
    timer = shootTime;
    const Ref<HurlPot> bomb = spawn(plagueBomb, bombSpawnPos);
    if (bomb) {
        // A near throw goes high and a far one flat: 5 at a distance of 20, 20 at 5, and no more
        // than that when he is nearer.
        bomb->maxHeight = std::min(lob / std::max(playerDistance(), 1.0f), highest);
        bomb->ThrowAt(playerPosition());
    }
    if (auto* smoke = bombBone->getInChildren<ParticleSystem>()) {
        smoke->object().setPose(bombSpawnPos, bombSpawnRotation);
        smoke->play();
    }
    sound("PlagueBoyFireGun");
    ScreenShake::ShakeXY(6, 20, 6, 0, &object());
}

void AI_Plague::Anim_FinishedShoot() { SetState(AIState::DecideAttack); }

void AI_Plague::Anim_StartSlam() { SetState(AIState::Attack); }

void AI_Plague::Anim_Slam() {
    constexpr float ahead = 4;
    sound("PlagueBoySlam");
    ScreenShake::ShakeXY(6, 12, 12, 0, &object());
    // Leaves Attack, and with it the turning towards the player, once the blow has landed.
    SetState(AIState::GrabSword);
    spawn(impactSlamTemplate, object().position() + object().forward() * ahead,
          fromEuler({-90, 0, 0}));
}
