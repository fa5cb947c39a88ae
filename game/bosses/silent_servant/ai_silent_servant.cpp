/*
 * Runs a boss as a state machine in which most states have a coroutine of their own. SetState asks
 * the base class, then starts the move for the new state, and each physics step resumes it after
 * the cooldowns and the leap check. DecideAttack has no move: it picks the next state from health,
 * powers and cooldowns and enters it at once. hasAllPowers splits him into two kinds, one that
 * gains powers as his health drops and one whose powers are set beforehand. OnDeath pays the
 * rewards and saves at once, while the dying move only plays out the end.
 */
#include "game/bosses/silent_servant/ai_silent_servant.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/line_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/character_move_root_anim.h"
#include "game/bosses/boss.h"
#include "game/bosses/silent_servant/silence_effect.h"
#include "game/bosses/silent_servant/silent_fireball.h"
#include "game/bosses/silent_servant/upgrader_soul.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/inventory.h"
#include "game/weapons/melee/slash_ring.h"

COMPONENT(AI_SilentServant, AI_Brain,
          FIELDS(hasAllPowers, hasBombs, hasFire, hasHookshot, mainColor, midPos, hookshotPosts,
                 invisibleWalls, upgradeSoul, bombSpawnTransform, fireballPrefab,
                 silenceEffectPrefab, missilePrefab, slamImpactPrefab, slamImpactTunedPrefab,
                 weaponImpactPos, headFireParticles, slashColliders, thrustCollider, glowRenderers,
                 slashSlam, slash180, slashThrust, fadeCurve, homingLayer, attackRange,
                 maxMissileCount, timeBetweenMissiles, hookshotCooldown, tuningCooldown)
              CALLS(OnDeath, Anim_ShootBomb, Anim_Lock, Anim_UnLock, Anim_LockInDash)
                  HEARS(Anim_NormalSlamImpact, Anim_FinishSlam, Anim_FinishSlash, Anim_Slash180,
                        Anim_StartThrust, Anim_SlashThrust, Anim_ShootFire, Anim_TuningSlamImpact,
                        Anim_JumpInAir, Anim_JumpLand, Anim_StartDash, Anim_EndDash, Anim_DeadFall))

void AI_SilentServant::onStart() {
    constexpr float turning = 60;
    AI_Brain::onStart();
    need(*this, movement, chain, weaponImpactPos, dmg, pathfinder, headFireParticles, slashSlam,
         slash180, slashThrust, thrustCollider, bombSpawnTransform, body, camFocus, upgradeSoul);
    movement->SetRotationSpeed(turning);
    chain->setEnabled(false);
    const SceneObject* weapon = weaponImpactPos->parent();
    if (weapon) weaponParticles = weapon->getInChildren<ParticleSystem>();
    // In any other state a move may be under way already, and beginning to sleep would replace it.
    if (state == AIState::Idle) moves.begin(sleep());
}

void AI_SilentServant::onDisable() {
    AI_Brain::onDisable();
    // The multiplier lives on the player and would outlast him, since slowPlayer() is called from
    // his own steps.
    if (PlayerGlobal::instance) PlayerGlobal::instance->speedMultiplier = 1;
    // Emptied before the call, so the effect can't be unlocked a second time through this
    // reference.
    if (silenceEffect) std::exchange(silenceEffect, nullptr)->Unlock();
    if (isEngaged) hideBossHealth();
}

float AI_SilentServant::healthPercent() const { return dmg->GetCurrentHealthPercent(); }

bool AI_SilentServant::isInFront() const {
    constexpr float ahead = 0.2f;
    // A dot product of 0.2 is about 78 degrees, so nearly the whole half circle before him counts
    // as in front.
    return dot(object().forward(), unit(toPlayer())) >= ahead;
}

/// His own colour over the picture for a moment, also while others hold the fader.
void AI_SilentServant::flashScreen() const {
    constexpr float opacity = 0.4f;
    if (!ScreenFade::instance) return;
    ScreenFade::instance->fadeColor = mainColor.withAlpha(opacity);
    ScreenFade::instance->FadeIn(1, true, fadeCurve);
}

// --- From state to state

bool AI_SilentServant::SetState(AIState newState) {
    // With 3 of 5 missiles fired, every change but death is refused, and the caller gets false.
    const bool mustFinish = state == Volley && missileCount < maxMissileCount;
    if (mustFinish && newState != AIState::Dead) return false;
    logInfo("SetState: ", enumName(newState));
    if (!AI_Brain::SetState(newState)) return false;
    logInfo("SET STATE: ", enumName(newState));
    // decideAttack() has already entered the next state when it returns. Beginning a move after it
    // would replace the one just chosen.
    if (newState == AIState::DecideAttack)
        decideAttack();
    else
        moves.begin(moveOf(newState));
    return true;
}

void AI_SilentServant::standAndTurn(bool turns) {
    movement->SetShouldUpdateRotation(turns);
    // Turning on leaves the pathfinder alone; chase() gives it a new point in each step.
    if (!turns) pathfinder->StopMovement();
}

Move AI_SilentServant::moveOf(AIState newState) {
    switch (newState) {
        case AIState::Idle: return sleep();
        case AIState::Dead: return die();
        case AIState::Chase: return chase();
        case AIState::Slam: return slam();
        case AIState::Jump: return leap();
        case Spin: return spin();
        case Thrust: return thrust();
        case Tune: return tune();
        case AimHookshot: return aimHookshot();
        case PullToPost: return pull();
        case AfterPull: return landAtPost();
        case Volley: return volley();
        case ThrowFire: return throwFire();
        // States without a move of their own get an empty one, which also ends the move before.
        default: return {};
    }
}

void AI_SilentServant::breakOff() {
    if (state == AIState::Dead) return;
    object().setLayer("Enemy");
    // A move that is cut short can't tidy up after itself, so its layer and flags are reset here.
    // During an unfinished volley SetState still refuses, and the volley goes on.
    inAir = animLocked = false;
    SetState(AIState::DecideAttack);
}

/// At once: who asks for it knows afterwards what he does next.
void AI_SilentServant::decideAttack() {
    hookshotCharges = 0;
    const float health = healthPercent();
    if (hasAllPowers) {
        maxShotDashes = 1;
        if (health < 0.25f) maxFireballCount = 2;
    } else {
        if (health < 0.5f) {
            maxShotDashes = 6;
            dashSpeed = 150;
        }
        // At 0.6 of his health he may have 2 fireballs, at 0.3 he may have 3. From 0.65 up the
        // limit stays as it was.
        if (health < 0.65f) maxFireballCount = health < 0.35f ? 3 : 2;
    }
    const bool pulls = hasAllPowers && hasBombs && hasHookshot && hookshotCooldown <= 0;
    const bool throws = !hasAllPowers && hasBombs && health < 0.5f && missileCooldown <= 0;
    // Fire comes first, as long as he has fewer fireballs than allowed. Of the other two, pulling
    // needs all powers and the volley needs their absence, so they never compete; chasing is what
    // remains.
    if (health < 0.9f && hasFire && int(theFireballs.size()) < maxFireballCount)
        SetState(ThrowFire);
    else
        SetState(pulls ? AimHookshot : throws ? Volley : AIState::Chase);
}

void AI_SilentServant::unlockPowers() {
    const float health = healthPercent();
    // A power once gained stays, even if his health rises again. At 0.6 he has bombs and fire, but
    // the hookshot only comes below 0.5.
    hasBombs |= health < 0.9f;
    hasFire |= health < 0.7f;
    hasHookshot |= health < 0.5f;
}

// --- Each step

void AI_SilentServant::onStep() {
    constexpr float pull = 0.25f, mostPull = 0.5f, orbitSpeed = 100;  // a second
    constexpr float step = Clock::stepTime;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    // Without a player everything waits, the cooldowns and the current move included.
    if (!player) return;
    if (isEngaged && state != AIState::Dead) {
        showBossHealth(dmg.get());
        // The camera is drawn to him gradually: from 0 it takes two seconds to reach the most.
        camFocus->strength = std::min(camFocus->strength + pull * step, mostPull);
    }
    // A leap may break into other moves, so the states and locks that must not be interrupted are
    // ruled out here. It answers a player who draws his bow from beyond 0.9 of the attack range.
    const bool canLeap = state != AIState::Dead && state != AIState::Idle && !animLocked &&
                         state != Tune && jumpCooldown <= 0;
    if (canLeap && playerDistance() > 0.9f * attackRange && player->IsChargingArrow())
        SetState(AIState::Jump);
    for (float* one : {&hookshotCooldown, &tuningCooldown, &jumpCooldown, &missileCooldown})
        countDown(*one, step);
    if (hasAllPowers) unlockPowers();
    fireballAngle += orbitSpeed * step;
    slowPlayer();
    // Last, so a move begun by the leap above is the one resumed, and it sees this step's
    // cooldowns and powers.
    moves.step();
}

Move AI_SilentServant::sleep() {
    do {
        // Waits before the first look, so beginning to sleep never changes the state from inside
        // onStart().
        co_await nextStep;
        guardSleep(dmg.get());
    } while (!CanSeePlayer(fov, false));
    EngageCombat();
    SetState(AIState::Chase);
}

Move AI_SilentServant::chase() {
    constexpr float nearTarget = 2;
    standAndTurn(true);
    // Each change below ends the loop through the state. If SetState refuses, he keeps chasing and
    // tries again in the next step.
    while (state == AIState::Chase) {
        co_await nextStep;
        pathfinder->MoveToPoint(playerPosition(), nearTarget);
        const float far = playerDistance();
        // With an attack range of 4 he slams below 4 and tunes beyond 8; the hookshot serves any
        // other distance, or the far one while tuning cools down.
        if (far < attackRange)
            SetState(AIState::Slam);
        else if (tuningCooldown <= 0 && far > 2 * attackRange)
            SetState(Tune);
        else if (hasHookshot && hookshotCooldown <= 0)
            SetState(AimHookshot);
    }
}

void AI_SilentServant::slowDown() const {
    constexpr float slowing = 2;
    movement->Decelerate(slowing);
}

void AI_SilentServant::turnToPlayer(float share) {
    movement->UpdateRotation(share, -toPlayer(), 180);
}

// --- His end

void AI_SilentServant::OnDeath() {
    constexpr int souls = 100;
    // A second call would pay the souls and save again.
    if (state == AIState::Dead) return;
    if (invisibleWalls) invisibleWalls->setOn(true);
    logInfo("Die");
    // Comes before the clean-up: once he is dead, breakOff() does nothing and onStep() neither
    // leaps nor shows his health bar again.
    SetState(AIState::Dead);
    setBool("dead", true);
    movement->Stop();
    pathfinder->StopMovement();
    chain->setEnabled(false);
    for (ParticleSystem& one : living({headFireParticles, weaponParticles})) one.stop();
    hideBossHealth();
    ScreenFade::Flash(Colour::white, 1);
    clearShots();
    for (const Ref<SilentFireball>& one : theFireballs) {
        logInfo("Destroy fireball");
        if (one) one->object().destroy();
    }
    theFireballs.clear();
    flashScreen();
    if (auto* key = object().get<BaseKey>()) key->Unlock();
    upgradeSoul->Promise();
    if (Inventory::instance) Inventory::GainSoul(souls);
    // Saved after the key, the promise and the 100 souls, so that all three are settled by then.
    GameSave::SaveGameState();  // his soul takes its time until the next level
}

Move AI_SilentServant::die() {
    static const ValueName amount = "_DissolveAmount";
    constexpr float seconds = 1.5f;
    float gone = 0;
    // Shared by the wait for the fall and the loop after it. It refers to `gone` in the
    // coroutine's own frame, which lives on between the steps.
    const auto dissolve = [&] {
        headFireParticles->stop();
        gone = std::min(gone + Clock::stepTime / seconds, 1.0f);
        for (Drawable& one : living(glowRenderers)) one.properties.set(amount, gone);
    };
    cullAtRange = false;
    co_await clip("Anim_DeadFall", dissolve);
    letSoulOut();
    // Finishes what the fall left over: if that took 1 second of the 1.5, half a second of
    // dissolving remains.
    while (gone < 1) {
        co_await nextStep;
        dissolve();
    }
}

void AI_SilentServant::letSoulOut() {
    ScreenShake::ShakeXY(4, 10, 8, 0);
    rumble(0.4f, 0.1f);
    // The camera's focus and the soul move under midPos, so they no longer follow his body.
    camFocus->object().setParent(midPos.get());
    upgradeSoul->object().setParent(midPos.get());
    upgradeSoul->SetCam(camFocus.get());
    upgradeSoul->SetMidPoint(midPos.get());
    // Switched on last, so the soul has its camera and its middle point from its first moment.
    upgradeSoul->object().setOn(true);
}
