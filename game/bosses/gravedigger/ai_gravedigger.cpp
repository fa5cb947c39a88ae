/*
 * Runs the boss as a state machine in which each state has one coroutine, its move. SetState
 * starts the move that moveOf names, and onStep advances it after the blows and the summoning have
 * had their turn. A move ends by setting another state, mostly by way of decideAttack, whose rest
 * leads to chooseAttack. Animation clips cut in from outside through the registered calls, so a
 * state can change while its move is still waiting. The arena, its light and the dissolving of
 * corpses are switched together when the fight starts, pauses or ends.
 */
#include "game/bosses/gravedigger/ai_gravedigger.h"

#include "engine/animation/animator.h"
#include "game/actors/corpses/ragdoll_control.h"
#include "game/actors/damageable.h"
#include "game/actors/hitters/pulse_pusher.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/character_move_root_anim.h"
#include "game/bosses/boss.h"
#include "game/core/base_key.h"
#include "game/weapons/melee/slash_ring.h"

// The names under HEARS are those that the moves await with clip(); a name must be the same in
// both places, or the move waits on.
COMPONENT(AI_Gravedigger, AI_Brain,
          FIELDS(friendly, fightTriggerRadius, fightActiveKey, musicStartedKey, arenaBounds,
                 roomCentre, slamPoint, slamPoint2, slashPoint, slamImpactPrefab, shockwavePrefab,
                 graveBlockerPrefab, zombiePrefab, swordSlash, overheadSlash, jumpSlash, ikSpeed,
                 timeBetweenZombies, maxZombies, timeBetweenZombiesCasual, fightLight, endLight,
                 flickerMaxTime, fightStart)
              CALLS(OnDeath, SlamImpact, ShowOverheadSlash, ShowSlash, ShowJumpSlash, DoSlashDamage,
                    Anim_SetCanRotate, AnimEnd, decideAttackSlowly, Anim_CheckFollowUpAttack,
                    Anim_EndSummon, Anim_StartSlamSound, Anim_StepRun, Anim_StepWalk, Anim_PrepSlam,
                    Anim_PrepJump, Anim_StartSwingJump)
                  HEARS(SlamAttack, StartJump, LandJump, SlashActive, EndSlash, ShovelJump_InAir,
                        ShovelJump_StopAim, ShovelJump_Slam))

void AI_Gravedigger::onStart() {
    AI_Brain::onStart();
    need(*this, control, ikControl, anim, pathfinder, dmg, rootMover, slamPoint, slashPoint,
         slamPoint2, pulser, swordSlash, overheadSlash, jumpSlash);
    control->SetDefaultRotationOffset(180);  // paths lead backwards
    // SetState starts moves only on a change, so the move of the first state is begun by hand.
    moves.begin(moveOf(state));
}

// --- The fight

void AI_Gravedigger::onStep() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (friendly || !player || state == AIState::Dead) return;
    if (!fightStart) {
        // Until he wakes nothing below runs: no blows, no summoning and no moves.
        guardSleep(dmg.get());
        if (playerDistance() < fightTriggerRadius) startFight();
        return;
    }
    showBossHealth(dmg.get());
    ikControl->LookAt(playerPosition(), ikValue);
    strikeWithShovel();
    raiseTheDead();
    moves.step();
}

void AI_Gravedigger::startFight() {
    fightStart = true;
    if (fightActiveKey) fightActiveKey->Unlock();
    shutArena();
    // The arena is shut by now, so this return skips the music alone.
    if (!musicStartedKey || musicStartedKey->IsUnlocked()) return;
    sound("Gravedigger_MusicStartNoIntro");
    musicStartedKey->Unlock();
}

void AI_Gravedigger::shutArena() {
    if (arenaBounds) arenaBounds->setOn(true);
    RagdollControl::dissolveCorpses = true;
    showFightLight();
}

void AI_Gravedigger::openArena() {
    if (arenaBounds) arenaBounds->setOn(false);
    RagdollControl::dissolveCorpses = false;
    hideBossHealth();
    endFightLight();
}

void AI_Gravedigger::onEnable() {
    AI_Brain::onEnable();
    // Undoes the opening by onDisable when he comes back in mid-fight; a dead one leaves the arena
    // open.
    if (fightStart && state != AIState::Dead) shutArena();
}

/// Whoever talks or picks something up during the fight stays shut in.
void AI_Gravedigger::onDisable() {
    AI_Brain::onDisable();
    if (fightStart && !IsPaused()) openArena();
}

void AI_Gravedigger::onDestroy() {
    AI_Brain::onDestroy();
    // The flag is static and would outlast him.
    if (fightStart) RagdollControl::dissolveCorpses = false;
}

void AI_Gravedigger::OnDeath() {
    logInfo("DIE CALLED");
    turnToPlayer(1);
    stop();
    clearTriggers();
    anim->setEnabled(true);
    anim->setTrigger("die");
    sound("GravediggerDeath");
    if (auto* key = object().get<BaseKey>()) key->Unlock();
    clearJunk();
    clearShots();
    // Once he is Dead, onStep returns at once, so the health bar, light and bounds have to be put
    // back here.
    openArena();
    isSpawningZombies = false;
    SetState(AIState::Dead);
}

// --- From state to state

bool AI_Gravedigger::SetState(AIState newState) {
    const bool isSet = AI_Brain::SetState(newState);
    // Stands before the check, so the weight is cleared even if the change was refused.
    if (oldState == AIState::Chase || oldState == AIState::Idle) ikControl->SetWeight(0);
    if (!isSet) return false;
    logInfo("Setstate Gravedigger: ", enumName(newState));
    moves.begin(moveOf(newState));
    return true;
}

Move AI_Gravedigger::moveOf(AIState newState) {
    switch (newState) {
        case AIState::Idle: return lookAround();
        case AIState::Chase: return chase();
        case AIState::ChaseToAttack: return runUp();
        case AIState::DecideAttack: return rest();
        case AIState::Attack: return slash();
        case AIState::Slam: return slam();
        case AIState::SwordSlam: return slamRepeatedly();
        case RunAttack: return slamRunning();
        case AIState::PrepJump: return crouch();
        case AIState::JumpSlam: return leap();
        case ShovelJump: return leapWithShovel();
        case Block: return hideBehindShovel();
        case CallTheDead: return callTheDead();
        default: return {};
    }
}

void AI_Gravedigger::breakOff() {
    // The leap with the shovel puts him on another layer and restores it only near its end; a leap
    // cut off before that would leave him there.
    object().setLayer("Enemy");
    AnimEnd();
}

Move AI_Gravedigger::lookAround() {
    while (true) {
        co_await nextStep;
        lookMore();
        chooseAttack(true);
    }
}

Move AI_Gravedigger::chase() {
    constexpr float walk = 0.2f, nearEnough = 8;
    float patience = 1;
    do {
        co_await nextStep;
        lookMore();
        follow(walk);
        // 8 is less than attackRange, so chooseAttack doesn't send him back to Chase from here.
        // Between two rounds it picks nothing and he walks on.
        if (playerDistance() < nearEnough) chooseAttack(true);
        // Another state has its own move by now; going on could let patience run out and replace
        // the attack just chosen.
        if (state != AIState::Chase) co_return;
        countDown(patience, Clock::stepTime);
    } while (patience > 0);
    fallBackOn();
}

Move AI_Gravedigger::runUp() {
    constexpr float arrived = 20;
    do {
        co_await nextStep;
        lookLess();
        follow(1);
    } while (pathfinder->DistanceToDestination() >= arrived);
    SetState(RunAttack);
}

/// Until his timer is out and he has chosen an attack.
Move AI_Gravedigger::rest() {
    while (true) {
        co_await nextStep;
        lookLess();
        countDown(timer, Clock::stepTime);
        // The loop has no exit of its own: the new state's move takes over. If nothing was chosen,
        // the timer is still out and the next step chooses again.
        if (timer <= 0) chooseAttack(true);
    }
}

/// The player keeps away from him.
void AI_Gravedigger::fallBackOn() {
    constexpr float farAway = 16;
    constexpr int mostDashes = 2;
    // At 18 units he dashes twice, as slamRunning counts, and the third time slams or leaps
    // instead. At 16 or less he does so at once.
    if (playerDistance() > farAway && dashCounter < mostDashes) {
        SetState(RunAttack);
        return;
    }
    dashCounter = 0;
    // slamsNext starts false, so the leap comes first, then the repeated slam, and so on in turn.
    SetState(std::exchange(slamsNext, !slamsNext) ? AIState::SwordSlam : ShovelJump);
}

/// A slam opens his first round only. Between two rounds he chooses nothing for once.
void AI_Gravedigger::chooseAttack(bool mayCallTheDead) {
    constexpr float badlyHurt = 0.6f;
    constexpr AIState order[] = {AIState::Slam, AIState::Attack, AIState::PrepJump};
    // Out of reach, attackNum stays as it is and the order goes on later from the same place.
    if (playerDistance() >= attackRange) {
        SetState(AIState::Chase);
        return;
    }
    if (mayCallTheDead && dmg->GetCurrentHealthPercent() < badlyHurt && zombieCooldown <= 0) {
        logInfo("willSpawnMinion");
        // Set before the state, because the leap reads it at its start to pick its goal. AnimEnd
        // later turns it into CallTheDead.
        willSpawnMinion = true;
        SetState(ShovelJump);
    } else if (attackNum < int(std::size(order))) {
        SetState(order[attackNum]);
    } else {
        attackNum = 0;
    }
    // Counts after the reset too: 0 slams, 1 slashes, 2 jumps, 3 picks nothing and becomes 1, so
    // the next round starts with the slash. Calling the dead also uses up a place.
    ++attackNum;
}

void AI_Gravedigger::decideAttack(float seconds) {
    stop();
    // The rest counts this same field down, so a later call shortens or lengthens a rest under
    // way.
    timer = seconds;
    SetState(AIState::DecideAttack);
}

// --- How he moves

void AI_Gravedigger::follow(float pace) {
    constexpr float nearTarget = 2;
    // Asked anew in each step of a move, since the player's position changes.
    control->maxSpeed = pace;
    pathfinder->MoveToPoint(playerPosition(), nearTarget);
}

void AI_Gravedigger::stop() {
    pathfinder->StopMovement();
    rootMover->Stop();
    anim->setFloat("speed", 0);
}

void AI_Gravedigger::turnToPlayer(float share) { control->UpdateRotation(share, toPlayer(), 0); }

/// Before a blow, for as long as his clip lets him.
void AI_Gravedigger::aim(float share) {
    lookLess();
    if (canRotate) turnToPlayer(share);
}

void AI_Gravedigger::lookMore() {
    // Rises to about half, which takes half a second at ikSpeed 1; onStep hands the value to the
    // look control.
    if (ikValue < 0.5f) ikValue += ikSpeed * Clock::stepTime;
}

void AI_Gravedigger::lookLess() {
    if (ikValue > 0) ikValue -= ikSpeed * Clock::stepTime;
}

/// Nothing that he had in mind comes later.
void AI_Gravedigger::clearTriggers() {
    for (const char* name : {"slamrepeat", "slash", "slash2", "slam", "runattack", "jump"})
        anim->setBool(name, false);
}
