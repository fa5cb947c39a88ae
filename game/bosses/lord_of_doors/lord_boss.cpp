/*
 * Runs the lord's fight as a state machine. onStep() moves a leap on and then lets act() handle
 * the current state; SetState() guards each change and enter() prepares the new state with its
 * timer, flags and clip trigger. Several states have no step of their own and end when a clip
 * calls one of the Anim_ methods. `timer` is shared by the states, so each that waits on it has to
 * set it on entry. In Idle he picks the next attack by phase, distance and health.
 */
#include "game/bosses/lord_of_doors/lord_boss.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/bosses/boss.h"
#include "game/bosses/lord_of_doors/bullknocker.h"
#include "game/bosses/lord_of_doors/chromatic_pulse.h"
#include "game/bosses/lord_of_doors/damageable_lord_of_doors.h"
#include "game/bosses/lord_of_doors/mega_sphere.h"
#include "game/bosses/lord_of_doors/shooter_door.h"
#include "game/core/base_key.h"
#include "game/core/screen_fade.h"
#include "game/input_camera/camera/camera_rail.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(LodBoss, LodBrain,
          FIELDS(fightPhase, floorRoot, safeTransform, floatingSafePoint, shooterDoors,
                 missileDoors, shooterDoorPositions, camFocus, megaSphere, slamTarget,
                 snapParticles, attackRange, jumpXZCurve, jumpYCurve, jumpHeight, jumpTime)
              CALLS(Anim_SetIK, Anim_FingerSnap, Anim_StartSpaghetti, Anim_FingerBang,
                    Anim_FingerBangBig, Anim_Clap, Anim_SlamImpact, Anim_SwipeImpact,
                    Anim_DecideFollowUp, Anim_Jump, Anim_EndMeleeChain, Anim_SpawnShooterDoor,
                    Anim_SnapToJump, Anim_TriggerShooterDoor, Anim_SpawnMissileDoor,
                    Anim_EndMissile, Anim_TeleportOut, Anim_AoeSlam, Anim_EndAoeSlam,
                    Anim_MegaAoeCharge, Anim_MegaAoeRelease))

namespace {

constexpr int closeSet = 1, lastStand = 5;  // values of `fightPhase`

}  // namespace

void LodBoss::onStart() {
    LodBrain::onStart();
    need(*this, body, megaSphere);
    if (slamTarget) slamTarget->setOn(false);
    // The first state has no enter() to set the timer, so he waits a second here before he
    // decides.
    timer = 1;
    look(2, 1);
    if (fightPhase == lastStand) anim->setFloat("combat", 1);
}

// --- The fight

void LodBoss::onStep() {
    constexpr float leapPace = 3;
    if (!PlayerGlobal::instance || state == AIState::Dead) return;
    // Cleared on each step, before the leap is carried on.
    body->setVelocity(Vec3(0));  // nobody pushes him
    CanSeePlayer(false) ? showBossHealth(dmg.get()) : hideBossHealth();
    leap(leapPace);
    act();
}

void LodBoss::act() {
    countDown(timer, Clock::stepTime);
    const bool isOver = timer <= 0;
    switch (state) {
        // The snap is looked for while he waits, and the choice of an attack comes after. Each
        // return to Idle sets 0.5 s, which gives the check its time.
        case AIState::Idle: return isOver ? decide() : startSnap();
        case CallDoor:
            // The timer stays at 0 once it has run out, so the flag keeps the trigger to one per
            // entry. teleportOut does the same below.
            if (isOver && !std::exchange(prepJump, true)) trigger("shootdoor");
            return;
        case AIState::Jump: return jump();
        case AIState::TeleportOut:
            if (isOver && !std::exchange(teleportOut, true)) trigger("teleport_out");
            return;
        case AIState::TeleportIn: return comeBack();
        case Hover: return hover();
        case CallBulls: return callAndReleaseBulls();
        case DropOnPlayer: return dropOnPlayer();
        case AIState::MegaSlam:
            if (isOver) SetState(AIState::Idle);
            return;
        // enter() sets the timer to 0 for this state, so this happens on the next step.
        case FlyOff:
            if (isOver) becomeSpaghetti();
            return;
        // The melee chain, the slam and the missiles, among others, just wait for their clips
        // here.
        default: return;
    }
}

/// He has had enough: the way on opens, and he leaves.
void LodBoss::startSnap() {
    constexpr float hadEnough = 0.75f;
    // Only in the first phases, and below three quarters: with a full health of 40, under 30.
    if (fightPhase > closeSet || healthShare() >= hadEnough) return;
    logInfo("SNAP FINGER");
    callOff();
    anim->clearTrigger("teleport_land");  // else it would break off the clip
    trigger("snap_finger");
    // From here SetState() refuses everything but FlyOff, so no late call from a clip can pull him
    // out of the snap.
    SetState(AIState::DecideAttack);
}

void LodBoss::decide() {
    // Without sight of the player he stays idle and asks again on the next step.
    if (!CanSeePlayer(false)) return;
    sound("LastLordBossStart");  // which goes on where it plays
    if (fightPhase == lastStand) return decideLastStand();
    const bool isClose = length(flat(toPlayer())) < attackRange;
    // The slam belongs to the close phase and needs the player within attackRange; in all other
    // cases he calls doors.
    SetState(fightPhase == closeSet && isClose && canAoeSlam ? AIState::Slam : CallDoor);
}

void LodBoss::decideLastStand() {
    constexpr float half = 0.5f, nearlyBeaten = 0.3f;
    const float left = healthShare();
    // melee_count is what is left of the melee chains before the next special attack; enter()
    // takes one off for each chain.
    const bool isSpecial = melee_count <= 0;
    // Above 0.3 he alternates one chain with one special attack: a teleport above half health, a
    // mega slam at half or below. At 0.3 or below it goes missiles, chains until the count is used
    // up, mega slam; the slam sets the count to 3, so the next round has three chains.
    if (left > nearlyBeaten) {
        if (!isSpecial) return void(SetState(AIState::Melee));
        firedMissiles = false;
        melee_count = 1;
        SetState(left > half ? AIState::TeleportOut : AIState::MegaSlam);
    } else if (!firedMissiles) {
        SetState(ShootMissiles);
    } else if (isSpecial) {
        // Cleared so that the next round begins with missiles again.
        firedMissiles = false;
        melee_count = 3;
        SetState(AIState::MegaSlam);
    } else {
        SetState(AIState::Melee);
    }
}

/// Here nobody takes over from him: he is beaten.
void LodBoss::NextPhase() {
    constexpr float flashTime = 0.6f;
    inAir = false;
    // The base's version is called because his own refuses to leave DecideAttack. It skips
    // enter(), so what the state needs is done below.
    AI_Brain::SetState(AIState::Dead);  // also out of a snap
    trigger("die");
    look(2, 0);
    const Vec3 here = object().position();
    // He may be beaten in the middle of a leap, so he is put at the height of the floor, where he
    // is.
    if (floorRoot) object().setPosition({here.x, floorRoot->position().y, here.z});
    if (megaSphere->object().isOn()) {
        megaSphere->ResetAll();
        megaSphere->object().setOn(false);
    }
    if (slamTarget) slamTarget->setOn(false);
    callOff();
    hideBossHealth();
    sound("Lord_FistsFail");
    ScreenFade::Flash(Colour::white, flashTime);
    // The key on his own object is what opens the way on.
    if (auto* key = object().get<BaseKey>()) key->Unlock();
}

// --- From state to state

bool LodBoss::SetState(AIState newState) {
    const AIState before = state;
    // Callers can't count on a change: while he snaps, they get false and nothing happens.
    if (before == AIState::DecideAttack && newState != FlyOff) return false;
    if (!AI_Brain::SetState(newState)) return false;
    logInfo("SETSTATE: ", enumName(newState), " From: ", enumName(before));
    // Reached only when the base has accepted the change, so a refused one touches no timer and
    // triggers no clip.
    enter(newState);
    return true;
}

void LodBoss::enter(AIState newState) {
    switch (newState) {
        case AIState::Idle:
            timer = 0.5f;
            look(6, 1);
            break;
        case AIState::DecideAttack:
            setBool("guns", false);
            setBool("shootdoor", false);
            break;
        case AIState::TeleportOut:
            teleportOut = false;
            timer = 1;
            break;
        case AIState::TeleportIn: {
            constexpr float above = 30;
            visible = true;
            teleportInTween = 0;
            dropSpeed = 10;
            trigger("teleport_in");
            // He comes in from 30 units above the safe place. Without one, the last teleportStart
            // is used.
            if (safeTransform) teleportStart = safeTransform->position() + axis::up * above;
            object().setPosition(teleportStart);
            break;
        }
        case FlyOff: timer = 0; break;
        case Hover: timer = 2; break;
        case AIState::Slam:
            trigger("aoe_slam");
            look(8, 0);
            break;
        case CallDoor: prepareJump(); break;
        case ShootMissiles:
            // Noted on entry, so that decideLastStand() goes on to melee next time.
            firedMissiles = true;
            trigger("missile");
            break;
        case DropOnPlayer:
            look(2, 0);
            // The goal is fixed here, at the floor's root or, without one, where the player is at
            // this moment.
            slamTargetPos = floorRoot ? floorRoot->position() : playerPosition();
            if (slamTarget) {
                slamTarget->setPosition(slamTargetPos);
                // The marker is set to nothing before it is switched on, so it doesn't flash up at
                // its old size.
                slamTarget->setLocalScale(Vec3(0));
                slamTarget->setOn(true);
            }
            visible = true;
            megaSlam = false;
            timer = 1.5f;
            break;
        case AIState::MegaDash: trigger("teleport_out"); break;
        case CallBulls:
            // Flags, indices and list start afresh together; bulls left from an earlier round
            // would otherwise be counted in.
            fireBulls = bullsSpawning = false;
            bullIndex = fireBullIndex = 0;
            bullList.clear();
            trigger("bullshooting");
            break;
        case AIState::MegaSlam:
            body->setVelocity(Vec3(0));
            inAir = false;
            look(2, 0);
            trigger("mega_clap");
            // An upper limit: Anim_MegaAoeRelease() cuts it to 1.5 s after the clap, and if that
            // call doesn't come he is idle again after 5 s.
            timer = 5;
            break;
        case AIState::Melee:
            look(4, 0);
            --melee_count;
            trigger("melee_chain");
            break;
        default: break;
    }
}

void LodBoss::land() {
    trigger("teleport_land");
    ScreenShake::ShakeXY(5, 12, 14, 0);
    strikeGround(object().position(), 1);
}

// --- Told by his clips

void LodBoss::Anim_SetIK(bool on) { look(2, on ? 1 : 0); }

void LodBoss::Anim_FingerSnap() {
    logInfo("LOD SNAP: ", object().name);
    look(2, 0);
    if (snapParticles) snapParticles->play();
    openNextDoor();
    flashSnap();
}

void LodBoss::Anim_FingerBangBig() {
    // They are released together, and the list is emptied so that no later call releases them
    // again.
    for (Bullknocker& bull : living(bullList)) bull.Trigger();
    bullList.clear();
}

void LodBoss::Anim_Clap() {
    // The order is mixed before the flag says that spawning has begun.
    shuffleBulls();
    bullsSpawning = true;
    if (camFocus) camFocus->heightRotation = 0;
}

void LodBoss::Anim_SwipeImpact() {
    ScreenShake::ShakeXY(25, 6, 14, 0);
    showSide();
}

void LodBoss::Anim_DecideFollowUp(int hand) {
    const bool isClose = length(flat(toPlayer())) < attackRange;
    if (state == AIState::Melee) {
        logInfo("DOT: ", dot(object().right(), -unit(flat(toPlayer()))));
        // showSide() stands first because it has to run even when the player is too far away for a
        // swipe.
        if (showSide() != 0 && isClose) trigger("swipe");
    } else if (hand != both && isClose) {
        trigger("double_punch");
    } else {
        SetState(AIState::Chase);
    }
}

void LodBoss::Anim_Jump() {
    look(4, 0);
    // Aimed at where the player is when the clip takes off; leap() carries him there step by step.
    startLeap(playerPosition());
}

void LodBoss::Anim_EndMeleeChain() {
    look(4, 1);
    // Idle then decides anew, with one chain fewer in melee_count.
    SetState(AIState::Idle);
}

void LodBoss::Anim_SpawnShooterDoor() {
    if (snapParticles) snapParticles->play();
    spawnShooterDoor();
    // The close phase gets two doors for each call of the clip.
    if (fightPhase == closeSet) spawnShooterDoor();
}

void LodBoss::Anim_TriggerShooterDoor() {
    fireShooterDoors();
    SetState(AIState::Chase);
}

void LodBoss::Anim_SpawnMissileDoor() {
    constexpr float apart = 0.5f;  // of the time between two missiles
    for (std::size_t i = 0; i < missileDoors.size(); ++i) {
        if (!missileDoors[i]) continue;
        // Doors fire in turn: 0, 0.5 and 1 for the first three. An empty slot still takes up its
        // place, so the others keep their offsets. It is set before the door is on and shoots.
        missileDoors[i]->SetOffset(float(i) * apart);
        missileDoors[i]->object().setOn(true);
        missileDoors[i]->Shoot();
    }
}

void LodBoss::Anim_AoeSlam() {
    ScreenShake::ShakeXY(5, 20, 14, 0);
    strikeGround(object().position() + object().forward(), 1);
}

/// And off he leaps; the doors have had their turn.
void LodBoss::Anim_EndAoeSlam() {
    SetState(CallDoor);
    // Marked as done after the change of state, so that act() doesn't trigger "shootdoor" and the
    // leap follows without it.
    prepJump = true;
}

void LodBoss::Anim_MegaAoeCharge() {
    megaSphere->Begin();
    logInfo("AOE CLAP CHARGE");
}

void LodBoss::Anim_MegaAoeRelease() {
    megaSphere->Trigger();
    // Three seconds of it, swinging by a fifth around the curve's strength.
    chromaPulse->Pulse(1, 3, 0.2f, 60);
    ScreenShake::ShakeXY(12, 12, 12, 0);
    logInfo("AOE CLAP RELEASE");
    // Replaces what is left of the 5 s from enter(): he stays 1.5 s more, then goes idle.
    timer = 1.5f;
}
