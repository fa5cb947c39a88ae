/*
 * Runs a melee fighter as a state machine. Each step counts down his timers, tells the animator
 * how fast he moves, eases his gaze and then runs the branch for the present state. SetState is
 * the gate between states: it may refuse, and once a change is accepted, enter does the work of
 * arriving. Most roads lead back to revertToChase, which picks a leap or a chase, with or without
 * a running blow at its end. `timer` is shared by the pause, the side steps, the decision, the
 * stagger and the birth, so whoever starts one of these has to set it too.
 */
#include "game/enemies/fighters/ai_grunt.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "game/actors/corpses/ragdoll_control.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_animation.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/ai_patrol.h"
#include "game/ai/ai_sibling.h"
#include "game/enemies/pots/damageable_pot_character.h"
#include "game/weapons/melee/slash_ring.h"

COMPONENT(AI_Grunt, AI_Wanderer,
          FIELDS(observeRange, attackRange, timeToBeLost, maxSlowTimer, maxCanAttackTimer,
                 canChangeMind, takesTurns, nearSideStep, weaponHitbox, hitRadius, slashMesh,
                 attackRotationOffset, chanceToDoRunningAttack, backstepChanceAfterAttack,
                 backstepChanceAfterStun, jumpAttackRange, jumpAttackGap, jumpAttackChance,
                 maxJumpAttackTime, jumpHeight, jumpCurve, jumpXZCurve, jumpSlamImpactTemplate)
              CALLS(ZombieSpawn, GetHit, Stagger, OnDeath, Fear, JumpAttackStart, JumpAttackEnd,
                    EndBackstep))
COMPONENT(AI_BigBoy, AI_Grunt)

void AI_Grunt::onStart() {
    constexpr float turning = 5;
    AI_Wanderer::onStart();
    need(*this, control, anim, animationControl, body, lookIk, hunter, dmg, weaponHitbox);
    // Read before the next line halves it. A control speed of 6 gives a running speed of 6 and a
    // maxSpeed of 3, so the animator's "speed" is 1 at a walk and 2 at a full run.
    movementSpeed = control->maxSpeed;
    maxSpeed = control->maxSpeed = movementSpeed / 2;
    control->SetDefaultRotationOffset(0);
    control->SetRotationSpeed(turning);
    control->SetShouldUpdateRotation(true);
    if (alwaysKnowWherePlayerIs) EngageCombat();
}

void AI_Grunt::setAnimSpeed(float speed) { anim->setFloat("speed", speed); }

void AI_Grunt::setRootMotion(bool on) {
    on ? animationControl->TurnOnRootMotion() : animationControl->TurnOffRootMotion();
}

// --- From state to state

bool AI_Grunt::isSideStepping() const {
    return state == AIState::SideStepLeft || state == AIState::SideStepRight;
}

// Once the timer has run out he no longer counts as staggered, though the state is still
// Interrupt. That is what lets EndStagger lead him out of it.
bool AI_Grunt::isStaggered() const { return state == AIState::Interrupt && timer > 0; }

bool AI_Grunt::SetState(AIState newState) {
    // Calls from clips, siblings or blows bounce off here until the stagger is over; death alone
    // gets through.
    if (isStaggered() && newState != AIState::Dead) return false;
    // Idling and side steps lower the speed, so a change of state first restores it, and enter may
    // lower it again. It is 0 before onStart, when there may be no control to set.
    if (movementSpeed > 0) control->maxSpeed = movementSpeed;
    // The old state must be read before the base class replaces it.
    const bool wasCarried = isSideStepping() || state == AIState::BackStep;
    if (!AI_Wanderer::SetState(newState)) {
        logInfo("Failed to set state: ", enumName(newState));
        return false;
    }
    // Comes before enter, which turns root motion on again when one side step follows another.
    if (wasCarried) setRootMotion(false);
    // This is only the goal; updateLook eases the real weight towards it. In a hop or a leap his
    // head follows the clip.
    ikWeight = newState == AIState::BackStep || newState == AIState::Jump ? 0 : 1;
    setBool("strafe", isSideStepping());
    // Else he looks where he goes.
    const bool facesPlayer = isSideStepping() || newState == AIState::DecideAttack ||
                             (newState == AIState::Attack && !doRunningAttackNext);
    // Without the automatic turning, sideStep and aimAttack turn him towards the player
    // themselves. A running blow keeps it on.
    if (control) control->SetShouldUpdateRotation(!facesPlayer);  // else he hasn't started
    enter(newState);
    return true;
}

// Reached only after a change was accepted, so a refused one leaves no trace here. Of the timers
// just the stagger's is set here: circle, sideStep, randomlyChangeMind and ZombieSpawn set theirs
// before they ask for the state.
void AI_Grunt::enter(AIState newState) {
    constexpr float staggerTime = 1.5f, nearTarget = 2;
    switch (newState) {
        case AIState::Idle:
            control->maxSpeed = movementSpeed / 2;
            DisengageCombat();
            break;
        case AIState::Pause: pathfinder->StopMovement(); break;
        case AIState::Feared: DisengageCombat(); break;
        case AIState::Chase:
        case AIState::ChaseToAttack: beginChase(); break;
        case AIState::PathTest: pathfinder->MoveToPoint(playerPosition(), nearTarget); break;
        case AIState::Attack: beginAttack(); break;
        case AIState::BackStep:
            trigger("backstep");
            sound("Grunt_BackStep");
            break;
        case AIState::SideStepLeft:
        case AIState::SideStepRight: setRootMotion(true); break;
        case AIState::Interrupt: timer = staggerTime; break;
        default: break;
    }
}

void AI_Grunt::beginChase() {
    constexpr float noStalking = 1.5f, noWaiting = 1;  // so often he doesn't hesitate
    endWandering();
    if (!IsInCombat()) EngageCombat();
    // Taking a fixed amount off the random time makes some results negative, which means no
    // hesitation. With the default of 6 the stalking lasts from -1.5 to 4.5 seconds, so about a
    // quarter of the chases start at a run; with 5 for the wait, about a fifth allow a blow at
    // once.
    slowTimer = chance().range(0.0f, maxSlowTimer) - noStalking;
    canAttackTimer = chance().range(0.0f, maxCanAttackTimer) - noWaiting;
    if (slowTimer > 0) anim->setBool("engaged", false);
}

/// Whatever he has done before, he goes on from here. Only a stagger ends his fear.
void AI_Grunt::revertToChase() {
    constexpr float untilChangeOfMind = 2;
    // SetState would refuse during a stagger anyway, but the timer set at the end would then
    // stretch the stagger to 2 seconds.
    if (state == AIState::Dead || state == AIState::Feared || isStaggered()) return;
    if (wantsToLeap()) return doJumpAttack();
    // The flag outlives this chase if the blow doesn't come about: it is ApplyDamage that clears
    // it.
    if (chanceToDoRunningAttack > 0 && chance().value() < chanceToDoRunningAttack)
        doRunningAttackNext = true;
    SetState(AIState::ChaseToAttack);
    timer = untilChangeOfMind;
}

// --- Each step

void AI_Grunt::onStep() {
    constexpr float calmest = 0.5f;
    // Without a player the whole step is left out, so his timers stand still as well.
    if (!PlayerGlobal::instance) return;
    countDown(timer, Clock::stepTime);
    countDown(pathfindingBreakTimer, Clock::stepTime);
    // Side steps set a pace of their own, and maxSpeed is 0 before the start, which would divide
    // by zero. This runs before act so that the pace of stalkOrRun has the last word.
    if (!isSideStepping() && maxSpeed > 0) {
        const float speed = glm::length(flat(body->velocity())) / maxSpeed;
        setAnimSpeed(state == AIState::Idle ? std::min(speed, calmest) : speed);
    }
    updateLook();
    act();
}

void AI_Grunt::lookAtPlayer(float weight) { lookIk->LookAt(playerPosition(), weight); }

void AI_Grunt::updateLook() {
    constexpr float masterEase = 20, ease = 30, leaveEase = 5, leave = 2;  // a second
    lookIk->masterWeight = blend(lookIk->masterWeight, ikWeight, masterEase * Clock::stepTime);
    if (CanSeePlayer(false) && IsInCombat()) {
        lookIk->SetWeight(blend(lookIk->GetWeight(), ikWeight, ease * Clock::stepTime));
        lookAtPlayer(1);
    } else {
        // Easing alone would creep ever more slowly towards 0, so a steady 2 a second comes off as
        // well.
        const float weight = lookIk->GetWeight() - leave * Clock::stepTime;
        lookIk->SetWeight(blend(weight, 0, leaveEase * Clock::stepTime));
    }
}

void AI_Grunt::act() {
    switch (state) {
        case AIState::Idle: return beIdle();
        case AIState::Feared: return updateWander();
        case AIState::Pause:
            if (timer <= 0) SetState(AIState::Idle);
            return;
        case AIState::PathTest: return testPath();
        case AIState::Chase: return chaseToRange(observeRange);
        case AIState::ChaseToAttack:
            chaseToRange(attackRange);
            // A promised running blow isn't given up for a pause.
            if (canChangeMind && !doRunningAttackNext) randomlyChangeMind();
            return;
        case AIState::SideStepLeft:
        case AIState::SideStepRight: return sideStep();
        case AIState::DecideAttack:
            if (timer > 0) return;
            // The 2 to spare allow for the player's steps during the circling: with a range of 3.5
            // he still strikes or circles at 5.4, and goes back to the chase from 5.5 on.
            return playerDistance() < attackRange + 2 ? strikeOrCircle() : revertToChase();
        case AIState::Attack: return updateAttack();
        case AIState::BackStep: return setRootMotion(!finishedBackstep);
        case AIState::Jump: return fly();
        case AIState::Interrupt:
            if (timer <= 0) EndStagger();
            return;
        case AIState::BeingBorn:
            if (timer > 0) return;
            EngageCombat();
            return revertToChase();
        default: return;
    }
}

// --- At ease

void AI_Grunt::beIdle() {
    // The break after a failed search keeps him from swinging between Idle and PathTest at each
    // step. One who always knows where the player is needs neither sight nor the break.
    if (alwaysKnowWherePlayerIs || (pathfindingBreakTimer <= 0 && CanSeePlayer(fov, false)))
        SetState(AIState::PathTest);
    else if (patrol && patrol->HasPatrolRoute())
        patrol->FollowPatrolRoute();
    else if (wanderIdle)
        updateWander();
}

/// He has noticed the player: is there a way to him?
void AI_Grunt::testPath() {
    constexpr float nearTarget = 2, pause = 1;
    if (CanSeePlayer(false)) control->TakeMovementInput(-awayFromPlayer(), 1);
    // Nobody looks for a way to where he is already.
    if (pathfinder->HasPath() || playerDistance() <= nearTarget) return revertToChase();
    // The path was asked for on entering the state. Who always knows keeps asking until there is
    // one; the others go back to Idle and notice nobody for a second.
    if (alwaysKnowWherePlayerIs) {
        pathfinder->MoveToPoint(playerPosition(), nearTarget);
        return;
    }
    pathfindingBreakTimer = pause;
    SetState(AIState::Idle);
}

// --- The chase

void AI_Grunt::chaseToRange(float range) {
    // With an attack range of 3.5 he starts a running blow below 10.5, strikes or circles below
    // 3.5, and circles below 7 if something blocks his way. The running blow is tested first
    // because it starts from farthest away and doesn't wait for canAttackTimer.
    constexpr float runUp = 3, closeBy = 2;        // attack ranges
    constexpr float shortest = 0.4f, longest = 1;  // seconds
    // He walks to where he believes the player to be, while the tests below measure the distance
    // to where the player is.
    const Vec3 goal = hunter->GetLastKnownPlayerPosition();
    pathfinder->MoveToPoint(goal, range);
    stalkOrRun();
    if (doRunningAttackNext && playerDistance() < attackRange * runUp && !isAnotherWindingUp()) {
        canAttackTimer = 0;
        startAttack();
    } else if (playerDistance() < attackRange) {
        strikeOrCircle();
    } else if (playerDistance() < attackRange * closeBy && isHeldUp(-awayFromPlayer())) {
        circle(chance().range(shortest, longest));  // others stand before him
    } else if (!alwaysKnowWherePlayerIs) {
        losePlayer();
    }
}

void AI_Grunt::stalkOrRun() {
    constexpr float stalkingFriction = 0.6f, stalkingPace = 0.5f;
    // Not at the start: only then does the movement fit it to the length of a step.
    if (slowDownMultiplier <= 0) slowDownMultiplier = control->slowDownMultiplier;
    // The stalking time passes only here, during a chase. A promised running blow skips what is
    // left of it.
    if (slowTimer > 0 && !doRunningAttackNext) {
        slowTimer -= Clock::stepTime;
        control->slowDownMultiplier = stalkingFriction;
        setAnimSpeed(stalkingPace);
    } else {
        control->maxSpeed = movementSpeed;
        control->slowDownMultiplier = slowDownMultiplier;
        setBool("engaged", true);
    }
}

void AI_Grunt::strikeOrCircle() {
    constexpr float shortest = 0.4f, longest = 1;
    // The wait isn't counted down anywhere: it is handed to circle as its length. A wait of 2.4
    // becomes 2.4 seconds of side steps and leaves 0, so the next decision is a blow, unless
    // another grunt is winding up; then he draws a new short wait.
    if (canAttackTimer <= 0) {
        if (!isAnotherWindingUp()) return startAttack();
        canAttackTimer = chance().range(shortest, longest);
    }
    circle(std::exchange(canAttackTimer, 0.0f));
}

void AI_Grunt::circle(float seconds) {
    timer = seconds;
    SetState(chance().range(0, 100) < 50 ? AIState::SideStepLeft : AIState::SideStepRight);
}

void AI_Grunt::losePlayer() {
    constexpr float nearGoal = 3;
    // Both must hold without a break, near the goal and no sight of the player; a single step
    // without either starts the count again.
    const bool isLost = !CanSeePlayer(false) && pathfinder->DistanceToDestination() < nearGoal;
    lostTimer = isLost ? lostTimer + Clock::stepTime : 0;
    if (lostTimer >= timeToBeLost) SetState(AIState::Idle);
}

void AI_Grunt::randomlyChangeMind() {
    constexpr float interval = 2, pause = 1, farAway = 2;  // attack ranges
    // Near the player the timer stays at 0, so the coin is tossed as soon as he is more than two
    // ranges away, and every 2 seconds from then on. Heads, he pauses for a second and falls back
    // to Idle, where he has to notice the player anew.
    if (timer > 0 || playerDistance() <= attackRange * farAway) return;
    timer = interval;
    if (chance().range(0, 100) >= 50) return;
    timer = pause;
    SetState(AIState::Pause);
}

void AI_Grunt::sideStep() {
    constexpr float pace = 0.5f, slower = 0.4f, untilDecision = 0.01f, turning = 0.2f;
    constexpr float striking = 0.8f;  // of his attack range
    constexpr float round = 90;       // degrees
    if (timer <= 0) {
        pathfinder->StopMovement();
        timer = untilDecision;
        SetState(AIState::DecideAttack);
        return;
    }
    setAnimSpeed(pace);
    control->maxSpeed = movementSpeed * slower;
    const bool isLeft = state == AIState::SideStepLeft;
    // Round the player, and by `nearSideStep` away from him when he is too near for a blow.
    const float share = clamp01(playerDistance() / (attackRange * striking));
    // With a range of 3.5 the full circle begins at 2.8. If nearSideStep is 30, a player 1.4 away
    // gives a share of 0.5 and 60 degrees from straight back; from 2.8 on it is 90, neither nearer
    // nor farther.
    const float angle = glm::mix(nearSideStep, round, share);
    const Vec3 way = turnAbout(axis::up, isLeft ? -angle : angle) * awayFromPlayer();
    // Changing sides leaves the timer alone, so a wall doesn't prolong the circling.
    if (isHeldUp(way)) SetState(isLeft ? AIState::SideStepRight : AIState::SideStepLeft);
    control->TakeMovementInput(way, 1);
    control->UpdateRotation(turning, awayFromPlayer(), attackRotationOffset);
}

/// By a wall or another enemy.
bool AI_Grunt::isHeldUp(Vec3 way) const {
    constexpr float slowest = 1;
    // Compares the speed he wants along the way with what the body achieves. Wanting 3 and getting
    // 1 is held up, as 1 is less than 1.5. Wishes of 1 or less don't count, or he would seem
    // blocked whenever he sets off.
    const float wanted = glm::dot(control->velocity, way);
    return wanted > slowest && glm::dot(body->velocity(), way) < wanted / 2;
}

// --- Others

/// Who runs in fear doesn't fight, whoever strikes or calls him.
void AI_Grunt::EngageCombat() {
    if (state != AIState::Feared) AI_Wanderer::EngageCombat();
    // The siblings are woken even when he himself is too frightened to fight.
    if (siblings) siblings->WakeSiblings();
}

void AI_Grunt::CommunicateTargetPosition(Vec3) {
    // Only an idle one answers; in other states the call would break off what he is doing.
    if (state == AIState::Idle) revertToChase();
}

void AI_Grunt::WakeSibling() {
    EngageCombat();
    if (state == AIState::Idle) revertToChase();
}

void AI_Grunt::ZombieSpawn() {
    constexpr float rising = 2;
    sound("GravediggerMinionSpawn");
    timer = rising;
    // A fresh copy may not have been through onStart, so what is needed at once is looked up here.
    anim = object().getInChildren<Animator>();
    animationControl = object().getInChildren<AI_Animation>();
    animationControl->Zombie();
    SetState(AIState::BeingBorn);
}

// --- Being hit

void AI_Grunt::GetHit() {
    EngageCombat();
    if (state == AIState::Idle) revertToChase();
    trigger("takedamage");
}

void AI_Grunt::Stagger() {
    // A second stagger during the first still halts him, but SetState refuses it, so the 1.5
    // seconds don't start again.
    attackTimer = 0;
    letClipsMoveHim();
    SetState(AIState::Interrupt);
    setBool("hit", true);
}

void AI_Grunt::EndStagger() {
    // Has to come first: while time is left, SetState and revertToChase would turn down all that
    // follows.
    timer = 0;
    setRootMotion(false);
    setBool("hit", false);
    if (tryBackstep(backstepChanceAfterStun)) return;
    // A pot with health left protects him: he is badly hurt only at a health of 1 or less without
    // one. Then he flees half the time.
    const auto* pot = object().get<DamageablePotCharacter>();
    const bool isBadlyHurt =
        dmg->IsAlive() && dmg->GetCurrentHealth() <= 1 && !(pot && pot->HasPotHP());
    if (isBadlyHurt && chance().range(0, 100) < 50)
        getFeared();
    else
        revertToChase();
}

/// Where corpses dissolve, nobody runs from the battle.
void AI_Grunt::getFeared() {
    if (RagdollControl::dissolveCorpses)
        revertToChase();
    else
        SetState(AIState::Feared);
}

void AI_Grunt::OnDeath() {
    DisengageCombat();
    setBool("dead", true);
    SetState(AIState::Dead);
}

// --- AI_BigBoy

void AI_BigBoy::onStep() {
    AI_Grunt::onStep();
    // updateLook turns his eyes to the player only while he sees him; here it is enough to be in
    // combat.
    if (IsInCombat()) lookAtPlayer(1);
}
