/*
 * Asks the navigation for a path, checks it and walks it corner by corner. MoveToPoint allows
 * walking and requests the path; the answer goes to accept, which stores it if usable and an empty
 * one if not. In each step onStep picks the next corner, or the goal itself when that is wanted
 * and in sight, and feeds the movement control until the goal is within moveToRange. AI_Hunter
 * just reports the player's position.
 */
#include "game/ai/ai_pathfinder.h"

#include "engine/physics/physics.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/core/globals.h"

COMPONENT(AI_Pathfinder, Component,
          FIELDS(trackingDistanceTolerance, needsToBeNearTarget, posOffset, moveToRange,
                 maxPathLength, overridePathIfCanSeeTarget) CALLS(StopMovement))
COMPONENT(AI_Hunter, Component)

void AI_Pathfinder::onStart() {
    characterMovementControl = object().get<CharacterMovementControl>();
}

// --- Looking for a path

void AI_Pathfinder::MoveToPoint(Vec3 p, float minRange) {
    if (distance(place(), p) > minRange) canMove = true;
    CreatePathToPoint(p, minRange);
}

void AI_Pathfinder::CreatePathToPoint(Vec3 p, float minRange) {
    constexpr float whenFar = 0.1f;  // of the way: until then the old path leads there as well
    const float away = distance(place(), p);
    moveToRange = minRange;
    // A goal given during a search is dropped; a caller that repeats it every step gets it through
    // later.
    if (away <= minRange || creatingPath) return;
    // A goal 40 away may move 4 before there is a new search, one 5 away only the 1 of the default
    // tolerance.
    const float tolerance = std::max(trackingDistanceTolerance, away * whenFar);
    if (!HasPath() || distance(currentDestinationPoint, p) > tolerance) request(p);
}

void AI_Pathfinder::request(Vec3 p) {
    currentDestinationPoint = p;
    // Set before the call, so that even an answer given at once would clear it.
    creatingPath = true;
    navigation::findPath(*this, place(), p, [this](const NavPath& path) { accept(path); });
}

void AI_Pathfinder::SetPath(const NavPath& path) {
    if (path.points.empty()) return logInfo(" Trying to set 0 length path");
    logInfo("Set path, last point: ", path.points.back());
    // As the goal is now the path's own end, isUsable can refuse the path only for failure or
    // length.
    currentDestinationPoint = path.points.back();
    canMove = true;
    accept(path);
}

void AI_Pathfinder::accept(const NavPath& path) {
    creatingPath = false;
    wayPointCount = 0;
    thePath = isUsable(path) ? path : NavPath();
}

bool AI_Pathfinder::isUsable(const NavPath& path) const {
    constexpr float shortest = 1, nearTarget = 3;
    if (path.failed || path.points.empty()) return false;
    if (path.length < shortest || path.length > maxPathLength) return false;
    return !needsToBeNearTarget ||
           distance(path.points.back(), currentDestinationPoint) <= nearTarget;
}

// --- Following it

void AI_Pathfinder::onStep() {
    if (!canMove) return;
    watchProgress();
    Vec3 next = currentDestinationPoint;
    if (overridePathIfCanSeeTarget && CanSeePoint(next))
        thePath = {};
    else
        next = GetNextWayPoint();
    if (DistanceToDestination() > moveToRange)
        move(next);
    else
        StopMovement();
}

/// On the ground, whatever the height. He cuts corners, but not where a wall's end is in the way.
bool AI_Pathfinder::hasReached(std::size_t corner) const {
    constexpr float near = 2, there = 0.7f;
    const auto& points = thePath.points;
    const float away = glm::length(flat(place() - points[corner]));
    // Within 0.7 a corner counts as reached, from 2 on it doesn't, and for the last one less than
    // 2 is enough. At 1.5 from an earlier corner the line below decides.
    if (away < there || away >= near || corner + 1 >= points.size()) return away < near;
    return (corner == 0 || !keepsToPath) && CanSeePoint(points[corner + 1]);
}

void AI_Pathfinder::watchProgress() {
    constexpr float step = 0.4f, patience = 1;
    stoodFor += Clock::stepTime;
    if (distance(place(), stoodAt) > step) {
        stoodAt = place();
        stoodFor = 0;
    } else if (stoodFor > patience && HasPath() && !creatingPath) {
        stoodFor = 0;
        keepsToPath = true;
        // Goes round CreatePathToPoint, which would not search again for a goal that hasn't moved.
        request(currentDestinationPoint);
    }
}

Vec3 AI_Pathfinder::GetNextWayPoint() {
    const auto& points = thePath.points;
    // One call passes at most one corner, and it changes the state of the path, so it belongs once
    // in a step.
    if (wayPointCount < points.size() && hasReached(wayPointCount)) ++wayPointCount;
    if (wayPointCount < points.size()) return points[wayPointCount];
    thePath = {};
    return place();
}

/// The input points away from the goal, and a negative acceleration turns it round: movements that
/// turn towards their input add half a turn to it.
void AI_Pathfinder::move(Vec3 targetPoint) {
    if (canMove && characterMovementControl)
        characterMovementControl->TakeMovementInput(unit(flat(place() - targetPoint)), -1);
}

void AI_Pathfinder::StopMovement() {
    // A search under way goes on and its path is still accepted, but he stays where he is until
    // canMove is set again.
    canMove = keepsToPath = false;
    thePath = {};
}

float AI_Pathfinder::DistanceToDestination() const {
    return distance(place(), currentDestinationPoint);
}

bool AI_Pathfinder::CanSeePoint(Vec3 p) const {
    const Vec3 here = object().position();
    return Globals::instance && !physics::ray(here + axis::up, p - here, distance(here, p),
                                              Globals::instance->solidLayers);
}

// --- AI_Hunter

Vec3 AI_Hunter::GetLastKnownPlayerPosition() {
    // Asking is enough to count as hunting, until EndHunting.
    isHunting = true;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    return player ? player->object().position() : object().position();
}
