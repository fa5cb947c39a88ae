/*
 * Holds the frame of the boss fight: waking, walking, choosing attacks, taking damage and dying.
 * The coroutine in fight does the choosing and is advanced from onStep, after the cooldowns;
 * onFrame handles what runs beside it, such as the health bar, the camera, the dripping and the
 * missiles. The clips answer through the Anim_ methods, which say when a foot is up and the body
 * may turn. OnDeath replaces the fight with fadeAway, which ends by putting a corpse in the
 * object's place.
 */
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

// The names under HEARS have no methods: punch, leap and fireLaser wait for them with clip().
COMPONENT(Redeemer, AI_Brain,
          FIELDS(enterTrigger, lockMusicThisTime, roomCentre, camFocus, cutsceneOnly, leftHand,
                 rightHand, coreThrusters, core, insidePlanes, steamParticles, sparkParticles,
                 punchDustParticles, particleDripper, impactSlamPrefab, redeemerCorpsePrefab,
                 flashColor, flashFadeTime, shineGlow, jumpCurve, missilePool, leftMissileLauncher,
                 rightMissileLauncher, missileCooldown, maxMissileCount, timeBetweenMissiles)
              CALLS(StopLaser, GetHit, OnDeath, Anim_StartThrusters, Anim_StopThrusters,
                    Anim_PunchImpact, Anim_DoublePunchImpact, Anim_Footstep, Anim_FootUp, Anim_Thud,
                    Anim_EnableHitbox, Anim_DisableHitbox, produceSteam_Front,
                    produceSteam_Gargoyle, produceSteam_Back, SteamAll)
                  HEARS(Anim_Jump, Anim_Land, Anim_Anchor, Anim_UnAnchor, Anim_SwipeStart,
                        Anim_SwipeEnd))

// --- The fight

void Redeemer::onStart() {
    AI_Brain::onStart();
    need(*this, dmg, partControl, anim, body, dmgChar, pulser, camFocus, core, enterTrigger,
         missilePool, theLaser, leftHand, rightHand, sparkParticles, punchDustParticles,
         leftMissileLauncher, rightMissileLauncher, roomCentre);
    killKey = object().get<BaseKey>();
    for (Collider* one : object().getAllInChildren<Collider>()) colliders.push_back(one);
    glow(shineGlow);
    moves.begin(fight());
}

void Redeemer::onDisable() {  // instead of AI_Brain's: its paths don't matter
    logInfo("DISABLE REDEEMER");
    // The bar is put up only once the fight has begun, so there is nothing to hide before that.
    if (startedFight) hideBossHealth();
}

void Redeemer::onFrame() {
    constexpr float pull = 0.5f, pullGrowth = 0.1f;  // of the camera
    constexpr float firstDrips = 0.2f, mostDrips = 35;
    const float time = Clock::frameTime();
    if (!startedFight || !IsAlive()) return;
    showBossHealth(dmg.get());
    // From 0 the camera's pull takes five seconds to reach its full 0.5.
    camFocus->strength = std::min(camFocus->strength + pullGrowth * time, pull);
    // Nothing drips while health is at 80 percent or more; at half health the rate is (1 - 0.5 -
    // 0.2) * 35 = 10.5.
    if (particleDripper)
        particleDripper->rate =
            std::max((1 - dmg->GetCurrentHealthPercent() - firstDrips) * mostDrips, 0.0f);
    updateMissiles(time);
    if (state == AIState::Laser) partControl->TrackPlayer();
}

void Redeemer::onStep() {
    if (cutsceneOnly) return;
    // Counted before the moves, so that fight decides with this step's values.
    for (float* one : {&punchCooldown, &jumpCooldown, &laserCooldown})
        countDown(*one, Clock::stepTime);
    moves.step();
}

bool Redeemer::SetState(AIState newState) {
    if (cutsceneOnly || !AI_Brain::SetState(newState)) return false;
    // After a change of state it can't turn until a clip lifts a foot again.
    setFootDown();
    return true;
}

/// Once somebody has come in, it walks after him until it can do something worse.
Move Redeemer::fight() {
    constexpr float near = 12, far = 18;
    do {
        co_await nextStep;
        guardSleep(dmg.get());
    } while (!enterTrigger->IsUnlocked());
    camFocus->setEnabled(true);
    startedFight = true;

    for (;;) {
        // Chase is entered at the start and again after each attack. SetState has to answer false
        // while it is already chasing, or the jump cooldown would be refilled every step and it
        // would never leap.
        if (SetState(AIState::Chase)) {
            startMusic();
            setBool("walk", true);
            jumpCooldown = currentPhase == 0 ? 4 : 2;
        }
        co_await nextStep;
        turnToPlayer();
        calcPhase();
        // The laser goes before the other attacks, but waits for a running volley to end, as a
        // leap does. Fists don't wait.
        if (currentPhase > 0 && laserCooldown <= 0 && !shooting) {
            co_await fireLaser();
            continue;
        }
        if (currentPhase > 0 && canFireMissilesTimer <= 0) shootMissiles();
        const float away = playerDistance();
        // Between 12 and 18 units it does neither and just keeps walking.
        if (away < near && punchCooldown <= 0)
            co_await punch();
        else if (away > far && jumpCooldown <= 0 && !shooting)
            co_await leapAtPlayer();
    }
}

// The interrupted move can't tidy up after itself, so the pushing, the sparks and the fists'
// damage are switched off here before the fight starts over.
void Redeemer::breakOff() {
    push(false);
    stopSparks();
    moves.begin(fight());
}

void Redeemer::calcPhase() {
    constexpr float hurt = 0.7f, badlyHurt = 0.3f;
    const float health = dmg->GetCurrentHealthPercent();
    // Exactly 70 percent is already phase 1 and exactly 30 percent phase 2. The phase follows the
    // present health, so healing would lower it.
    currentPhase = health > hurt ? 0 : health > badlyHurt ? 1 : 2;
}

/// When the player comes for the first time, the cutscene before the fight has music of its own.
void Redeemer::startMusic() {
    // Chase is entered many times, but the music is considered just at the first.
    if (std::exchange(playMusic, true)) return;
    const bool isLocked = lockMusicThisTime && lockMusicThisTime->IsUnlocked();
    if (!isLocked && GameSave::GetSaveData()->IsKeyUnlocked("redeemer_cutscene_watched"))
        sound("RedeemerBossStart_NoIntro");
}

// --- Its walk: the clips carry it

void Redeemer::turnToPlayer() {
    constexpr float turning = 0.5f;
    const Vec3 way = flat(toPlayer());
    if (!footDown && way != Vec3(0))
        object().setRotation(blend(object().rotation(), lookAlong(way), turning * Clock::stepTime));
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

void Redeemer::GetHit() {
    if (particleDripper) particleDripper->emit(6);
}

void Redeemer::OnDeath() {
    // When the state is refused, as for one that is there for a cutscene only, nothing below
    // happens.
    if (!SetState(AIState::Dead)) return;
    partControl->Rejoin();
    missilePool->KillMissiles();
    if (killKey) killKey->Unlock();
    // All switches are cleared first, since "dead" is one of the parameters and has to be set
    // after them.
    for (const AnimatorParameter& one : anim->parameters())
        if (one.kind == AnimatorParameter::Kind::boolean ||
            one.kind == AnimatorParameter::Kind::trigger)
            anim->setBool(one.name, false);
    anim->setEnabled(true);
    anim->play("Idle");
    anim->setBool("dead", true);
    if (particleDripper) particleDripper->stop();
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
    // Takes the fight's place, so that no later step of an attack reaches for the laser or the
    // core destroyed above.
    moves.begin(fadeAway());
}

Move Redeemer::fadeAway() {
    constexpr float cracksBelow = 0.2f;
    for (float share = 1; share > -1; share -= Clock::stepTime) {  // dark for a second
        co_await nextStep;
        logTrace("shineGlow: ", shineGlow);
        // With a glow of 2, a share of 0.5 gives an amount of 1 and cracks of 0.8. From share 0
        // down the amount stays 0 and the cracks stay at -0.2.
        const float amount = std::max(shineGlow * share, 0.0f);
        dmgChar->SetCrackAmount(amount - cracksBelow);
        dmgChar->ResetBaseMaterial();
        glow(amount);
    }
    leaveCorpse();
}

void Redeemer::glow(float amount) const {
    static const ValueName shine = "_ShineGlow";
    for (MeshRenderer& one : living(insidePlanes)) one.properties.set(shine, amount);
}

void Redeemer::leaveCorpse() {
    // The corpse takes its pose from this object and goes into the room's contents, so it outlasts
    // the destroy that follows.
    spawn(redeemerCorpsePrefab, object().position(), object().rotation(),
          GameRoom::GetCurrentContents());
    object().destroy();
}

void Redeemer::enableColliders(bool on) const {
    for (Collider& one : living(colliders)) one.setEnabled(on);
}
