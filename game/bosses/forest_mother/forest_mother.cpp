/*
 * Runs the fight as a state machine. Each step counts the timers down and lets act do what the
 * current state asks, until a timer, a clip or a collision leads to SetState, whose call to enter
 * prepares the next state. Seeing the player starts the round: slams, sweep, roll, return to the
 * centre, spores, fall, and slams again. OnDeath stores the victory and starts the cutscene, and
 * the next late frame switches her off.
 */
#include "game/bosses/forest_mother/forest_mother.h"

#include "engine/animation/animator.h"
#include "engine/animation/ik.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/bosses/boss.h"
#include "game/bosses/forest_mother/damageable_vine.h"
#include "game/bosses/forest_mother/flower_base.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/story/cutscenes/cutscene.h"

COMPONENT(ForestMother, AI_Brain,
          FIELDS(centre, musicStarted, deathCutscene, endDoor, upperRoot, shootBone, baseParticles,
                 vines, sporePrefab, timeBetweenSlams, maxSlams, timeBetweenShots) CALLS(OnDeath))

namespace {

// OnDeath hands this key to the save and onStart asks for it, so both must use the same text.
constexpr const char* beatenKey = "bosskill_forestmother";

}  // namespace

void ForestMother::onStart() {
    AI_Brain::onStart();
    need(*this, control, dmg, camFocus, shootBone, upperRoot, flowerBase, body, mainCollider, anim,
         ikLook);
    engageKey = object().get<BaseKey>();
    control->SetShouldUpdateRotation(false);
    // The vines need her before the fight: they report hits and breaks to her and take their
    // cracks from her health.
    for (DamageableVine& vine : living(vines)) vine.master = this;
    if (GameSave::GetSaveData()->IsKeyUnlocked(beatenKey)) {
        object().setOn(false);
        if (endDoor) endDoor->setOn(true);
    }
    dmg->ResetCracks();
    // She cannot be hurt until lookForPlayer has seen him and turned this on.
    acceptHits(false);
}

void ForestMother::acceptHits(bool on) {
    dmg->setEnabled(on);
    dmg->finishedStartup = on;
}

float ForestMother::GetCurrentHealthPercent() const {
    const Damageable* health = dmg.get();
    return health ? health->GetCurrentHealthPercent() : 0;
}

void ForestMother::emitDust(int count) const {
    for (ParticleSystem& dust : living(baseParticles)) dust.emit(count);
}

// --- The fight

void ForestMother::onStep() {
    // Counted before act, so a timer that is set during this step keeps its whole length until the
    // next one.
    for (float* one : {&slamTimer, &timer, &stopRotateTimer, &hitWallTimer})
        countDown(*one, Clock::stepTime);
    pullCamera();
    if (state == AIState::Dead) return;
    if (isEngaged) showBossHealth(dmg.get());
    ikLook->LookAt(playerPosition(), 1);
    act();
}

void ForestMother::pullCamera() {
    constexpr float most = 0.4f, growth = 0.1f, fall = 0.2f;  // a second
    float& strength = camFocus->strength;
    // From 0 the pull needs four seconds to reach 0.4. The branch for death works because onStep
    // calls this before it returns for a dead boss.
    if (state == AIState::Dead)
        strength = std::max(strength - fall * Clock::stepTime, 0.0f);
    else if (isEngaged)
        strength = std::min(strength + growth * Clock::stepTime, most);
}

void ForestMother::lookForPlayer() {
    if (!CanSeePlayer(fov, false)) return;
    SetState(VineSlams);
    engage();
    acceptHits(true);
    if (engageKey) engageKey->Unlock();
}

void ForestMother::engage() {
    // The exchange lets the music start at most once, however often this is called.
    if (std::exchange(isEngaged, true)) return;
    if (!musicStarted || musicStarted->IsLocked()) sound("PlantBossMusicStart");
}

void ForestMother::onLateFrame() {
    if (deactivateThis) object().setOn(false);
    // ShootSpore throws from this stored place and does not ask the bone itself.
    if (state != AIState::Dead) shootPos = shootBone->position();
    // `angle` is the heading away from the player, and the 180 added below turns `upperRoot` back
    // to him. Once she is dead, the stored direction keeps her from following him.
    const Vec3 way = state == AIState::Dead ? pDeathPoint : -toPlayer();
    angle = blendAngle(angle, heading(way), Clock::frameTime());
    upperRoot->setRotation(fromEuler({0, angle + 180, -90}));
}

void ForestMother::onDisable() {
    AI_Brain::onDisable();
    if (isEngaged) hideBossHealth();
}

void ForestMother::OnDeath() {
    // Nothing below happens if the change is refused. The state must be Dead before the rest, as
    // the late frame picks its direction by it.
    if (!SetState(AIState::Dead)) return;
    trigger("death");
    flowerBase->Die();
    clearShots();
    pDeathPoint = -toPlayer();
    ikLook->setEnabled(false);
    if (auto* solver = object().getInChildren<LookAtSolver>()) solver->setEnabled(false);
    for (const char* name :
         {"skiphyper", "slowspin", "endspin", "slam_slow", "fall", "lift", "endhyper", "hyper",
          "startspin", "slam1", "slam2", "slam3", "slam4", "vinehurt_l", "vinehurt_r", "shoot"})
        setBool(name, false);
    GameSave::rememberVictory(beatenKey);
    leaveArena();
}

void ForestMother::leaveArena() {
    constexpr float flashTime = 0.5f;
    if (deathCutscene) {
        deathCutscene->object().setOn(true);
        deathCutscene->DoActivateTrigger();
    }
    if (ScreenFade::instance) {
        ScreenFade::instance->SetColor(Colour::white, false);
        ScreenFade::instance->FadeIn(flashTime, true);
    }
    sound("PlantBossDeath");
    // Only a mark: onLateFrame switches the object off, after OnDeath has done all its work.
    deactivateThis = true;
}

// --- From state to state

bool ForestMother::SetState(AIState newState) {
    const AIState before = state;
    if (!AI_Brain::SetState(newState)) return false;
    logInfo("STATE: ", enumName(newState), " FROM: ", enumName(before));
    // Whatever ends the sweep, even her death, the vines stop hurting here. This comes before
    // enter, which may already start something new.
    if (before == SlowSpin) setVinesDamage(false);
    enter(newState);
    return true;
}

void ForestMother::enter(AIState newState) {
    constexpr float dashFriction = 0.97f, walkFriction = 0.88f;  // a step
    switch (newState) {
        case VineSlams:
            slamCount = 0;
            trigger("startspin");
            // Three seconds for the base to gain speed before slam strikes for the first time.
            timer = 3;
            break;
        case EndVineSlams:
            trigger("endspin");
            timer = 1;
            break;
        case SlowSpin: startSlowSpin(); break;
        case AIState::DecideAttack: stopSlowSpin(); break;
        case AIState::PrepDash:
            bigSlamCount = 0;
            // Once true it stays true, so the stronger push in dash is kept for all later rolls.
            lessThanHalfHP = lessThanHalfHP || GetCurrentHealthPercent() < 0.5f;
            control->slowDownMultiplier = dashFriction;
            trigger("hyper");
            timer = 1;
            break;
        case AIState::Dash:
            timer = 0;
            // She sets off away from the player; it is the bounce off a wall that brings her
            // towards him.
            dashVector = -unit(flat(toPlayer()));
            break;
        case ReturnToCentre:
            control->slowDownMultiplier = walkFriction;
            control->SetVelocity(Vec3(0));
            timer = 1.5f;
            break;
        case Settle: timer = 3.5f; break;
        case ThrowSpores:
            // While she stands on her vines, physics does not move her and her own collider is
            // off. VineBroke undoes both when the second vine breaks, so she can fall.
            body->isKinematic = true;
            mainCollider->setEnabled(false);
            // The first spore comes after half the usual pause, one second when timeBetweenShots
            // is 2.
            timer = timeBetweenShots / 2;
            break;
        default: break;
    }
}

void ForestMother::act() {
    switch (state) {
        case AIState::Idle: return lookForPlayer();
        case VineSlams: return slam();
        case EndVineSlams: return endVolley();
        case SlowSpin: return spinSlowly();
        case AIState::DecideAttack:
            // stopSlowSpin has set the timer to 1, which gives the base a second to slow down
            // before she prepares to roll.
            if (timer <= 0) SetState(AIState::PrepDash);
            return;
        case AIState::PrepDash: return prepareDash();
        case AIState::Dash: return dash();
        case ReturnToCentre: return returnToCentre();
        case Settle: return settle();
        case ThrowSpores: return throwSpores();
        // BeingBorn and Feared end up here on purpose: she waits for a clip, whose OffFloor or
        // Land sets the next state.
        default: return;
    }
}
