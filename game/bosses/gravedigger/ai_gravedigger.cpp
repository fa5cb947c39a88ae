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

COMPONENT(AI_Gravedigger, AI_Brain,
          FIELDS(friendly, fightTriggerRadius, fightActiveKey, musicStartedKey, arenaBounds,
                 roomCentre, slamPoint, slamPoint2, slashPoint, slamImpactPrefab, shockwavePrefab,
                 graveBlockerPrefab, zombiePrefab, swordSlash, overheadSlash, jumpSlash, ikSpeed,
                 timeBetweenZombies, maxZombies, timeBetweenZombiesCasual, fightLight, endLight,
                 flickerMaxTime, fightStart)
              CALLS(OnDeath, SlamAttack, SlamImpact, StartJump, LandJump, ShowOverheadSlash,
                    ShowSlash, ShowJumpSlash, DoSlashDamage, SlashActive, Anim_SetCanRotate,
                    EndSlash, AnimEnd, decideAttackSlowly, Anim_CheckFollowUpAttack, Anim_EndSummon,
                    ShovelJump_InAir, ShovelJump_StopAim, ShovelJump_Slam, Anim_StartSlamSound,
                    Anim_StepRun, Anim_StepWalk, Anim_PrepSlam, Anim_PrepJump, Anim_StartSwingJump))

void AI_Gravedigger::onStart() {
    AI_Brain::onStart();
    need(*this, control, ikControl, anim, pathfinder, dmg, rootMover, slamPoint, slashPoint,
         slamPoint2, pulser, swordSlash, overheadSlash, jumpSlash);
    control->SetDefaultRotationOffset(180);  // paths lead backwards
}

// --- The fight

void AI_Gravedigger::onStep() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (friendly || !player || state == AIState::Dead) return;
    if (!fightStart) {
        guardSleep(dmg.get());
        if (playerDistance() < fightTriggerRadius) startFight();
        return;
    }
    showBossHealth(dmg.get());
    countDown(timer, Clock::stepTime);
    ikControl->LookAt(playerPosition(), ikValue);
    if (slashActive && canRotate) turnToPlayer(0.1f);
    strikeWithShovel();
    callTheDead();
    act();
}

void AI_Gravedigger::startFight() {
    fightStart = true;
    if (fightActiveKey) fightActiveKey->Unlock();
    shutArena();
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
    if (fightStart && state != AIState::Dead) shutArena();
}

/// Whoever talks or picks something up during the fight stays shut in.
void AI_Gravedigger::onDisable() {
    AI_Brain::onDisable();
    if (fightStart && !IsPaused()) openArena();
}

void AI_Gravedigger::onDestroy() {
    AI_Brain::onDestroy();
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
    openArena();
    isSpawningZombies = slashActive = false;
    SetState(AIState::Dead);
}

// --- From state to state

bool AI_Gravedigger::SetState(AIState newState) {
    const bool isSet = AI_Brain::SetState(newState);
    if (oldState == AIState::Chase || oldState == AIState::Idle) ikControl->SetWeight(0);
    if (!isSet) return false;
    logInfo("Setstate Gravedigger: ", enumNames(newState)[std::size_t(newState)]);
    enter(newState);
    return true;
}

void AI_Gravedigger::enter(AIState newState) {
    constexpr float rightSide = 0.2f;
    switch (newState) {
        case AIState::Attack: {
            slashActive = true;
            ++slashCount;
            const float side = dot(unit(toPlayer()), object().right());
            trigger(side < rightSide && slashCount < 3 ? "slash" : "slash2");
            timer = 3;
            break;
        }
        case AIState::DecideAttack:
            stop();
            slashCount = 0;
            break;
        case AIState::SwordSlam:
            stop();
            trigger("slam");
            setBool("slamrepeat", true);
            timer = 4;
            break;
        case AIState::Slam:
            stop();
            trigger("slam");
            timer = 2;
            break;
        case ShovelJump:
            stop();
            trackPoint = playerPosition();
            trigger("shoveljump");
            break;
        case RunAttack:
            ++dashCounter;
            stop();
            trigger("runattack");
            break;
        case AIState::PrepJump: trigger("jump"); break;
        case Block:
            stop();
            trigger("block");
            timer = 1;
            break;
        case AIState::Chase: timer = 1; break;
        case CallTheDead: startCalling(); break;
        default: break;
    }
}

void AI_Gravedigger::act() {
    constexpr float arrived = 20, closeBy = 6;
    switch (state) {
        case AIState::Idle: lookMore(); return chooseAttack(true);
        case AIState::Chase: return chase();
        case AIState::ChaseToAttack:
            lookLess();
            follow(1);
            if (pathfinder->DistanceToDestination() < arrived) SetState(RunAttack);
            return;
        case AIState::Attack:
            lookLess();
            if (timer <= 0) SetState(AIState::DecideAttack);
            return;
        case AIState::DecideAttack:
        case Block:
            lookLess();
            if (timer <= 0) chooseAttack(true);
            return;
        case AIState::SwordSlam:
        case AIState::Slam:
        case AIState::JumpSlam:
            lookLess();
            if (canRotate) turnToPlayer(state == AIState::SwordSlam ? 0.05f : 0.1f);
            return;
        case ShovelJump: return flyToTarget();
        case RunAttack: lookLess(); return follow(1);
        case CallTheDead:
            if (timer <= 0) SetState(AIState::DecideAttack);
            return;
        case AIState::Transform:
            lookLess();
            if (timer <= 0)
                SetState(AIState::DecideAttack);
            else if (timer <= 2.7f && playerDistance() < closeBy && slashCount <= 1)
                SetState(AIState::Attack);
            return;
        default: return;
    }
}

void AI_Gravedigger::chase() {
    constexpr float walk = 0.2f, nearEnough = 8;
    lookMore();
    follow(walk);
    if (playerDistance() < nearEnough)
        chooseAttack(true);
    else if (timer <= 0)
        fallBackOn();
}

/// The player keeps away from him.
void AI_Gravedigger::fallBackOn() {
    constexpr float farAway = 11;  // the way that he runs, and his shovel's reach
    constexpr int mostDashes = 2;
    if (playerDistance() > farAway && dashCounter < mostDashes) {
        SetState(RunAttack);
        return;
    }
    dashCounter = 0;
    SetState(std::exchange(slamsNext, !slamsNext) ? AIState::SwordSlam : ShovelJump);
}

void AI_Gravedigger::chooseAttack(bool mayCallTheDead) {
    constexpr float badlyHurt = 0.6f;
    constexpr AIState order[] = {AIState::Slam, AIState::Attack, AIState::PrepJump};
    if (playerDistance() >= attackRange) {
        SetState(AIState::Chase);
        return;
    }
    if (mayCallTheDead && dmg->GetCurrentHealthPercent() < badlyHurt && zombieCooldown <= 0) {
        logInfo("willSpawnMinion");
        willSpawnMinion = true;
        SetState(ShovelJump);
    } else {
        SetState(order[attackNum]);
        attackNum = (attackNum + 1) % int(std::size(order));
    }
}

void AI_Gravedigger::decideAttack(float seconds) {
    SetState(AIState::DecideAttack);
    timer = seconds;
}

// --- How he moves

void AI_Gravedigger::follow(float pace) {
    constexpr float nearTarget = 2;
    control->maxSpeed = pace;
    pathfinder->MoveToPoint(playerPosition(), nearTarget);
}

void AI_Gravedigger::stop() {
    pathfinder->StopMovement();
    rootMover->Stop();
    anim->setFloat("speed", 0);
}

void AI_Gravedigger::turnToPlayer(float share) { control->UpdateRotation(share, toPlayer(), 0); }

void AI_Gravedigger::lookMore() {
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
