/*
 * Decisions and clips take turns here. `onStep` runs the timers, the hit check and the action of
 * the current state; `SetState` starts clips through triggers, and the clips call back to end a
 * blow or release the jar. `decideAttack` is the hub: blows, throws, rests and interruptions come
 * back to it, and it picks Attack, Wait or Chase. `timer` is shared between states, so its meaning
 * depends on the state that set it.
 */
#include "game/enemies/fighters/ai_brute.h"

#include "engine/animation/animator.h"
#include "engine/animation/ik.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/character_move_root_anim.h"
#include "game/core/spawn_part.h"
#include "game/rooms/game_room.h"
#include "game/weapons/melee/slash_ring.h"
#include "game/world/objects/pots/hurl_pot.h"

COMPONENT(AI_Brute, AI_Brain,
          FIELDS(attackRange, minAttackRange, maxAttackRange, bombMinRange, bombMaxRange,
                 maxRageTime, floorHeight, weaponHitbox, hitRadius, weaponBone, shieldBone,
                 bombBone, swingSlash, slamSlash, slamImpactTemplate, brokenShieldTemplate,
                 throwBombTemplate, hasShield)
              CALLS(GetHit, ShieldBroken, OnDeath, Attack, Anim_StartHitCheck, Anim_AttackImpact,
                    Anim_EndAttack, Anim_ThrowBomb, Step, updateAttackRange))

void AI_Brute::onStart() {
    constexpr float turning = 0.6f;
    AI_Brain::onStart();
    need(*this, movement, pathfinder, anim, weaponHitbox, dmg, weaponBone, bombBone, shieldBone,
         bipedIk);
    movement->turningTime = turning;
    movement->SetDefaultRotationOffset(180);  // paths lead backwards
}

// --- From state to state

bool AI_Brute::SetState(AIState newState) {
    // While an interruption lasts, only death gets through. The base class may refuse as well, so
    // a caller can't take the change for granted.
    if (state == AIState::Interrupt && timer > 0 && newState != AIState::Dead) return false;
    if (!AI_Brain::SetState(newState)) return false;
    const auto names = enumNames(newState);
    logInfo("SetState( ", names[std::size_t(newState)], " ) from: ", names[std::size_t(oldState)]);
    // Reset before `enter`, because `beginBlow` switches it off again for Attack.
    useBodyIk = true;
    enter(newState);
    return true;
}

void AI_Brute::enter(AIState newState) {
    switch (newState) {
        case AIState::Idle:
        case AIState::Wait:
            pathfinder->StopMovement();
            movement->Stop();
            break;
        case AIState::Chase:
            attackCounter = 0;
            rageTimer = 0;
            break;
        case AIState::Attack: beginBlow(); break;
        case AIState::EndAttack:
            anim->clearTrigger("attack");
            anim->clearTrigger("attack2");
            break;
        case AIState::Interrupt:
            attackCooldown = 0;
            attackCounter = 0;
            timer = 0.25f;
            trigger("break");
            break;
        case AIState::Throw: takeJar(); break;
        default: break;
    }
}

void AI_Brute::beginBlow() {
    constexpr float shortest = 3, longest = 6;  // seconds of rest after a pair
    timer = 0.15f;
    useBodyIk = false;
    // The first blow leaves the counter at 1 and sets no rest, so `decideAttack` can go straight
    // on to the second. That one puts the counter back to 0 and draws 3 to 6 seconds of rest.
    if (++attackCounter == 1) {
        trigger("attack");
        return;
    }
    attackCounter = 0;
    attackCooldown = chance().range(shortest, longest);
    trigger("attack2");
    sound("BrutePrepSecondAttack");
}

void AI_Brute::decideAttack() {
    constexpr float closeBy = 1.25f;  // attack ranges
    constexpr int followsUp = 60;     // percent of the times he doesn't
    // A clip still playing may call this after his death.
    if (state == AIState::Dead) return;
    movement->maxSpeed = 1;
    logInfo("Decide Attack RANGE: ", attackRange);
    // After a first blow, about 40 times in 100, he strikes again however far away the player is.
    const bool follows = attackCounter == 1 && chance().range(0, 100) > followsUp;
    // With a range of 6 he strikes at anything under 7.5. That is wider than the 6 at which
    // `chase` stops, so arriving doesn't send him back to Chase.
    if (playerDistance() < closeBy * attackRange || follows)
        SetState(attackCooldown > 0 ? AIState::Wait : AIState::Attack);
    else
        SetState(AIState::Chase);
    updateAttackRange();
}

void AI_Brute::updateAttackRange() { attackRange = chance().range(minAttackRange, maxAttackRange); }

// --- Each step

void AI_Brute::onStep() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || state == AIState::Dead) return;
    for (float* one : {&attackCooldown, &sfxStep, &sfxAttack, &timer, &throwCooldown})
        countDown(*one, Clock::stepTime);
    aimJar();
    if (hitCheckTimer > 0) {
        // The timer is tested before it is counted down, so even a step longer than the 0.01
        // seconds set by the clip strikes once.
        countDown(hitCheckTimer, Clock::stepTime);
        strikePlayer(object(), weaponHitbox->position(), hitRadius * object().localScale().x);
    }
    act();
    bendToPlayer();
}

void AI_Brute::act() {
    constexpr float turning = 5;
    switch (state) {
        case AIState::Idle:
            if (isPlayerOnOtherFloor() || !CanSeePlayer(fov, false)) return;
            EngageCombat();
            SetState(AIState::Chase);
            return;
        case AIState::Chase: return chase();
        case AIState::Attack:
            // He keeps his direction for the first 0.15 seconds, then turns after the player until
            // the impact moves him on to EndAttack.
            if (timer <= 0) movement->UpdateRotation(turning * Clock::stepTime, toPlayer(), 0);
            return;
        case AIState::Interrupt:
            dropJar();
            if (timer <= 0) decideAttack();
            return;
        case AIState::Throw: return holdJar();
        case AIState::Wait: return circle();
        default: return;
    }
}

void AI_Brute::chase() {
    constexpr float nearTarget = 2;
    if (playerDistance() <= attackRange) {
        pathfinder->StopMovement();
        return decideAttack();
    }
    if (rageTimer >= maxRageTime) {
        if (isPlayerOnOtherFloor() && pathfinder->PathFailed()) return giveUp();
        SetState(AIState::Throw);
        return;
    }
    // Rage waits for the throw cooldown, and entering Chase resets it. With `maxRageTime` 4 a
    // throw needs 4 seconds within one chase, not counting the cooldown.
    if (throwCooldown <= 0) rageTimer += Clock::stepTime;
    if (PlayerGlobal::instance->IsAlive()) pathfinder->MoveToPoint(playerPosition(), nearTarget);
}

bool AI_Brute::isPlayerOnOtherFloor() const {
    return floorHeight > 0 && std::abs(toPlayer().y) > floorHeight;
}

/// He would throw his jars out of the player's sight for ever.
void AI_Brute::giveUp() {
    // Idle ignores a player on another floor, so he rests until the player is back on his own or
    // `GetHit` wakes him.
    DisengageCombat();
    SetState(AIState::Idle);
}

/// Until he may strike again; a blow brings him back at once.
void AI_Brute::circle() {
    constexpr float pace = 0.2f;
    movement->maxSpeed = pace;
    movement->TakeMovementInput(turnAbout(axis::up, -90) * unit(flat(toPlayer())), 1);
    if (dmg->JustGotHit()) attackCooldown = 0;
    if (attackCooldown <= 0) decideAttack();
}

void AI_Brute::bendToPlayer() {
    constexpr float bend = 0.4f, speed = 5;
    bipedIk->target = &PlayerGlobal::instance->object();
    // Closes a share of the gap each step: at 0.02 seconds a step, a tenth of it.
    bipedIk->bodyWeight = blend(bipedIk->bodyWeight, useBodyIk ? bend : 0, speed * Clock::stepTime);
}

// --- His blows

void AI_Brute::Attack(int which) {
    constexpr float pause = 0.05f;
    // The pause is common to these sounds, so one call silences a different one that follows
    // within 0.05 seconds.
    if (sfxAttack > 0) return;
    sfxAttack = pause;
    if (which == 0) sound("BrutePrepAttack");
    if (which == 2) sound("BruteSwing");
    if (which == 3) sound("BruteSlam");
}

void AI_Brute::Anim_AttackImpact(int isSlam) {
    SetState(AIState::EndAttack);
    const Ref<SlashRing>& arc = isSlam == 1 ? slamSlash : swingSlash;
    if (arc) arc->Trigger(1);
    if (isSlam != 1) return;
    spawn(slamImpactTemplate, weaponPos);
    timer = 0;
    Attack(3);
}

void AI_Brute::Step(int down) {
    constexpr float pause = 0.05f;
    if (sfxStep > 0) return;
    sfxStep = pause;
    sound(down == 1 ? "BruteStep" : "BrutePreStep");
}

void AI_Brute::onLateFrame() {
    weaponPos = weaponBone->position();
    weaponPos.y = object().position().y;
}

// --- The jar

void AI_Brute::aimJar() {
    const float away = playerDistance();
    // A player 5 away is aimed at 12 away, one at 40 only 28 away; between the two limits the aim
    // is the player's own position.
    bombThrowPos =
        object().position() + unit(toPlayer()) * std::clamp(away, bombMinRange, bombMaxRange);
}

void AI_Brute::takeJar() {
    constexpr float shortest = 2.5f, longest = 3.5f;
    throwCooldown = chance().range(shortest, longest);
    pathfinder->StopMovement();
    movement->Stop();
    trigger("throw");
    didThrow = false;
    didThrowTimer = 0;
    bomb = spawnPart<HurlPot>(throwBombTemplate, bombBone->position());
    sound("Brute_Throw");
}

void AI_Brute::holdJar() {
    if (didThrow) {
        if (countDown(didThrowTimer, Clock::stepTime)) decideAttack();
        return;
    }
    // The jar follows the bone only through this line, until the clip sets `didThrow`.
    if (bomb) bomb->object().setPosition(bombBone->position());
    movement->UpdateRotation(1, bombThrowPos - object().position(), 0);
}

void AI_Brute::Anim_ThrowBomb() {
    if (bomb) bomb->ThrowAt(bombThrowPos);
    didThrow = true;
    didThrowTimer = 1;
}

void AI_Brute::dropJar() {
    // `bomb` is emptied along with the drop, since Interrupt calls this every step; later calls
    // then do nothing.
    if (bomb) std::exchange(bomb, nullptr)->Drop();
}

// --- Being hit

void AI_Brute::GetHit() {
    if (state != AIState::Idle) return;
    EngageCombat();
    SetState(AIState::Chase);
}

void AI_Brute::ShieldBroken() {
    if (!std::exchange(hasShield, false)) return;
    logInfo("Interupt");
    anim->setFloat("shield", 0);
    anim->setFloat("speed", 0);
    anim->clearTrigger("attack");
    anim->clearTrigger("attack2");
    // Otherwise an interruption still running would refuse this one; `enter` then sets the new
    // 0.25 seconds.
    timer = 0;
    SetState(AIState::Interrupt);
    spawn(brokenShieldTemplate, shieldBone->position(), shieldBone->rotation(),
          GameRoom::GetCurrentContents());
}

void AI_Brute::OnDeath() {
    logInfo("Died");
    DisengageCombat();
    // Needed here, since `onStep` does nothing for the dead and the drop in Interrupt would not
    // come.
    dropJar();
    setBool("dead", true);
    SetState(AIState::Dead);
}
