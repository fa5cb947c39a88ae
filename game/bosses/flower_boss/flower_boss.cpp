/*
 * Runs the fight as a state machine. SetState() leaves the old state and enters the new one once,
 * while onStep() lets act() work on the current state and decide when to go on. The usual round is
 * spin up, dash, return to the centre, hang among the roots and beat about, then spin up again.
 * The rotation speed is shared: the states feed it, and turn() applies and wears it down.
 */
#include "game/bosses/flower_boss/flower_boss.h"

#include "engine/physics/body.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/combat_engager.h"
#include "game/bosses/flower_boss/vine_tentacle.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(FlowerBoss, _BOSS,
          FIELDS(roomCenter, trackers, head, neck, petalsPrefab, rootPrefab, bushPrefab,
                 slamRotationSpeed, slamRotationAccel) CALLS(Engage, GetHit, OnDeath, FinalHit))

void FlowerBoss::onStart() {
    _BOSS::onStart();
    need(*this, camFocus, control, weakSpot, groundSensor, head, vines, pathfinder, body);
    camFocus->setEnabled(false);
    // turn() writes the rotation itself, so the movement control must leave it alone.
    control->SetShouldUpdateRotation(false);
    // Until his last stand his head is like the rest of him.
    weakSpot->object().setOn(false);
}

void FlowerBoss::Engage() {
    // Asked before StartFight(), since a later hit can lead here again and the music belongs to
    // the beginning.
    if (!HasFightStarted()) sound("PlantBossMusicStart");
    StartFight();
    camFocus->setEnabled(true);
    SetState(AIState::PrepDash);
}

void FlowerBoss::GetHit() {
    if (combatEngagement && !combatEngagement->IsInCombat()) Engage();
}

void FlowerBoss::OnDeath() {
    sound("PlantKill1");
    SetState(AIState::LastStand1);
}

void FlowerBoss::FinalHit() {
    // A refused change of state ends it here, so the death is not played again.
    if (!SetState(AIState::Dead)) return;
    logInfo("FINAL HIT KILL");
    sound("PlantKill2");
    if (auto* beaten = object().get<BaseKey>()) beaten->Unlock();  // also for who leaves now
    witherAround();
    startRoutine(collapse());
}

void FlowerBoss::onDisable() {
    _BOSS::onDisable();
    if (HasFightStarted()) hideBossHealth();
}

// --- Each step

void FlowerBoss::onStep() {
    countDown(timer, Clock::stepTime);
    countDown(hitWallTimer, Clock::stepTime);
    // The bar that witherAround() hides would otherwise be shown again below, and turn() would go
    // on spinning him during the collapse.
    if (state == AIState::Dead) return;
    if (HasFightStarted())
        showBossHealth(dmg.get());
    else
        guardSleep(dmg.get());
    // Comes before act(), because settle() relies on the ground flag of this step.
    checkGround();
    act();
    turn();
}

void FlowerBoss::checkGround() {
    const bool onGround = groundSensor->IsOnGround();
    // Passes only when the last step was in the air and this one is on the ground. The flag starts
    // as true, so standing there at the start is no landing.
    if (std::exchange(groundFlag, onGround) || !onGround) return;
    logInfo("LAND");
    ScreenShake::ShakeXY(4, 30, 16, 0, &object());
}

void FlowerBoss::turn() {
    constexpr float friction = 0.98f;  // a step
    const float yaw = object().eulerAngles().y + rotationSpeed * Clock::stepTime;
    object().setRotation(turnAbout(axis::up, yaw));
    rotationSpeed *= friction;
    // With 45 degrees a second as the slam speed, beating about gives 0.5 and a dash at 900 is
    // capped at 1.
    SoundEngine::SetFloat("PlantSpeed", std::min(rotationSpeed / (slamRotationSpeed * 2), 1.0f));
}

/// While his tentacles hold him he rises above the middle of the arena.
void FlowerBoss::onFrame() {
    constexpr float height = 8, speed = 3;  // a share of the way a second
    if (state != HuntWithRoots || !roomCenter) return;
    const Vec3 above = flat(roomCenter->position()) + axis::up * height;
    object().setPosition(blend(object().position(), above, Clock::frameTime() * speed));
}

/// The neck hangs in a bow between the bulb and the head, however far that has sunk.
void FlowerBoss::onLateFrame() {
    constexpr float bow = 0.35f;  // of its length
    if (neck.empty() || !neck.front()) return;
    const SceneObject& bulb = *neck.front();
    const Vec3 from = bulb.position(), to = head->position();
    const Vec3 middle = blend(from, to, 0.5f) + axis::up * distance(from, to) * bow;
    // A quadratic curve, bent towards the raised middle. The first link is the bulb and stays.
    // Over a length of 10 the middle is raised by 3.5, which lifts the curve itself by half of
    // that, 1.75.
    for (std::size_t i = 1; i < neck.size(); ++i) {
        const float part = float(i) / float(neck.size());
        if (neck[i])
            neck[i]->setPosition(blend(blend(from, middle, part), blend(middle, to, part), part));
    }
}

// --- From state to state

bool FlowerBoss::SetState(AIState newState) {
    logInfo("Set state: ", enumName(newState));
    const AIState before = state;
    if (!_BOSS::SetState(newState)) return false;
    // Leaving must come first. From the roots to beating about, EndRooting() sets the vines to
    // idle, which would stop the slams if it came after StartSlams().
    leave(before);
    enter(newState);
    return true;
}

void FlowerBoss::leave(AIState oldState) {
    if (oldState == HuntWithRoots) endRootAttack();
    if (oldState == BeatAbout) vines->EndSlams();
}

void FlowerBoss::enter(AIState newState) {
    constexpr float slamTime = 6;  // seconds
    switch (newState) {
        case AIState::PrepDash: return prepareDash();
        case AIState::Dash: return startDash();
        case GoToCentre:
        case AIState::LastStand1: return goToCentre();
        case HuntWithRoots: return startRootAttack();
        case BeatAbout:
            vines->StartSlams();
            timer = slamTime;
            return;
        case AIState::LastStand2: return startLastStand();
        default: return;
    }
}

void FlowerBoss::act() {
    switch (state) {
        case AIState::Idle:
            if (CanSeePlayer(fov, false)) Engage();
            return;
        case AIState::PrepDash:
            // Both have to be done, the spin at 20 times the usual speed and any walk still under
            // way.
            if (!spinUp(20) && !pathfinder->IsMoving()) SetState(AIState::Dash);
            return;
        case AIState::Dash: return dash();
        case GoToCentre:
            if (!settle()) return;
            // Only explodeBushes() empties the list, so standing bushes are not planted a second
            // time.
            if (bushList.empty()) growBushes();
            SetState(HuntWithRoots);
            return;
        case HuntWithRoots: return attackWithRoots();
        case BeatAbout:
            // Called every step to make up for the friction in turn().
            spinUp(1);
            if (timer <= 0) SetState(AIState::PrepDash);
            return;
        case AIState::LastStand1:
            if (settle()) SetState(AIState::LastStand2);
            return;
        case AIState::LastStand2: return standLast();
        default: return;
    }
}
