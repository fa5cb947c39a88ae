/*
 * Two timers drive the strolling: one runs out after a pause, the other when a walk has taken too
 * long, and either leads to a new random goal. The pathfinder does the walking, and its IsMoving
 * tells when a walk has ended.
 */
#include "game/ai/ai_wanderer.h"

#include "game/ai/ai_pathfinder.h"

COMPONENT(AI_Wanderer, AI_Brain, FIELDS(wanderRange, wanderPauseTime, maxWanderLimit, wanderIdle))

void AI_Wanderer::onStart() {
    AI_Brain::onStart();
    need(*this, pathfinder);
}

void AI_Wanderer::updateWander() {
    wanderTimer -= Clock::stepTime;
    wanderBackupTimer -= Clock::stepTime;
    if (wandering && !pathfinder->IsMoving()) {
        wandering = false;
        wanderTimer = wanderPauseTime;
    }
    if (!wandering && wanderTimer <= 0) pickWanderPoint();
    if (wanderBackupTimer <= 0) pickWanderPoint();
}

/// A refused place is followed by another one in the next step.
void AI_Wanderer::pickWanderPoint() {
    constexpr float longestWalk = 3;  // pauses
    constexpr float noLimit = 0.1f;
    constexpr float nearTarget = 2;
    constexpr float tooFar = 1.5f;  // wander ranges, when an old goal is still being followed
    // With a pause of 0.5 a walk gets 1.5 seconds; after that a new goal is tried even if he is
    // still moving.
    wanderBackupTimer = wanderPauseTime * longestWalk;
    wandering = false;

    const float dx = chance().range(-wanderRange, wanderRange);
    const float dz = chance().range(-wanderRange, wanderRange);
    const Vec3 target = object().position() + Vec3(dx, 0, dz);
    if (maxWanderLimit >= noLimit && spawnDistance(target) >= maxWanderLimit) return;
    if (pathfinder->CanSeePoint(target)) {
        pathfinder->MoveToPoint(target, nearTarget);
        wandering = true;
    }
    // Also reached when the new point can't be seen and an old goal remains. With a wanderRange of
    // 8, a goal more than 12 away is dropped.
    if (pathfinder->DistanceToDestination() <= wanderRange * tooFar) return;
    pathfinder->StopMovement();
    wandering = false;
}

void AI_Wanderer::endWandering() {
    if (pathfinder) pathfinder->StopMovement();  // else he hasn't started
}
