/*
 * Runs the fight as a machine of states. onStep keeps the timers going and hands over to act,
 * which leaves a state when its time is over; decide picks the next move from the arena's flags
 * and the counters. SetState takes the change and lets enter set up timers and start a clip, and
 * calls from the clips then lead on to the next state. onFrame moves and lights him between steps.
 * NextPhase breaks all this off and sends him away, into one last laser, or to his death.
 */
#include "game/bosses/lord_of_doors/lord_boss2.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "game/actors/bullet.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/bosses/boss.h"
#include "game/bosses/lord_of_doors/damageable_lord_of_doors.h"
#include "game/bosses/lord_of_doors/lord_camera.h"
#include "game/bosses/lord_of_doors/lord_roller.h"
#include "game/bosses/lord_of_doors/lord_spaghetti.h"
#include "game/bosses/lord_of_doors/mega_sphere.h"
#include "game/bosses/lord_of_doors/shooter_door.h"
#include "game/bosses/redeemer/redeemer_laser.h"
#include "game/bosses/silent_servant/silence_effect.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/rumble_shake.h"
#include "game/places/game_scene_manager.h"
#include "game/places/level_spawn.h"
#include "game/platform/achievement_control.h"
#include "game/story/cutscenes/cutscene.h"
#include "game/world/signals/sound_event_trigger.h"

COMPONENT(LodBoss2, LodBrain,
          FIELDS(thronePhase, potPhase, forestPhase, yetiPhase, forceRespawn, deathCutscene,
                 roomCentre, roomCentreJumpLimiter, laserShootPos, shooterDoorControl,
                 introMusicPlayed, soundEvent, blocker, stairs, trackingCam, soundObject,
                 rollerLord, laserTransform, laserMoveCurve, laserMoveYCurve, jumpCurve,
                 hopTurnCurve, hopTimeInAir, hopHeight, spreadMaxBullets, spreadAngle, bulletPrefab,
                 aoeClapSphere, silenceEffectPrefab, mainColor)
              CALLS(DoActivateTrigger, StopLaser, Anim_PlaySound, setIkOn, resetCamera, Anim_Jump,
                    Anim_SlamImpact, Anim_LandSlamImpact, Anim_EndMeleeChain, Anim_Backswing_End,
                    Anim_HopStart, Anim_HopSlam, EndRollDoOneHop, Anim_StartAoECharge, Anim_AoEClap,
                    Anim_FingerSnap, Anim_SpawnShooterDoor, Anim_EndFingerGuns, Anim_StartLaser,
                    Anim_StartSpaghetti, Anim_RollPrepped, Anim_Silent_Clap))

void LodBoss2::onStart() {
    LodBrain::onStart();
    need(*this, body, dmg, theLaser, aoeClapSphere, laserTransform);
    startPos = object().position();
    if (stairs) stairPos = stairs->position();
    fightActiveKey = object().get<BaseKey>();
    for (SceneObject& place : living(bullKnockerSpawns)) place.setOn(false);
    timer = 1;
    meleeCounter = thronePhase ? 2 : 1;
    // A copy with neither flag fights from the start. One in the throne room or with forceRespawn
    // waits for DoActivateTrigger, which a first hit also sets off, unless fightStarted was
    // already set.
    fightStarted |= !thronePhase && !forceRespawn;
    if (fightStarted) startMusic();
    setGlow(0);
    if (soundEvent) soundEvent->Trigger();
}

void LodBoss2::onEnable() {
    LodBrain::onEnable();
    // Starts the leaving clip again for a copy that is switched on in this state. SetState
    // couldn't do it, as it refuses to go from TeleportOut to TeleportOut.
    if (state == AIState::TeleportOut) startTeleportOut();
}

void LodBoss2::DoActivateTrigger() {
    constexpr std::string_view place = "hod_lodfight_spawn";
    if (trackingCam) trackingCam->object().setOn(true);
    fightStarted = true;
    if (forceRespawn) {
        LevelSpawn::currentSpawnID = place;
        logInfo("currentSpawnID FORCED: ", place);
        GameSave::GetSaveData()->SetSpawnPoint("lvl_HallOfDoors_BOSSFIGHT", place);
    }
    if (fightActiveKey) fightActiveKey->Unlock();
    startMusic();
}

/// Also for who comes back to a later arena, and hasn't heard it yet.
void LodBoss2::startMusic() {
    // The key does the remembering: unlocked below, it keeps the intro from sounding again on a
    // second call.
    if (!introMusicPlayed || introMusicPlayed->IsUnlocked()) return;
    sound("LastLordBossStart");
    introMusicPlayed->Unlock();
}

// --- The fight

void LodBoss2::onStep() {
    const float time = Clock::stepTime;
    // giveBackSpeed, further down, uses the player without asking, so nothing may run before there
    // is one.
    if (!PlayerGlobal::instance) return;
    // Dash is spared because fallAfterRoll builds up its falling speed from step to step, and this
    // would wipe it out.
    if (state != AIState::Dash) body->setVelocity(Vec3(0));  // nobody pushes him
    if (!fightStarted && dmg->JustGotHit()) DoActivateTrigger();
    if (fightStarted) showBossHealth(dmg.get());
    countDown(rollCooldown, time);
    countDown(dropFallbackTimer, time);
    giveBackSpeed();
    // The way out of Silence, for which act has no case: Anim_Silent_Clap sets this time, and the
    // hops follow when it is up.
    if (countDown(afterClap, time)) SetState(HopAbout);
    act();
}

void LodBoss2::act() {
    constexpr float heavyLeap = 2, leapPace = 3;
    // One timer serves all states and runs on through a change of state. DecideAttack sets none on
    // entering, so whoever sends him there first writes the pause he wants: 0 after a chain, 1.5
    // after a great clap.
    const bool ranOut = countDown(timer, Clock::stepTime), isOver = timer <= 0;
    switch (state) {
        case AIState::Idle:
            if (isOver && fightStarted) SetState(AIState::DecideAttack);
            return;
        case AIState::DecideAttack:
            if (isOver) decide();
            return;
        case PunchChain: return leap(thronePhase ? heavyLeap : leapPace);
        case AIState::Shoot:
            if (isOver) SetState(AIState::DecideAttack);
            return;
        case AIState::Dash: return fallAfterRoll();
        case LaserRun:
            theLaser->object().setPosition(laserPos);
            if (ranOut) followWithCamera(0.1f);
            // Set in the throne room alone, where the laser starts by this clock or by the clip,
            // whichever comes first. Elsewhere the clip has to call Anim_StartLaser.
            if (countDown(bullThroneTimer, Clock::stepTime)) Anim_StartLaser();
            return;
        case AIState::Laser:
            theLaser->object().setPosition(laserPos);
            // Both must be done, the six seconds and the bulls. If the bulls need eight seconds,
            // the laser goes on for eight; with an empty list the time alone decides.
            if (isOver && fireBullIndex >= int(bullList.size())) StopLaser();
            return;
        // The short rest after his landing from the last laser in the throne room; landOnGround
        // sends him here once nextPhaseCalled is set.
        case AIState::Transform:
            if (isOver) SetState(AIState::TeleportOut);
            return;
        case FlyOff:
            if (!isOver) return;
            becomeSpaghetti();
            // The flying form gets his remaining health, so that its cracks fit the state he was
            // in.
            if (auto* form = lodSpaghetti ? lodSpaghetti->get<LodSpaghetti>() : nullptr)
                form->SetCracks(health->GetCurrentHealthPercent());
            return;
        default: return;
    }
}

// A backswing goes before anything else. Then come the chains that are left in meleeCounter, and
// once it is at 0 the arena's special move, with the counters filled up again for the next round.
void LodBoss2::decide() {
    if (swingBack()) return;
    if (thronePhase || potPhase || forestPhase) {
        if (meleeCounter > 0) {
            // In the pot arena onStart gives 1, so the first snap comes after a single chain, and
            // later ones after three.
            --meleeCounter;
            return void(SetState(PunchChain));
        }
    } else if (tryMelee()) {
        return;
    }
    if (thronePhase) {
        // He stays in DecideAttack with the timer run out, so the next step decides again and
        // finds two chains. This goes on until NextPhase; backswings are not refilled here.
        meleeCounter = 2;
        return;
    }
    backswingCount = 3;
    meleeCounter = potPhase ? 3 : 1;
    if (potPhase)
        SetState(AIState::Shoot);
    else if (forestPhase)
        SetState(HopAbout);
    else if (yetiPhase)
        SetState(RollUp);
    else
        nextSpecialMove();
}

/// For a player beside or behind him.
bool LodBoss2::swingBack() {
    constexpr float reach = 10, inFront = -0.1f;
    if (backswingCount <= 0 || length(flat(toPlayer())) >= reach) return false;
    const Vec3 away = -unit(flat(toPlayer()));
    // Both are measured along the way from the player to him, so behind is 1 with the player right
    // at his back and -1 with the player straight ahead. Anything above -0.1 counts, which is more
    // than about 84 degrees off his front. A negative side means that the player is on his right.
    const float behind = dot(object().forward(), away), side = dot(object().right(), away);
    logInfo("DOT: ", behind, " cw: ", side);
    setBool("clockwise", side < 0);
    return behind > inFront && SetState(Backswing);
}

// Uses up a turn even if the player is more than 15 away and he rolls instead of striking. The
// chance of a clap goes to 50 percent below half health and stays there. If SetState refuses, the
// answer is false, and decide goes on to a special move.
bool LodBoss2::tryMelee() {
    constexpr float tooFar = 15, half = 0.5f, halfBeaten = 50;
    if (meleeCounter <= 0) return false;
    --meleeCounter;
    if (healthShare() < half) aoeChance = halfBeaten;
    if (length(flat(toPlayer())) > tooFar) return SetState(RollUp);
    const bool isClap = !yetiPhase && float(chance().range(0, 100)) <= aoeChance;
    return SetState(isClap ? GreatClap : PunchChain);
}

/// A snap, a clap that slows, and the laser; each second time another snap instead of the laser.
void LodBoss2::nextSpecialMove() {
    constexpr int clap = 2, laser = 3;
    // From zero the calls give snap, clap, laser, snap, clap, and then, as bullLaserCount is 1, a
    // snap in place of the laser. That sets both counters to 0, so the round begins anew with a
    // snap, a clap and a laser.
    if (++specialMoveCounter == laser && bullLaserCount == 1) {
        logInfo("BullLaserSkip");
        specialMoveCounter = bullLaserCount = 0;
    }
    if (specialMoveCounter < clap) {
        SetState(AIState::Shoot);
    } else if (specialMoveCounter == clap) {
        SetState(Silence);
        // decide has just given him a chain. Taking it back means that after the clap and its hops
        // he goes straight to the next special move.
        meleeCounter = 0;
    } else {
        ++bullLaserCount;
        SetState(LaserRun);
        specialMoveCounter = 0;
    }
}

/// He has had enough of this arena, or of all.
void LodBoss2::NextPhase() {
    const Ref<PlayerGlobal>& player = PlayerGlobal::instance;
    const Ref<GameSceneManager>& levels = GameSceneManager::instance;
    // Who has died before him, or is through the door, would be elsewhere, and never see how it ends.
    const bool isGone = (player && !player->IsAlive()) || (levels && levels->loadOnFadeOut);
    if (deathCutscene && isGone) return;
    // Speed and silence are given back here, since a copy that leaves or dies can't be relied on
    // to go on with giveBackSpeed.
    if (player) player->speedMultiplier = 1;
    endSilence();
    if (shooterDoorControl) shooterDoorControl->stopShooterDoors();
    callOff();
    logInfo("NEXT PHASE");
    if (deathCutscene) return die();
    if (!thronePhase) return void(SetState(AIState::TeleportOut));
    // In the throne room the first call leads to the laser, and further ones end here, so that
    // they can't start it over. The flag is read again in landOnGround, which then lets him leave.
    if (std::exchange(nextPhaseCalled, true)) return;
    SoundEngine::SetState("LordsGauntletPhase", "Phase1End");
    SetState(LaserRun);
}

void LodBoss2::die() {
    sound("Lord_Death");
    logInfo("LOD DEAD");
    // Laser, doors and sphere are stopped by hand, as no later state of his will do it.
    theLaser->StopAll();
    ScreenFade::Flash(Colour::white, 2);
    object().setOn(false);
    deathCutscene->object().setOn(true);
    deathCutscene->Trigger();
    if (shooterDoorControl) shooterDoorControl->StopAll();
    aoeClapSphere->ResetAll();
    aoeClapSphere->object().setOn(false);
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (player) player->HealToFull();
    if (GameSave::GetSaveData()->GetCountKey("slash_counter_non_umb") <= 0)
        AchievementControl::UnlockAchievement("ach_umbrella");
}

// --- From state to state

bool LodBoss2::SetState(AIState newState) {
    const AIState before = state;
    // Nothing but FlyOff leads out of TeleportOut. A clip that is still running may call
    // Anim_EndMeleeChain, say, and would otherwise pull him back into the fight.
    if (before == AIState::TeleportOut && newState != FlyOff) return false;
    const bool isNew = AI_Brain::SetState(newState);
    // Comes before enter, so that states with a camera power of their own, such as 0.7 for
    // LaserRun, have the last word. It also runs when the change is refused.
    followWithCamera(0.25f);
    if (!isNew) return false;
    logInfo("SETSTATE: ", enumName(newState), " From: ", enumName(before));
    enter(newState);
    return true;
}

// Runs once for each change that was taken. States that set no timer here keep what the caller
// left in it, or wait for a clip.
void LodBoss2::enter(AIState newState) {
    constexpr float longestFall = 4;  // seconds
    switch (newState) {
        case AIState::Idle:
            timer = 0.5f;
            setIkOn(true);
            break;
        case AIState::DecideAttack: setIkOn(true); break;
        case Backswing:
            trigger("backswing");
            --backswingCount;
            break;
        case PunchChain:
            setIkOn(false);
            trigger("melee_chain");
            if (movement) movement->AbsorbCurrentAngle();
            break;
        case AIState::Shoot:
            // The longest he waits for his clip. Anim_SpawnShooterDoor cuts it to one second, and
            // Anim_FingerSnap takes him out of this state altogether.
            timer = 5;
            setIkOn(true);
            trigger("snap");
            break;
        case Silence:
            trigger("silent");
            setIkOn(true);
            break;
        case GreatClap:
            setIkOn(false);
            trigger("aoe_clap");
            break;
        case HopAbout:
            hopCount = 0;
            // He stays on the ground until the clip calls Anim_HopStart; until then hop does no
            // more than let the glow fade.
            isHopping = false;
            trigger("hop");
            setBool("hop_fall", false);
            setIkOn(false);
            break;
        case RollUp:
            inAir = false;
            setIkOn(false);
            trigger("prep_roll");
            break;
        // If no ground is found in this time, landOnGround lets him land where he is, or he would
        // fall for good.
        case AIState::Dash: dropFallbackTimer = longestFall; break;
        case LaserRun: startLaserRun(); break;
        case AIState::Laser:
            timer = 6;
            setIkOn(false);
            followWithCamera(0.1f);
            break;
        case AIState::Jump:
            dropFallbackTimer = longestFall;
            // Counted in seconds, so it passes 0 after a quarter of a second and 1 after one and a
            // quarter. The target is fixed now and doesn't follow the player.
            jumpTween = -0.25f;
            jumpStart = object().position();
            jumpEnd = jumpTarget(false);
            break;
        case AIState::TeleportOut: startTeleportOut(); break;
        case FlyOff: timer = 0; break;
        default: break;
    }
}

/// Whatever else he was about to do is off.
void LodBoss2::startTeleportOut() {
    using Kind = AnimatorParameter::Kind;
    // A trigger that was set and not used yet would start its clip in the middle of his leaving.
    // The loop has to come before snap_teleport, or it would clear that too.
    for (const AnimatorParameter& one : anim->parameters())
        if (one.kind == Kind::boolean || one.kind == Kind::trigger) anim->setBool(one.name, false);
    trigger("snap_teleport");
}

// --- Each frame

void LodBoss2::onFrame() {
    constexpr float fading = 4;  // a second
    const float time = Clock::frameTime();
    if (fightStarted) sinkStairs();
    LodBrain::onFrame();
    // A full glow is gone in a quarter of a second. This comes before hop, which sets its own glow
    // while he is in the air.
    if (glow > 0) setGlow(glow - fading * time);
    if (state == AIState::Laser || state == LaserRun) floatUp(time);
    if (state == HopAbout) hop(time);
    if (state == AIState::Jump) jumpDown(time);
}

/// Nobody leaves: behind the player it is shut, and the way that he came is gone.
void LodBoss2::sinkStairs() {
    constexpr float depth = 30;
    if (blocker) blocker->setOn(true);
    if (!stairs || stairTime >= 1) return;
    if (PlayerGlobal::instance) PlayerGlobal::instance->SetSafePos(startPos);
    stairTime += Clock::frameTime();
    // stairTime may end a little above 1; clamped, it leaves the stairs exactly 30 down, and the
    // check above then stops the work.
    stairs->setPosition(stairPos - axis::up * depth * clamp01(stairTime));
}

void LodBoss2::onLateFrame() {
    LodBrain::onLateFrame();
    // Taken at the end of the frame, after he has been moved, and used by act in the next steps to
    // place the laser.
    laserPos = laserTransform->position();
}

void LodBoss2::setGlow(float value) {
    glow = clamp01(value);
    showLordsGlow(renderers, glow);
}

void LodBoss2::followWithCamera(float power) {
    if (trackingCam) trackingCam->SetCameraTrackingPower(power, 2);
}

void LodBoss2::rumble(float strength, float time, float falloff) const {
    if (falloff > 0)
        rumbleFrom(object().position(), strength, time, falloff);
    else
        ::rumble(strength, time);
}

void LodBoss2::sound(std::string_view name) const {
    soundObject ? soundObject->PlaySound(name) : SoundEngine::Event(name, &object());
}
