// The gravedigger's blows and leaps, as his clips call for them.
#include "game/actors/bullet.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/character_move_root_anim.h"
#include "game/bosses/gravedigger/ai_gravedigger.h"
#include "game/bosses/gravedigger/grave_blocker.h"
#include "game/core/spawn_part.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/melee/slash_ring.h"

namespace {

constexpr int fromRepeatedSlam = 16;

}  // namespace

// --- The slam

void AI_Gravedigger::SlamAttack(int value) {
    constexpr float pause = 2;
    SlamImpact();
    if (state == RunAttack) Anim_SetCanRotate(0);
    if (value != fromRepeatedSlam) decideAttack(pause);
}

void AI_Gravedigger::SlamImpact() {
    const Vec3 place = slamPoint->position();
    spawn(slamImpactPrefab, place, fromEuler({-90, 0, 0}));
    shootWave(place, object().forward());
    logInfo("Shoot shockwave");
    ScreenShake::ShakeXY(4, 20, 8, 0);
    rumble(0.8f, 0.1f);
    ShowOverheadSlash();
}

/// A wave that runs along the ground.
void AI_Gravedigger::shootWave(Vec3 from, Vec3 way) {
    if (auto* bullet = spawnPart<Bullet>(shockwavePrefab, from + axis::up * 0.5f, lookAlong(way)))
        bullet->Shoot(way, 1);
}

void AI_Gravedigger::StartJump() {
    stop();
    SetState(AIState::JumpSlam);
}

void AI_Gravedigger::LandJump() {
    constexpr float shovelSticks = 1.7f;
    decideAttack(shovelSticks);
    SlamImpact();
}

// --- The shovel

void AI_Gravedigger::swing(const Ref<SlashRing>& arc, bool flipped) {
    arc->SetDirection(flipped);
    arc->Trigger(1);
    sound("SwordSwing");
}

void AI_Gravedigger::ShowOverheadSlash() { swing(overheadSlash, true); }

void AI_Gravedigger::ShowSlash(int dir) {
    swing(swordSlash, dir == 1);
    DoSlashDamage();
}

void AI_Gravedigger::ShowJumpSlash() {
    swing(jumpSlash, false);
    DoSlashDamage();
}

void AI_Gravedigger::DoSlashDamage() { hitCheckTimer = 0.05f; }

/// Who slips behind him isn't hit.
void AI_Gravedigger::strikeWithShovel() {
    constexpr float besideHim = -0.2f, radius = 4.5f;
    if (hitCheckTimer <= 0) return;
    countDown(hitCheckTimer, Clock::stepTime);
    if (dot(unit(toPlayer()), object().forward()) <= besideHim) return;
    strikePlayer(object(), slashPoint->position(), radius);
}

void AI_Gravedigger::SlashActive(int value) {
    slashActive = false;
    if (value != fromRepeatedSlam) sound("GravediggerSwing");
    Anim_SetCanRotate(0);
}

void AI_Gravedigger::Anim_SetCanRotate(int value) {
    constexpr float turns = 0.5f, hardlyTurns = 1000;
    logInfo("SET CAN ROTATE: ", value ? "TRUE" : "FALSE");
    canRotate = value != 0;
    rootMover->turningTime = canRotate ? turns : hardlyTurns;
}

void AI_Gravedigger::EndSlash() {
    constexpr int longestChain = 3;
    stop();
    slashActive = false;
    if (state != AIState::PrepJump && state != AIState::JumpSlam) {
        if (chainSlashes < longestChain && playerDistance() < attackRange) {
            ++chainSlashes;
            if (!SetState(AIState::Attack)) ++slashCount;  // he is at it already
            slashActive = true;
            timer = 3;
            trigger("slash");
        } else {
            chainSlashes = 0;
            decideAttack(1);
        }
    }
    Anim_SetCanRotate(1);
}

// --- What comes after a clip

void AI_Gravedigger::AnimEnd() {
    stop();
    setBool("slamrepeat", false);
    Anim_SetCanRotate(1);
    if (std::exchange(willSpawnMinion, false))
        SetState(CallTheDead);
    else
        decideAttack(0.1f);
}

void AI_Gravedigger::decideAttackSlowly() { decideAttack(1); }

/// He comes running at whom the pulses have driven away.
void AI_Gravedigger::Anim_EndSummon() {
    constexpr float drivenAway = 3;
    playerDistance() > drivenAway ? void(SetState(RunAttack)) : decideAttack(0);
}

void AI_Gravedigger::Anim_CheckFollowUpAttack() {
    if (state == RunAttack) return;
    timer = 0;
    chooseAttack(false);
}

// --- The leap with the shovel

void AI_Gravedigger::ShovelJump_InAir() {
    shovelInAir = shovelTrack = true;
    layer = object().layer();
    object().setLayer("EnemyBlocker");  // nobody below is in his way
}

void AI_Gravedigger::flyToTarget() {
    constexpr float turning = 0.1f, isThere = 0.2f;
    if (!shovelInAir) return;
    const bool goesToCentre = willSpawnMinion && roomCentre;
    if (shovelTrack) {
        trackPoint = goesToCentre ? roomCentre->position() : playerPosition();
        if (!goesToCentre)
            turnToPlayer(turning);
        else
            control->UpdateRotation(turning, -axis::forward, 0);  // to the one who watches
    }
    const Vec3 way = trackPoint - object().position();
    if (length(way) > isThere)
        object().setPosition(object().position() + way * (goesToCentre ? 0.08f : 0.02f));
}

void AI_Gravedigger::ShovelJump_Slam() {
    constexpr int waves = 8;
    constexpr float aroundHim = 2;
    object().setLayer(layer);
    shovelInAir = shovelTrack = false;
    const Vec3 centre = slamPoint2->position();
    spawn(slamImpactPrefab, centre, fromEuler({-90, 0, 0}));
    for (int i = 0; i < waves; ++i) {
        const Vec3 way = turnAbout(axis::up, 360.0f * float(i) / waves) * object().forward();
        shootWave(centre + way * aroundHim, way);
    }
    ScreenShake::ShakeXY(20, 120, 12, 0);
    rumble(0.8f, 0.5f);
}

// --- The slab

void AI_Gravedigger::TryBlock(const Bullet& bullet) {
    constexpr float beforeHim = 2;
    logInfo("Try BLock");
    if (state != AIState::Chase && state != AIState::Idle) return;
    SetState(Block);
    const Vec3 way = unit(flat(bullet.object().position() - object().position()));
    if (auto* blocker =
            spawnPart<GraveBlocker>(graveBlockerPrefab, object().position() + way * beforeHim,
                                    lookAlong(way) * fromEuler({0, 90, 0})))
        blocker->SetMaster(this);
}

// --- Sounds

void AI_Gravedigger::Anim_StartSlamSound() { sound("GravediggerSlam"); }
void AI_Gravedigger::Anim_StepRun() { sound("GravediggerRunStep"); }
void AI_Gravedigger::Anim_StepWalk() { sound("GravediggerWalkStep"); }
void AI_Gravedigger::Anim_PrepSlam() { sound("GravediggerPrepSlam"); }
void AI_Gravedigger::Anim_StartSwingJump() { sound("GravediggerSwingJump"); }

void AI_Gravedigger::Anim_PrepJump(int value) {
    sound(value ? "GravediggerPrepJump" : "GravediggerSpreadShotJump");
}
