/*
 * Moves a sludge by leaps. It rests in Chase, jumps towards the last known target in ChaseToAttack
 * and, if it comes down over the player, hangs for a moment and drops on him. One timer serves the
 * rest, the take-off, the hang and the pause in wandering, so what it means depends on the state.
 * wasOnGround tells a landing from mere standing, and land() clears what the leap has set. A dying
 * one throws out a fan of others and passes them its tracker.
 */
#include "game/enemies/slimes/ai_sludge_brain.h"

#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player/damageable_player.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/core/globals.h"
#include "game/core/spawn_part.h"
#include "game/effects/jiggler.h"
#include "game/enemies/slimes/sludge_tracker.h"

COMPONENT(AI_SludgeBrain, AI_Brain,
          FIELDS(timeBetweenHops, hopPower, hopDistance, splitPrefab, splitCount, tracker,
                 splatSoundId, wanderInfinite, wanderRange) CALLS(GetHit, OnDeath))

namespace {
constexpr float nearGoal = 2;
}

void AI_SludgeBrain::onStart() {
    constexpr float turning = 10;
    AI_Brain::onStart();
    need(*this, control, pathfinder, body, groundSensor, jiggler, particles);
    control->SetRotationSpeed(turning);
    timer = 1;
    wasOnGround = control->CanLimitVelocity();  // else it is still being thrown
    startPos = object().position();
}

void AI_SludgeBrain::Spawn(Vec3 speed, bool isLeap) {
    constexpr float power = 20;
    init();
    wasOnGround = false;
    spawnTimer = chance().range(0.0f, timeBetweenHops / 2);
    // Stays off until land(); onStart() reads it to learn that the sludge is in flight.
    control->SetCanLimitVelocity(false);
    // Kept, because settle() sets it again at each step until there is ground below.
    velocity = speed;
    logInfo("Spawn: ", speed);
    moveAt(speed);
    if (isLeap) jump(power);
}

void AI_SludgeBrain::CommunicateTargetPosition(Vec3 p) {
    logInfo("SLUDGE: Received target communication");
    init();
    lastKnownTargetPos = p;
    hasTarget = true;
    pathfinder->MoveToPoint(p, nearGoal);
    // Only an idle one changes state; a leap under way is finished first.
    if (state == AIState::Idle) SetState(AIState::Chase);
}

/// From however far.
void AI_SludgeBrain::GetHit() {
    if (!hasTarget) EngageCombat();
}

bool AI_SludgeBrain::SetState(AIState newState) {
    logInfo("SLUDGE CHANGE STATE: ", enumName(newState));
    return AI_Brain::SetState(newState);
}

// --- Each step

bool AI_SludgeBrain::stands() const { return control->IsOnGround(); }

void AI_SludgeBrain::onStep() {
    if (!PlayerGlobal::instance) return;
    countDown(timer, Clock::stepTime);
    if (!hasTarget) wander();
    // Must not be rising, or the ground contact at take-off would pass for a landing. It comes
    // before act(), which then already sees the leap's flags cleared.
    if (!wasOnGround && stands() && body->velocity().y <= 0) land();
    act();
}

void AI_SludgeBrain::act() {
    switch (state) {
        case AIState::Idle: return settle();
        case AIState::Chase: return rest();
        case AIState::ChaseToAttack:
            // leap() has set the timer to a tenth of a second, so contact at take-off doesn't end
            // the leap. The rest that follows is 1 to 1.5 times timeBetweenHops: 2 to 3 seconds
            // for 2.
            if (stands() && timer <= 0) {
                timer = timeBetweenHops * chance().range(1.0f, 1.5f);
                SetState(AIState::Chase);
            }
            return slam();
        default: return;
    }
}

void AI_SludgeBrain::settle() {
    countDown(spawnTimer, Clock::stepTime);
    if (!stands()) return moveAt(velocity);
    // Young ones draw a random wait in Spawn(), so those of one burst don't all look for the
    // player at the same moment.
    if (spawnTimer > 0) return;
    stand();
    if (!CanSeePlayer(fov, false)) return;
    EngageCombat();
    SetState(AIState::Chase);
}

void AI_SludgeBrain::rest() {
    stand();
    if (timer <= 0) leap();
}

void AI_SludgeBrain::wander() {
    constexpr float pause = 0.5f;
    if (wandering) {
        if (pathfinder->IsMoving()) return;
        wandering = false;
        timer = pause;
        return;
    }
    if (timer > 0 || !stands()) return;
    const auto some = [this] { return chance().range(-wanderRange, wanderRange); };
    wandering = true;
    // Somewhere in a square, 5 to each side for a range of 5. Around startPos it stays near home;
    // around its present place it can drift off without limit.
    wanderTarget = (wanderInfinite ? object().position() : startPos) + Vec3(some(), 0, some());
    // leap() aims at this point, so wandering uses the same jump as the hunt.
    lastKnownTargetPos = wanderTarget;
    if (state == AIState::Idle) SetState(AIState::Chase);
}

// --- A leap

void AI_SludgeBrain::lookForPlayer() {
    constexpr float halfHearted = 0.7f;
    if (CanSeePlayer(fov, false)) {
        hasTarget = canStillSeePlayer = true;
        hopPowerModifier = 1;
        lastKnownTargetPos = playerPosition();
    } else if (std::exchange(canStillSeePlayer, false)) {
        hopPowerModifier = halfHearted;
        hasTarget = false;
    }
}

void AI_SludgeBrain::leap() {
    constexpr float takeOff = 0.1f;
    lookForPlayer();
    SetState(AIState::ChaseToAttack);
    doSlam = attacking = false;
    jiggle(0.5f);
    timer = takeOff;
    // Only the direction comes from the target; hopDistance serves as the speed, so a near target
    // can be overshot.
    velocity = unit(lastKnownTargetPos - object().position()) * hopDistance;
    moveAt(velocity);
    jump(hopPowerModifier * hopPower);
    if (hasTarget) sound("SludgeLeap");
    wasOnGround = false;
    groundSensor->SetIsOnGround(false);
}

// Three stages, told by two flags. With neither set it waits until it is falling with the player
// within half its width, 1.5 for a scale of 3. Then attacking holds it in the air for a quarter of
// a second, and doSlam lets it drop until land() clears both.
void AI_SludgeBrain::slam() {
    constexpr float hanging = 0.25f, dropSpeed = 100, stillness = 0.8f;
    if (doSlam) return;
    if (attacking) {
        // Repeated at each step, or gravity would pull it down during the hang.
        jump(0);
        if (timer > 0) {
            jiggler->ExternalDampening(stillness);
            return;
        }
        doSlam = true;
        jump(-dropSpeed);
        return jiggle(0.5f);
    }
    const Vec3 way = toPlayer();
    const float rise = body->velocity().y;
    if (stands() || rise > 0 || length(flat(way)) >= object().localScale().x / 2) return;
    logInfo("Start attack: ", rise);
    attacking = true;
    timer = hanging;
    moveAt(Vec3(0));
}

void AI_SludgeBrain::onCollisionEnter(const Collision& collision) {
    constexpr float poiseDamage = 5;
    // Only the drop hurts; touching him in a plain leap or at rest does nothing.
    if (!doSlam || collision.object().tag != "Player") return;
    if (auto* player = collision.object().get<DamageablePlayer>())
        player->ReceiveDamage({.poise = poiseDamage,
                               .from = object().position(),
                               .at = collision.contacts.front().point});
}

void AI_SludgeBrain::land() {
    constexpr int fewestDrops = 4, mostDrops = 8;
    logInfo("LAND");
    wasOnGround = true;
    control->SetCanLimitVelocity(true);
    particles->emit(chance().range(fewestDrops, mostDrops));
    sound(splatSoundId);
    velocity = Vec3(0);
    doSlam = attacking = false;
    jiggle(-0.4f);
    moveAt(Vec3(0));
}

void AI_SludgeBrain::stand() {
    velocity = Vec3(0);
    moveAt(Vec3(0));
    // Set on the body as well, so that no speed left from the flight makes it slide.
    body->setVelocity(Vec3(0));
}

void AI_SludgeBrain::moveAt(Vec3 speed) { control->SetVelocity(speed); }

void AI_SludgeBrain::jump(float power) { control->Jump(power); }

void AI_SludgeBrain::jiggle(float power) { jiggler->Jiggle(power); }

// --- Many out of one

void AI_SludgeBrain::OnDeath() {
    if (splitPrefab && splitCount > 0) burst();
    // After burst(), so the young are added before this one is taken off and the count doesn't dip
    // in between.
    if (tracker) tracker->RemoveSludge();
    object().destroy();
}

/// A fan away from the player. Whatever would fly over a wall comes down where the whole one stood.
void AI_SludgeBrain::burst() {
    constexpr float first = -45, fan = 90, power = 0.3f, flight = 4, beside = 0.2f;
    const Vec3 here = object().position();
    const Vec3 away =
        PlayerGlobal::instance ? unit(flat(here - playerPosition())) : object().forward();
    logInfo("DEATH: ", away);
    for (int i = 0; i < splitCount; ++i) {
        // Spread evenly from -45 to 45 degrees: three go to -45, 0 and 45. A single one takes the
        // first angle, which avoids dividing by zero.
        const float yaw = splitCount > 1 ? first + float(i) * fan / float(splitCount - 1) : first;
        const Quat turned = turnAbout(axis::up, yaw);
        const Vec3 way = turned * away;
        const bool isFree =
            !Globals::instance ||
            !physics::ray(here + axis::up * beside, way, flight, Globals::instance->solidLayers,
                          physics::Triggers::ignore);
        if (auto* sludge = spawnPart<AI_SludgeBrain>(
                splitPrefab, here + way * (isFree ? 1 : beside), turned, object().parent())) {
            // A hopPower of 10 gives a sideways speed of 3; near a wall it only jumps up.
            sludge->Spawn(isFree ? way * hopPower * power : Vec3(0), true);
            // Passed on, so that its own death is reported there too.
            sludge->tracker = tracker;
        }
        if (tracker) tracker->AddSludge();
    }
    sound("SludgeSplit");
}
