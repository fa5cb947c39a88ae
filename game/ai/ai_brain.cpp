/*
 * Holds what an enemy's brain needs whatever its kind: its components, its state, its part in
 * fights and its senses. Each brain enters a common list in init, through which Pause and Resume
 * reach all of them at once. Seeing the player goes through stages, from his recent arrival, life
 * and room to distance, field of view and finally a line free of walls.
 */
#include "game/ai/ai_brain.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_master.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/ai_patrol.h"
#include "game/ai/ai_sibling.h"
#include "game/ai/combat_engager.h"
#include "game/ai/emotes.h"
#include "game/ai/enemy_group.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/rooms/game_room.h"
#include "game/weapons/enchants/enchant_controller.h"

COMPONENT(AI_Brain, Component,
          FIELDS(eyeLine, fov, visionDistance, baseCombatTriggerDistance, fovTransform,
                 spineTransform, currentRoom, alwaysKnowWherePlayerIs, cullAtRange, cullRange,
                 state, isEngaged) CALLS(EngageCombat, DisengageCombat, StartAttack, BecomeIdle,
                                         BecomeHostile, Anim_PlaySound))

void AI_Brain::onStart() {
    // EngageCombat may have done this earlier; the spawn point is still taken only here.
    init();
    spawnPoint = object().position();
}

void AI_Brain::init() {
    // Both onStart and EngageCombat call this. A second run would enter the brain in the list
    // twice.
    if (std::exchange(initialized, true)) return;
    body = object().get<Body>();
    groundSensor = object().get<GroundSensor>();
    control = object().get<CharacterMovementControl>();
    pathfinder = object().get<AI_Pathfinder>();
    combatEngagement = object().get<CombatEngager>();
    dmg = object().get<Damageable>();
    siblings = object().get<AI_Sibling>();
    patrol = object().get<AI_Patrol>();
    emotionDisplay = object().getInChildren<Emotes>();
    anim = object().getInChildren<Animator>();
    if (anim) anim->keepStateWhenOff = true;
    brainList.push_back(this);
    // Who appears during a pause joins it. This has to follow the search for the animator and the
    // body, since pause does nothing more than set its flag without an animator.
    if (brainsPaused) pause();
    AI_Master::Add(this);
}

void AI_Brain::onDestroy() {
    std::erase(brainList, this);
    AI_Master::Remove(this);
}

void AI_Brain::onEnable() {
    // Pausing disables the brain, so the pathfinder stops and resumes with it through these two
    // methods.
    if (pathfinder) pathfinder->setEnabled(true);
}

void AI_Brain::onDisable() {
    if (pathfinder) pathfinder->setEnabled(false);
}

// --- All brains

void AI_Brain::Pause() {
    brainsPaused = true;
    for (AI_Brain& brain : living(brainList)) brain.pause();
}

void AI_Brain::Resume() {
    brainsPaused = false;
    for (AI_Brain& brain : living(brainList)) brain.resume();
}

/// Without an animator he goes on: what moves by itself has no pose to hold. Nobody is hurt meanwhile.
void AI_Brain::pause() {
    // A second pause must change nothing: it would store the speed 0 set by the first, and resume
    // would leave him frozen.
    if (std::exchange(paused, true) || !anim) return;
    pauseAnimSpeed = std::exchange(anim->speed, 0.0f);
    // Remembers whether the pause switched him off, so that resume doesn't wake a brain that was
    // off before.
    disabledByPause = isEnabled();
    setEnabled(false);
    standStill();
}

/// Else he would slide on at his last speed, or drop out of his leap.
void AI_Brain::standStill() {
    // A body that is already kinematic is left alone, and heldInAir stays false, so resume won't
    // free what the pause didn't hold.
    if (!body || body->isKinematic) return;
    if (control) control->SetVelocity(Vec3(0));
    // Only the sideways motion goes: (3, -2, 1) becomes (0, -2, 0), so that one who is falling
    // still reaches the ground. Only a leap is held in the air.
    body->setVelocity(axis::up * body->velocity().y);
    body->isKinematic = heldInAir = isLeaping();
}

void AI_Brain::resume() {
    if (!std::exchange(paused, false) || !anim) return;
    anim->speed = pauseAnimSpeed;
    if (std::exchange(heldInAir, false) && body) body->isKinematic = false;
    if (std::exchange(disabledByPause, false)) setEnabled(true);
}

// --- State

bool AI_Brain::SetState(AIState newState) {
    // Nothing leads out of Dead. A refused change also leaves oldState as it was, and the result
    // tells whether the state really changed.
    if (newState == state || state == AIState::Dead) return false;
    oldState = std::exchange(state, newState);
    return true;
}

bool AI_Brain::IsAlive() const {
    // Before init has run dmg is still empty, so the component is looked up. Without a Damageable
    // he counts as not alive.
    const Damageable* damageable = dmg ? dmg.get() : object().get<Damageable>();
    return damageable && damageable->IsAlive();
}

void AI_Brain::StartAttack() {
    // An interruption isn't broken off from here, though SetState itself would allow it. Life is
    // asked for separately, because the state need not be Dead yet when health is gone.
    if (state != AIState::Interrupt && IsAlive()) SetState(AIState::ChaseToAttack);
}

void AI_Brain::BecomeIdle() {
    if (state != AIState::Interrupt && IsAlive()) SetState(AIState::Idle);
}

// --- Fights

void AI_Brain::EngageCombat() {
    isEngaged = true;
    // A fight may begin before onStart; without this the components used below would still be
    // empty.
    init();
    setBool("engaged", true);
    if (emotionDisplay) emotionDisplay->SetState(Emotes::State::Attention);
    if (combatEngagement) combatEngagement->Engage();
    // Without a player playerPosition gives the brain's own place, which must not be passed on as
    // a target.
    if (PlayerGlobal::instance) CommunicateTargetPosition(playerPosition());
}

void AI_Brain::DisengageCombat() {
    if (combatEngagement) combatEngagement->Disengage();
    setBool("engaged", false);
}

bool AI_Brain::IsInCombat() const { return combatEngagement && combatEngagement->IsInCombat(); }

void AI_Brain::SetEnemyGroup(EnemyGroup* group) { enemyGroup = group; }

void AI_Brain::Anim_PlaySound(std::string_view id) {
    if (!id.empty()) SoundEngine::Event(id, &object());
}

void AI_Brain::sound(std::string_view name) const { SoundEngine::Event(name, &object()); }

void AI_Brain::trigger(std::string_view name) const {
    if (anim) anim->setTrigger(name);
}

void AI_Brain::setBool(std::string_view name, bool value) const {
    if (anim) anim->setBool(name, value);
}

// --- Senses

Vec3 AI_Brain::playerPosition() const {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    return player ? player->object().position() : object().position();
}

bool AI_Brain::CanSeePlayer(float fov, bool doRaycast) const {
    constexpr float chest = 0.6f;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || player->DidJustArrive()) return false;
    // Comes before the questions of life and room, so such a brain sees even a dead player or one
    // in another room, but not one who has just arrived.
    if (alwaysKnowWherePlayerIs) return true;
    if (!player->IsAlive() || !sameRoomAsPlayer()) return false;
    const Vec3 there = player->object().position();
    // This close his back is no protection: the field of view is ignored. doRaycast matters only
    // here; farther away walls are always checked.
    if (DistanceToPoint(there) < baseCombatTriggerDistance) return !doRaycast || CanSeePoint(there);
    return canSeePoint(there + axis::up * chest, fov, false);
}

bool AI_Brain::CanSeePlayer(bool doRaycast) const {
    constexpr float allAround = 360;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (player && player->DidJustArrive()) return false;
    if (alwaysKnowWherePlayerIs) return true;
    if (!player || !player->IsAlive() || !sameRoomAsPlayer()) return false;
    // Neither distance nor direction counts in this variant, and without the raycast it is enough
    // that the player lives and is in the same room.
    return !doRaycast || canSeePoint(player->object().position() + axis::up, allAround, true);
}

bool AI_Brain::CanSeePoint(Vec3 p) const {
    return Globals::instance &&
           !physics::lineBlocked(object().position() + eyeLine, p, Globals::instance->solidLayers);
}

// With a trigger distance of 3 and a vision of 10, a point 2 away needs only a free line, one 5
// away must also be in view, and one 12 away fails unless ignoreDistance is set.
bool AI_Brain::canSeePoint(Vec3 p, float fov, bool ignoreDistance) const {
    const float away = DistanceToPoint(p);
    if (away >= baseCombatTriggerDistance) {
        if (away > GetVisionDistance() && !ignoreDistance) return false;
        if (!isInView(p, fov)) return false;
    }
    // Both ends are raised by eyeLine, so the line runs parallel to the one from his root to the
    // point.
    return CanSeePoint(p + eyeLine);
}

/// The field of view is measured by the cosine: 60 reaches 48 degrees to either side, 180 just 90.
bool AI_Brain::isInView(Vec3 p, float fov) const {
    constexpr float allAround = 360;
    if (fov >= allAround) return true;
    const SceneObject& looking = fovTransform ? *fovTransform : object();
    // A difference in height doesn't count for the point. The looking direction isn't levelled,
    // though, so a tilted head changes the result.
    const Vec3 way = unit(flat(p - object().position()));
    // At 60 degrees to the side the cosine is 0.5 and the left side 270: enough for a field of
    // 120, which needs 240, but not for one of 60, which needs 300.
    return (glm::dot(looking.forward(), way) + 1) / 2 * allAround >= allAround - fov;
}

float AI_Brain::GetVisionDistance() const {
    const EnchantController* enchants = EnchantController::instance.get();
    return enchants ? enchants->EnemyVisionDistanceModifier(visionDistance) : visionDistance;
}

// A brain without a room counts as being wherever the player is.
bool AI_Brain::sameRoomAsPlayer() const { return !currentRoom || currentRoom->IsCurrentRoom(); }

void AI_Brain::SetRoom(GameRoom* room) { currentRoom = room; }

void AI_Brain::LeaveRoom(const GameRoom* room) {
    // If he has entered the next room before leaving the last, currentRoom already names the new
    // one and must stay.
    if (currentRoom == room) currentRoom = nullptr;
}
