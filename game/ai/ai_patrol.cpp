/*
 * Sends him from node to node through the pathfinder: FollowPatrolRoute heads for the current one,
 * arrive starts the wait and already picks the next, and onStep lets the wait run out.
 */
#include "game/ai/ai_patrol.h"

#include "game/ai/ai_pathfinder.h"

COMPONENT(AI_Patrol, Component, FIELDS(nodes, waitTimes, loop, minimumNodeDistance))

void AI_Patrol::onStart() {
    pathfinder = object().get<AI_Pathfinder>();
    origin = object().position();
}

void AI_Patrol::onStep() { countDown(timer, Clock::stepTime); }

void AI_Patrol::FollowPatrolRoute() {
    if (IsPaused() || !HasPatrolRoute()) return;
    const Vec3 node = origin + nodes[std::size_t(currentNode)];
    if (pathfinder) pathfinder->MoveToPoint(node, minimumNodeDistance);
    if (distance(object().position(), node) < minimumNodeDistance) arrive();
}

void AI_Patrol::arrive() {
    const int count = int(nodes.size());
    const auto here = std::size_t(currentNode);
    if (here < waitTimes.size() && waitTimes[here] > 0) {
        timer = waitTimes[here];
        if (pathfinder) pathfinder->StopMovement();
        object().send("StopPatrol");
    }
    // A single node stays the goal; the turning below would lead to index 1, past the end.
    if (count < 2) return;
    if (loop) {
        currentNode = (currentNode + 1) % count;
        return;
    }
    // Three nodes are visited as 0, 1, 2, 1, 0.
    if (currentNode == count - 1) reverse = true;
    if (currentNode == 0) reverse = false;
    currentNode += reverse ? -1 : 1;
}
