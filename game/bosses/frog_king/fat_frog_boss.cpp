/*
 * Runs a boss fight as a state machine that is pushed on from two sides: animation clips call the
 * `Anim_` methods, while `onStep` and `onFrame` run the timers and movement of the current state.
 * A leap begins in `leaveGround`, whose change of state calls `startJump`; `followJump` then moves
 * him until a clip calls for `land`. Sucking ends by itself after its last tile, or early when
 * `SuckUpBomb` stuns him. `onPlatform` is kept up to date through all of this because `die` picks
 * the ending by it.
 */
#include "game/bosses/frog_king/fat_frog_boss.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/ai/game_node.h"
#include "game/bosses/boss.h"
#include "game/bosses/frog_king/frog_floor_hinge.h"
#include "game/bosses/frog_king/frog_septre.h"
#include "game/core/base_key.h"
#include "game/core/screen_fade.h"
#include "game/core/spawn_part.h"
#include "game/effects/temporary_particles.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/platform/achievement_control.h"
#include "game/story/cutscenes/soul_scenes.h"
#include "game/world/objects/pots/hurl_pot.h"

COMPONENT(FatFrogBoss, AI_Brain,
          FIELDS(floor, septre, smasher, centrePoint, startPoint, jumpOffPoint, wetLock, drylock,
                 flashColor, flashFadeTime, mouthBone, landingSign, jumpSlamImpactPrefab,
                 shotPrefab, splashParticles, mouthExplosionParticles, drips, endingSoul,
                 mainSuckPower, jumpCurve, jumpAirTime)
              CALLS(OnDeath, Anim_Scream, Anim_StartJump, Anim_JumpPeak, Anim_JumpSlam, Anim_Suck,
                    Anim_SuckSound, Anim_JumpOff, Anim_JumpLandOff, Anim_HandClamp, Anim_DoTilt,
                    Anim_DropTilt, Anim_Reload, Anim_Shoot, Anim_Turn, Anim_ButtWiggle,
                    Anim_StartMovement, Anim_MouthExploded, Anim_SuckBombHeadSlam))

constexpr float rumbleRange = 45;  // the pad feels him up to here

void FatFrogBoss::onStart() {
    AI_Brain::onStart();
    need(*this, dmg, control, landingSign, lookIk);
    // Without a point he leaps back to where he stood at the start.
    jumpOffPos = jumpOffPoint ? jumpOffPoint->position() : object().position();
    startPos = startPoint ? startPoint->position() : object().position();
    trigger("start");
}

// --- The fight

bool FatFrogBoss::SetState(AIState newState) {
    constexpr float stunTime = 4, untilFirstTile = 0.5f;
    // When the base refuses the change, none of the set-up below may run, or a running state would
    // lose its timer and counts.
    if (!AI_Brain::SetState(newState)) return false;
    switch (newState) {
        case AIState::Stunned:
            // `onStep` leaves the strength alone during a stun, so what was left of it would pull
            // the player again once he is idle.
            suckStrength = 0;
            timer = stunTime;
            if (anim) anim->clearTrigger("end_stun");  // of the last time
            break;
        case AIState::Jump: startJump(); break;
        case Suck:
            suckTileCount = 0;
            timer = untilFirstTile;
            break;
        default: break;
    }
    return true;
}

void FatFrogBoss::onStep() {
    constexpr float sinking = 3;
    if (state != AIState::Dead) showBossHealth(dmg.get());
    // One timer serves both the stun and the tiles; `SetState` sets it anew on entering either.
    countDown(timer, Clock::stepTime);
    switch (state) {
        case AIState::Idle:
        case AIState::PrepJump:
            // What is left of the suction fades after he has stopped. From 2 it loses 1 a second,
            // and as `pullPlayer` caps it at 1, the player feels a full second of undiminished
            // pull and then a second of weakening.
            if (suckStrength <= 0) return;
            countDown(suckStrength, Clock::stepTime);
            return pullPlayer();
        case Suck: return suck();
        case AIState::Stunned:
            // Sent again on each step until the state changes, which is why `SetState` clears it
            // before the next stun.
            if (timer <= 0) trigger("end_stun");
            return;
        case AIState::Dead:
            // Only a death in the water lets him sink, by 3 units a second; on the floor he stays
            // lying.
            if (!diedOnPlatform)
                object().setPosition(object().position() - axis::up * sinking * Clock::stepTime);
            return;
        default: return;
    }
}

void FatFrogBoss::onFrame() {
    if (state == AIState::Jump) followJump();
    showLandingSign();
    lookAtPlayer();
}

void FatFrogBoss::lookAtPlayer() {
    const bool looks = state == AIState::Jump || state == AIState::Idle ||
                       state == AIState::PrepJump || state == Suck;
    // The weight changes by at most 1 a second, so his gaze takes a whole second to turn fully to
    // the player or away.
    ikWeight = moveTowards(ikWeight, looks ? 1 : 0, Clock::frameTime());
    if (PlayerGlobal::instance) lookIk->LookAt(playerPosition(), ikWeight);
}

void FatFrogBoss::onDisable() {
    AI_Brain::onDisable();
    hideBossHealth();
}

// --- Leaps

/// The free place nearest to the player.
Vec3 FatFrogBoss::placeAtPlayer() const {
    constexpr float around = 14;
    return PlayerGlobal::instance ? GameNode::GrabClosestPosition(playerPosition(), around)
                                  : object().position();
}

// Runs inside `SetState`, so whatever differs for a certain leap has to be set after `leaveGround`
// has returned.
void FatFrogBoss::startJump() {
    constexpr float protection = 0.5f;
    dmg->SetInvul(protection);
    jumpStart = object().position();
    jumpTween = 0;
    isOffFloor = false;
    if (std::exchange(firstJump, false)) {
        jumpEnd = centrePoint ? centrePoint->position() : jumpStart;
        // Makes the first leap off the floor lead to `startPos`; from then on `Anim_JumpOff`
        // alternates.
        jumpAway = true;
    } else {
        jumpEnd = placeAtPlayer();
    }
}

void FatFrogBoss::followJump() {
    constexpr float takenOff = 0.2f, turning = 3;
    if (jumpTween >= 1) return;
    // `jumpTween` is the share of the air time that has passed: with a `jumpAirTime` of 2, half a
    // second gives 0.25. The curve turns it into a share of the straight line between both ends.
    // Reaching 1 only stops the movement; the state stays as it is until a clip calls for `land`.
    jumpTween = std::min(jumpTween + Clock::frameTime() / jumpAirTime, 1.0f);
    object().setPosition(jumpStart + (jumpEnd - jumpStart) * jumpCurve(jumpTween));
    if (jumpTween > takenOff && jumpTween < 1) onPlatform = false;
    // He comes down with his mouth towards the player.
    if (!PlayerGlobal::instance) return;
    // Measured from where he will land, not from where he is in the air, so that he is turned
    // rightly on arrival. When the player is within one unit of that place he keeps his direction.
    const Vec3 way = flat(playerPosition() - jumpEnd);
    if (length(way) > 1) control->UpdateRotation(turning * Clock::frameTime(), -way, 180);
}

/// His shadow falls aside in the evening.
void FatFrogBoss::showLandingSign() const {
    constexpr float aboveFloor = 0.08f;
    // Set on every frame, so the sign vanishes as soon as the state is no longer a leap. Leaps
    // into the water show none.
    landingSign->setOn(state == AIState::Jump && !isOffFloor);
    if (landingSign->isOn()) landingSign->setPose(jumpEnd + axis::up * aboveFloor, noTurn);
}

// The counterpart of `land`, which puts him back on the "Enemy" layer.
void FatFrogBoss::leaveGround() {
    object().setLayer("Corpses");
    SetState(AIState::Jump);
}

void FatFrogBoss::land(bool isOnFloor) {
    ScreenShake::ShakeXY(8, 80, 20, 0);
    object().setLayer("Enemy");
    onPlatform = isOnFloor;
    SetState(AIState::Idle);
}

void FatFrogBoss::Anim_Scream() {
    ScreenShake::Shake(10, 50, 10);
    sound("SwampKingInitialRoar");
    rumbleFrom(object().position(), 0.2f, 0.4f, rumbleRange);
}

void FatFrogBoss::Anim_StartJump() {
    constexpr float protection = 0.8f, dripTime = 5;
    leaveGround();
    // Asks for longer protection than the 0.5 seconds from `startJump`, so it has to come after
    // `leaveGround`.
    dmg->SetInvul(protection);
    if (drips) drips->Emit(dripTime);
    sound("SwampKingJumpFromWater");
}

void FatFrogBoss::Anim_JumpPeak() { sound("SwampKingBigDrop"); }

void FatFrogBoss::Anim_JumpSlam() {
    land(true);
    rumbleFrom(object().position(), 0.8f, 0.5f, rumbleRange);
    spawn(jumpSlamImpactPrefab, object().position(), fromEuler({-90, 0, 0}));
    if (smasher) smasher->Smash(1);
    if (floor) floor->ParticleSlam();
    sound("SwampKingLandPlatform");
}

void FatFrogBoss::Anim_JumpOff() {
    sound("SwampKingJumpFromPlatform");
    leaveGround();
    // Must follow `leaveGround`: `startJump` has just aimed at a place near the player and marked
    // the leap as one onto the floor. The targets take turns: first `startPos` with "tilt", then
    // `jumpOffPos` with "shoot", then `startPos` again.
    jumpEnd = jumpAway ? startPos : jumpOffPos;
    isOffFloor = true;
    trigger(jumpAway ? "tilt" : "shoot");
    jumpAway = !jumpAway;
    onPlatform = false;
}

void FatFrogBoss::Anim_JumpLandOff() {
    constexpr int fewest = 30, most = 75;
    land(false);
    sound("SwampKingLandWater");
    rumbleFrom(object().position(), 0.7f, 0.35f, rumbleRange);
    if (smasher) smasher->Smash(0.5f);
    logInfo("SPLASH DOWN");
    for (ParticleSystem& one : living(splashParticles)) one.emit(chance().range(fewest, most));
}

// --- On the floor he sucks

void FatFrogBoss::Anim_Suck() { SetState(Suck); }
void FatFrogBoss::Anim_SuckSound() { sound("SwampKingSuck"); }

void FatFrogBoss::suck() {
    constexpr float growth = 2, strongest = 2, untilNextTile = 0.5f;
    constexpr int tiles = 5;
    // Grows from 0 to 2 within a second. The pull is already at its full after half of that; the
    // rest is a reserve that makes it last longer once he stops.
    suckStrength = std::min(suckStrength + growth * Clock::stepTime, strongest);
    pullPlayer();
    if (timer > 0) return;
    timer = untilNextTile;
    if (floor) floor->SuckRandomTile(mouthBone.get());
    // The first tile goes after half a second and the others follow at the same interval, so the
    // fifth ends the sucking after about 2.5 seconds.
    if (++suckTileCount >= tiles) SetState(AIState::Idle);
}

/// Not through the water, below the floor.
void FatFrogBoss::pullPlayer() {
    if (!mouthBone || !PlayerGlobal::instance || PlayerGlobal::instance->IsDrowning()) return;
    SceneObject& player = PlayerGlobal::instance->object();
    const Vec3 way = unit(flat(mouthBone->position() - player.position()));
    // At a strength of 0.4 and a power of 5 the player is drawn along by 2 units a second. Height
    // plays no part, as the way is flattened.
    const float speed = std::min(suckStrength, 1.0f) * mainSuckPower;
    player.setPosition(player.position() + way * speed * Clock::stepTime);
}

// Called by `FatFrogMouth` for an explosion during the sucking. Leaving that state makes
// `IsSucking` false, so a second bomb is not swallowed during the stun.
void FatFrogBoss::SuckUpBomb() {
    sound("SwampKing_BombSpecialHit");
    trigger("suckbomb");
    SetState(AIState::Stunned);
    if (floor) floor->Drop();
    if (mouthExplosionParticles) mouthExplosionParticles->emit(4);
}

void FatFrogBoss::Anim_MouthExploded() {
    sound("SwampKing_BombSpecialExplode");
    ScreenShake::Shake(12, 8, 12);
    if (mouthExplosionParticles) mouthExplosionParticles->emit(20);
    rumbleFrom(object().position(), 0.8f, 0.2f, rumbleRange);
}

void FatFrogBoss::Anim_SuckBombHeadSlam() {
    sound("SwampKing_BombSpecialLand");
    ScreenShake::ShakeXY(8, 18, 8, 0);
    rumbleFrom(object().position(), 0.4f, 0.1f, rumbleRange);
    if (mouthExplosionParticles) mouthExplosionParticles->emit(10);
    AchievementControl::UnlockAchievement("ach_king");
}

// --- In the water he lifts the floor, or spits

void FatFrogBoss::Anim_HandClamp(int value) {
    ScreenShake::Shake(4, 6, 4);
    logInfo(" HAND CLAMP: ", value);
    // The sound belongs to values of 0 and below; the others only shake the picture.
    if (value <= 0) sound("SwampKingPrepPush");
}

void FatFrogBoss::Anim_DoTilt() {
    // The clip can reach this point after his death, when `OnDeath` has already dropped the floor;
    // lifting it again would undo that.
    if (!IsAlive() || state == AIState::Dead)
        return logInfo("Edge case platform tilt attempt, bail out");
    if (floor) floor->LiftUp();
    setBool("tilt", false);
    sound("SwampKingPush");
}

void FatFrogBoss::Anim_DropTilt() {
    if (floor) floor->Drop();
}

void FatFrogBoss::Anim_Reload() { sound("SwampKingPrepBullet"); }

void FatFrogBoss::Anim_Shoot() {
    constexpr int volley = 6;
    sound("SwampKingBullet");
    ScreenShake::ShakeXY(4, 10, 8, 0);
    const Vec3 mouth = mouthBone ? mouthBone->position() : object().position();
    if (auto* pot = spawnPart<HurlPot>(shotPrefab, mouth + axis::up)) {
        // The pot reports its end through this callback, which keeps `bombList` down to those
        // still around.
        pot->SetOwner(this, [this](HurlPot& gone) { DestroyBomb(gone); });
        pot->ThrowAt(placeAtPlayer());
        bombList.emplace_back(pot);
    }
    // Counts calls, not pots: the sixth ends the volley even if one of them spawned nothing.
    if (++shots < volley) return;
    shots = 0;
    trigger("stop");
    SetState(AIState::Idle);
}

void FatFrogBoss::DestroyBomb(HurlPot& shot) { std::erase(bombList, &shot); }

// --- The end

void FatFrogBoss::OnDeath() {
    constexpr float dripTime = 2;
    if (state == AIState::Dead) return;
    ScreenFade::Flash(flashColor, flashFadeTime);
    hideBossHealth();
    if (floor) {
        floor->Drop();
        floor->FrogDied();
    }
    // Has to come before the change to `Dead`, because `die` still asks whether he was in the
    // middle of a leap.
    die();
    if (endingSoul) endingSoul->StartCutscene();
    const Vec3 here = object().position();
    if (septre) septre->ReceiveDamage({.from = here});
    if (drips) drips->Emit(dripTime);
    SetState(AIState::Dead);
    // The list is emptied before the pots are destroyed, so a `DestroyBomb` called meanwhile
    // cannot erase from the list that is being walked.
    for (HurlPot& shot : living(std::exchange(bombList, {}))) shot.object().destroy();
}

void FatFrogBoss::die() {
    const Vec3 here = object().position();
    // A death in the air above the floor counts as one on it: he is set to the height of
    // `centrePoint` and gets the ending for dry land.
    if (state == AIState::Jump && floor && floor->IsBelow(here)) {  // he drops onto it
        onPlatform = true;
        object().setPosition({here.x, centrePoint ? centrePoint->position().y : here.y, here.z});
    }
    // Kept apart from `onPlatform`, which later calls from the clips may still change, so that
    // `onStep` holds to one ending.
    diedOnPlatform = onPlatform;
    sound(onPlatform ? "SwampKing_DeathPlatform" : "SwampKing_DeathWater");
    trigger(onPlatform ? "die_land" : "die_water");
    const Ref<BaseKey>& key = onPlatform ? drylock : wetLock;
    if (key) key->Unlock();
}

// --- Sounds

void FatFrogBoss::Anim_Turn() { sound("SwampKingTurn"); }
void FatFrogBoss::Anim_ButtWiggle() { sound("SwampKingButtWiggle"); }
void FatFrogBoss::Anim_StartMovement() { sound("SwampKingMovement"); }
