#include "game/bosses/redeemer/redeemer.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable_character.h"
#include "game/actors/hitters/pulse_pusher.h"
#include "game/actors/hitters/weapon_hitboxes.h"
#include "game/actors/player_global.h"
#include "game/bosses/boss.h"
#include "game/bosses/redeemer/redeemer_laser.h"
#include "game/bosses/redeemer/redeemer_missile_pool.h"
#include "game/bosses/redeemer/redeemer_parts.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/game_room.h"
#include "game/weapons/inventory.h"

COMPONENT(Redeemer, AI_Brain,
          FIELDS(enterTrigger, lockMusicThisTime, roomCentre, camFocus, cutsceneOnly, leftHand,
                 rightHand, coreThrusters, core, insidePlanes, steamParticles, sparkParticles,
                 punchDustParticles, particleDripper, impactSlamPrefab, redeemerCorpsePrefab,
                 flashColor, flashFadeTime, shineGlow, jumpCurve, missilePool, leftMissileLauncher,
                 rightMissileLauncher, missileCooldown, maxMissileCount, timeBetweenMissiles)
              CALLS(StopLaser, GetHit, OnDeath, Anim_Jump, Anim_StartThrusters, Anim_StopThrusters,
                    Anim_Land, Anim_Anchor, Anim_UnAnchor, Anim_SwipeStart, Anim_SwipeEnd,
                    Anim_PunchImpact, Anim_DoublePunchImpact, Anim_Footstep, Anim_FootUp, Anim_Thud,
                    Anim_EnableHitbox, Anim_DisableHitbox, produceSteam_Front,
                    produceSteam_Gargoyle, produceSteam_Back, SteamAll))

// --- The fight

void Redeemer::onStart() {
    AI_Brain::onStart();
    need(*this, dmg, partControl, killKey, anim, body, dmgChar, pulser, camFocus, core,
         enterTrigger, missilePool, particleDripper, theLaser, leftHand, rightHand, sparkParticles,
         punchDustParticles, leftMissileLauncher, rightMissileLauncher, roomCentre);
    for (Collider* one : object().getAllInChildren<Collider>()) colliders.push_back(one);
    glow(shineGlow);
}

void Redeemer::onDisable() {  // instead of AI_Brain's: its paths don't matter
    logInfo("DISABLE REDEEMER");
    if (startedFight) hideBossHealth();
}

void Redeemer::onFrame() {
    constexpr float pull = 0.5f, pullGrowth = 0.1f;  // of the camera
    constexpr float firstDrips = 0.2f, mostDrips = 35;
    const float time = Clock::frameTime();
    if (cutsceneOnly) return;
    if (!startedFight) return startFight();
    if (IsAlive()) {
        showBossHealth(dmg.get());
        camFocus->strength = std::min(camFocus->strength + pullGrowth * time, pull);
        particleDripper->rate =
            std::max((1 - dmg->GetCurrentHealthPercent() - firstDrips) * mostDrips, 0.0f);
        updateMissiles(time);
    }
    for (float* one : {&timer, &punchCooldown, &jumpCooldown, &laserCooldown})
        countDown(*one, time);
    act(time);
}

void Redeemer::startFight() {
    guardSleep(dmg.get());
    if (!enterTrigger->IsUnlocked()) return;
    camFocus->setEnabled(true);
    startedFight = true;
}

void Redeemer::act(float time) {
    switch (state) {
        case AIState::Dead: return fadeAway(time);
        case AIState::Idle: SetState(AIState::Chase); return;
        case AIState::Chase:
            turnToPlayer(time);
            decideAttack();
            return;
        case AIState::Attack:
            if (swiping) swipe();
            return;
        case ChargeLaser:
            if (timer <= 0) SetState(AIState::Shoot);
            return;
        case AIState::Laser: return holdLaser();
        case AIState::Land:
            if (timer <= 0) SetState(AIState::Chase);
            return;
        case AIState::Jump: return leap(playerPosition(), 0.85f, time);
        case LeapToCentre: return leap(roomCentre->position(), 1, time);
        default: return;
    }
}

bool Redeemer::SetState(AIState newState) {
    constexpr float leastPause = 1;
    if (cutsceneOnly) return false;
    if (newState == AIState::PrepJump && shooting) newState = AIState::Chase;
    if (!AI_Brain::SetState(newState)) return false;
    jumpCooldown = std::max(jumpCooldown, leastPause);
    setFootDown();
    enter(newState);
    return true;
}

void Redeemer::enter(AIState newState) {
    constexpr float laserTime = 8;
    switch (newState) {
        case AIState::Chase:
            startMusic();
            setBool("walk", true);
            jumpCooldown = maxJumpCooldown;
            break;
        case AIState::Attack: punch(); break;
        case AIState::DecideAttack: decideAttack(); break;
        case ChargeLaser:
            prepLaser = false;
            timer = 1;
            break;
        case AIState::Land: timer = 1; break;
        case AIState::Laser:
            theLaser->StartShoot();
            if (currentPhase == 2) shootMissiles();
            timer = laserTime;
            break;
        case AIState::PrepJump:
            trigger("jump");
            produceSteam_Front(0);
            break;
        case AIState::Shoot:
            setBool("walk", false);
            trigger("laser");
            break;
        case AIState::Jump:
        case LeapToCentre: trackAngle = object().eulerAngles().y; break;
        case PrepLeapToCentre:
            trigger("jump");
            prepLaser = true;
            break;
        default: break;
    }
}

void Redeemer::calcPhase() {
    constexpr float hurt = 0.7f, badlyHurt = 0.3f;
    const float health = dmg->GetCurrentHealthPercent();
    currentPhase = health > hurt ? 0 : health > badlyHurt ? 1 : 2;
}

void Redeemer::decideAttack() {
    constexpr float near = 8;  // its fists reach so far
    constexpr float far = 18;
    constexpr float betweenLasers = 30, betweenLastLasers = 28;  // seconds
    const float away = playerDistance();
    calcPhase();
    maxJumpCooldown = currentPhase == 0 ? 4 : 2;
    if (currentPhase > 0) {
        if (laserCooldown <= 0 && !shooting) {
            laserCooldown = currentPhase == 1 ? betweenLasers : betweenLastLasers;
            SetState(PrepLeapToCentre);
            return;
        }
        if (canFireMissilesTimer <= 0) shootMissiles();
    }
    if (away < near && punchCooldown <= 0)
        SetState(AIState::Attack);
    else if (away > far && jumpCooldown <= 0)
        SetState(AIState::PrepJump);
    else
        SetState(AIState::Chase);
}

/// When the player comes for the first time, the cutscene before the fight has music of its own.
void Redeemer::startMusic() {
    if (std::exchange(playMusic, true)) return;
    const bool isLocked = lockMusicThisTime && lockMusicThisTime->IsUnlocked();
    if (!isLocked && GameSave::GetSaveData()->IsKeyUnlocked("redeemer_cutscene_watched"))
        sound("RedeemerBossStart_NoIntro");
}

// --- Its walk: the clips carry it

void Redeemer::turnToPlayer(float time) {
    constexpr float turning = 0.5f;
    const Vec3 way = flat(toPlayer());
    if (!footDown && way != Vec3(0))
        object().setRotation(blend(object().rotation(), lookAlong(way), turning * time));
}

void Redeemer::setFootDown() {
    footDown = true;
    rumbleFrom(object().position(), 0.5f, 0.2f, 35);
}

void Redeemer::Anim_Footstep() {
    sound("RedeemerStep");
    ScreenShake::ShakeXY(4, 8, 6, 0);
    setFootDown();
}

void Redeemer::Anim_FootUp() {
    sound("RedeemerPreStep");
    footDown = false;
}

void Redeemer::Anim_Thud() { ScreenShake::ShakeXY(5, 12, 12, 0); }

// --- What it loses

void Redeemer::GetHit() { particleDripper->emit(6); }

void Redeemer::OnDeath() {
    if (!SetState(AIState::Dead)) return;
    partControl->Rejoin();
    missilePool->KillMissiles();
    killKey->Unlock();
    for (const AnimatorParameter& one : anim->parameters())
        if (one.kind == AnimatorParameter::Kind::boolean ||
            one.kind == AnimatorParameter::Kind::trigger)
            anim->setBool(one.name, false);
    anim->setEnabled(true);
    anim->play("Idle");
    anim->setBool("dead", true);
    particleDripper->stop();
    theLaser->StopAll();
    theLaser->object().destroy();
    core->destroy();
    stopSparks();
    body->setVelocity(Vec3(0));  // the last blow doesn't move such a weight
    ScreenFade::Flash(flashColor, flashFadeTime);
    push(false);
    camFocus->Kill(10);
    if (Inventory::instance) Inventory::GainSoul(100);
    hideBossHealth();
}

void Redeemer::fadeAway(float time) {
    constexpr float cracksBelow = 0.2f;
    if (shineGlowTween <= -1) return leaveCorpse();
    shineGlowTween -= time;
    logTrace("shineGlow: ", shineGlow);
    const float amount = std::max(shineGlow * shineGlowTween, 0.0f);
    dmgChar->SetCrackAmount(amount - cracksBelow);
    dmgChar->ResetBaseMaterial();
    glow(amount);
}

void Redeemer::glow(float amount) const {
    static const ValueName shine = "_ShineGlow";
    for (MeshRenderer& one : living(insidePlanes)) one.properties.set(shine, amount);
}

void Redeemer::leaveCorpse() {
    spawn(redeemerCorpsePrefab, object().position(), object().rotation(),
          GameRoom::GetCurrentContents());
    object().destroy();
}

void Redeemer::enableColliders(bool on) const {
    for (Collider& one : living(colliders)) one.setEnabled(on);
}
