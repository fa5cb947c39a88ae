/*
 * Runs a slime whose clips do the moving. The step code picks the moment to hop or strike and sets
 * animator triggers; the clips answer through the Anim_ methods, whose flags and timers the next
 * step reads. Patrol hops, Attack waits for the clip to end it, and Interrupt lasts while it is
 * thrown. On death two halves are spawned and thrown through fly(), which takes the movement away
 * from the clips until land() gives it back. Glow and growth run by frames, whatever the state.
 */
#include "game/enemies/slimes/ai_slime.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/drawable.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player/damageable_player.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/battles/enemy_wave.h"
#include "game/core/globals.h"
#include "game/rooms/game_room.h"

COMPONENT(AI_Slime, AI_Brain,
          FIELDS(size, subSlimePrefab, shrapnelMesh, dangerColor, baseColor, minHopSpike,
                 maxHopSpike, minHopWait, maxHopWait, attackRange, turnLerpSpeed, slimeAmount)
              CALLS(OnDeath, Anim_StartHop, Anim_IsHopping, Anim_DidHop, Anim_BeginAttack,
                    Anim_AttackActive, Anim_EndAttack, Anim_PlaySlimeSound, Anim_Danger))

namespace {
constexpr float safeAtFirst = 0.25f;  // seconds after it was thrown
}

void AI_Slime::onEnable() {
    AI_Brain::onEnable();
    // Zero marks the first time. Later on the scale must not be read again, since grow() may have
    // it at a share of the full size.
    if (mainScale > 0) return;
    mainScale = object().localScale().x;
    isHopping = false;
    SetState(AIState::Patrol);
    // Spreads the first hops, so slimes enabled together don't jump in step.
    hopStartTimer = chance().range(0.0f, 1.5f);
}

void AI_Slime::onStart() {
    AI_Brain::onStart();
    need(*this, anim, groundSensor, body, pathfinder, dmg);
    drawHopSpikeCounter();
}

void AI_Slime::drawHopSpikeCounter() { hopSpikeCounter = chance().range(minHopSpike, maxHopSpike); }

void AI_Slime::SetWave(EnemyWave* wave) { enemyWave = wave; }

void AI_Slime::slimeSound(std::string_view word) {
    constexpr const char* prefixes[] = {"SlimeBig", "SlimeMedium", "SlimeSmall"};
    logInfo("Slime Sound: ", word);
    sound(std::string(prefixes[std::size_t(size)]).append(word));
}

bool AI_Slime::SetState(AIState newState) {
    if (!AI_Brain::SetState(newState)) return false;
    backupAttackTimer = 0;
    if (newState == AIState::Patrol) isHopping = false;
    if (newState == AIState::Attack) {
        // Drops a hop that was asked for but hasn't begun, so it can't follow the attack.
        anim->clearTrigger("hop");
        anim->setTrigger("attack");
    }
    return true;
}

// --- Each step

void AI_Slime::onStep() {
    if (!PlayerGlobal::instance) return;
    feelGround();
    // Keeps only the yaw, so whatever has tipped the body is undone at each step.
    object().setRotation(turnAbout(axis::up, object().eulerAngles().y));
    const Vec3 way = toPlayer();
    // checkAttack stays true from a landing until the next hop starts, so he is also struck if he
    // walks up to it in between.
    if (checkAttack && length(flat(way)) < attackRange) SetState(AIState::Attack);
    act();
}

void AI_Slime::act() {
    constexpr float longest = 4;  // seconds, should its clip never end it
    if (state == AIState::Patrol) return hopChase(playerPosition());
    if (state != AIState::Attack && state != AIState::Interrupt) return;
    backupAttackTimer += Clock::stepTime;
    if (backupAttackTimer > longest) SetState(AIState::Patrol);
}

void AI_Slime::feelGround() {
    constexpr float friction = 0.94f;
    // A thrown slime still touches the ground in its first steps. Without the test for rising,
    // land() would end the flight at once.
    const bool stands = groundSensor->IsOnGround() &&
                        (!inAir || body->velocity().y <= 0);  // not while it takes off
    if (stands && !onGround) {
        // Spawn() turns the object without touching angle; taken over here, the next steer() goes
        // on from where it really faces.
        angle = object().eulerAngles().y;
        land();
    }
    onGround = stands;
    if (!onGround) return;
    const Vec3 speed = body->velocity();
    // Taken off at each step on the ground: a speed of 10 becomes 9.4, then about 8.8.
    body->setVelocity({speed.x * friction, speed.y, speed.z * friction});
}

void AI_Slime::land() {
    // Only a thrown slime gets past this; the end of a normal hop comes from Anim_DidHop().
    if (!std::exchange(inAir, false)) return;
    anim->rootMotion = true;
    slimeSound("Land");
    trigger("slump");
    SetState(AIState::Patrol);
}

// --- Hops

void AI_Slime::hopChase(Vec3 goal) {
    constexpr float nearGoal = 2;
    if (hopStartTimer > 0) {
        countDown(hopStartTimer, Clock::stepTime);
        return;
    }
    pathfinder->CreatePathToPoint(goal, nearGoal);
    // It turns only from the start of a hop until it lands, not while it sits.
    if (!checkAttack) steer(pathfinder->GetNextWayPoint());
    // This timer runs on even while isHopping is set. Should a clip never clear that flag, a new
    // hop is asked for after maxHopWait, and the slime doesn't stay stuck.
    if (hopFixTimer > maxHopWait)
        hop();
    else
        hopFixTimer += Clock::stepTime;
    if (isHopping) return;
    if (hopTimer <= 0)
        hop();
    else
        hopTimer -= Clock::stepTime;
}

void AI_Slime::steer(Vec3 goal) {
    Vec3 way = flat(goal - object().position());
    // Right above or below the goal there is no direction to turn to, so it keeps its own.
    if (way == Vec3(0)) way = object().forward();
    angle = blendAngle(angle, heading(way), Clock::stepTime * turnLerpSpeed);
    object().setRotation(turnAbout(axis::up, angle));
}

void AI_Slime::hop() {
    hopFixTimer = 0;
    hopTimer = chance().range(minHopWait, maxHopWait);
    trigger("hop");
}

void AI_Slime::Anim_IsHopping(bool value) {
    isHopping = value;
    if (value) slimeSound("Jump");
}

void AI_Slime::Anim_DidHop() {
    slimeSound("Land");
    checkAttack = true;
    isHopping = false;
    // Counted on landing: drawn as 3, the third landing attacks and a new number is drawn.
    if (--hopSpikeCounter > 0) return;
    drawHopSpikeCounter();
    SetState(AIState::Attack);
}

// --- Spikes

void AI_Slime::Anim_BeginAttack() {
    shrapnelShouldGlow = true;
    shrapnelGlowMod = 1;
    slimeSound("Charge");
}

void AI_Slime::Anim_AttackActive(bool value) {
    // The glow doubles as the spikes come out, from 1.5 to 3 times dangerColor, and fades from
    // there.
    shrapnelGlowMod = 2;
    shrapnelShouldGlow = false;
    isAttacking = value;
    // Cleared only when the spikes go in, so one thrust hurts once however long he touches them.
    if (!value) damageThisFrame = false;
}

void AI_Slime::Anim_EndAttack() {
    // No wait before the next hop, and with checkAttack set a player still in range is struck
    // again first.
    hopTimer = 0;
    checkAttack = true;
    SetState(AIState::Patrol);
}

// Stay rather than enter: he may already be touching the slime when the spikes come out.
void AI_Slime::onTriggerStay(Collider& other) {
    if (!isAttacking || damageThisFrame || other.object().tag != "Player") return;
    auto* player = other.object().get<DamageablePlayer>();
    if (!player) return;
    damageThisFrame = true;
    const Vec3 here = object().position();
    player->ReceiveDamage({.from = here, .at = other.closestPoint(here)});
}

// --- What is seen

void AI_Slime::onFrame() {
    updateGlow();
    grow();
}

void AI_Slime::updateGlow() {
    // Full glow takes half a second, fading from it 0.8.
    constexpr float rise = 2, fall = 1.25f, danger = 1.5f;  // a second
    static const ValueName emission = "_EmissionColor";
    if (shrapnelShouldGlow)
        shrapnelGlow = std::min(shrapnelGlow + rise * Clock::frameTime(), 1.0f);
    else if (shrapnelGlow <= 0)
        return;
    else
        countDown(shrapnelGlow, fall * Clock::frameTime());
    if (!shrapnelMesh) return;
    shrapnelMesh->properties.set(
        emission, blend(baseColor, dangerColor * (danger * shrapnelGlowMod), shrapnelGlow));
}

void AI_Slime::grow() {
    constexpr float speed = 8, grown = 0.999f;
    if (scale >= 1) return;
    scale = blend(scale, 1.0f, speed * Clock::frameTime());
    // The blend covers a share of what is left each frame and may never quite arrive, so the last
    // thousandth is skipped and the work ends.
    if (scale > grown) scale = 1;
    object().setLocalScale(Vec3(mainScale * scale));
}

// --- Thrown

void AI_Slime::fly(Vec3 velocity) {
    // Callers throw slimes that were spawned a moment ago, so this comes before anything that uses
    // anim or body.
    init();
    SetState(AIState::Interrupt);
    inAir = true;
    onGround = false;
    // Otherwise the clip's own movement would compete with the velocity set below.
    anim->rootMotion = false;
    body->setVelocity(velocity);
}

void AI_Slime::PipeSpawn(Vec3 velocity) {
    constexpr float small = 0.2f;
    slimeSound("Spawn");
    fly(velocity);
    dmg->SetInvul(safeAtFirst);
    scale = small;
    object().setLocalScale(Vec3(mainScale * scale));
}

void AI_Slime::Spawn(Vec3 impactPos) {
    constexpr float slowest = 20, fastest = 25;
    const Vec3 way = unit(object().position() - impactPos);
    // Adding up to a level direction gives a climb of 45 degrees; an impact point straight below
    // sends it straight up.
    fly(unit(way + axis::up) * chance().range(slowest, fastest));
    object().setRotation(turnAbout(axis::up, heading(way) + 180));
    if (auto* character = object().get<DamageableCharacter>())
        character->ForceFlash(3, Damageable::DamageType::Standard);
    dmg->SetInvul(safeAtFirst);
}

// --- Two out of one

void AI_Slime::OnDeath() {
    if (!subSlimePrefab || !PlayerGlobal::instance) return;
    const Vec3 here = object().position();
    const Vec3 away = unit(here - playerPosition());
    // The impact point lies 2 towards the player, so both halves fly away from him, one to each
    // side.
    const Vec3 aside = turnAbout(axis::up, 90) * away, impact = here - away * 2.0f;
    if (spawnHalf(aside, impact, "split_right")) spawnHalf(-aside, impact, "split_left");
}

/// Where a wall is near, it goes straight up: nobody reaches a half that has flown over it.
AI_Slime* AI_Slime::spawnHalf(Vec3 aside, Vec3 impact, const char* clip) {
    constexpr float flight = 5.5f, beside = 0.2f;
    const Vec3 here = object().position();
    // The ray's direction equals aside + 2 * away, the same one Spawn() works out from the half's
    // place and the impact.
    const bool isFree = !Globals::instance ||
                        !physics::ray(here + axis::up * beside, here + aside - impact, flight,
                                      Globals::instance->solidLayers, physics::Triggers::ignore);
    const Vec3 place = here + aside * (isFree ? 1 : beside);
    const auto half =
        spawn(subSlimePrefab, place, object().rotation(), GameRoom::GetCurrentContents());
    if (!half) return nullptr;
    auto* slime = half->get<AI_Slime>();
    if (slime) {
        // A point right below its place makes Spawn() throw it straight up.
        slime->Spawn(isFree ? impact : place - axis::up);
        // Handed on, so that the halves of this half join the wave as well.
        slime->SetWave(enemyWave.get());
        if (enemyWave) enemyWave->AddBrain(*slime);
    } else {
        half->setRotation(noTurn);
    }
    if (auto* animator = half->getInChildren<Animator>()) animator->play(clip);
    return slime;
}
