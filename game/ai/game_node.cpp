/*
 * Keeps a static list of the enabled nodes and answers searches over it. findFree gathers the free
 * nodes in range that pass a test, and the Grab functions choose among them at random, by nearness
 * or by distance. Getting a node from a search doesn't reserve it: that happens in GetPosition,
 * which the functions returning a position call for their caller.
 */
#include "game/ai/game_node.h"

#include "engine/core/living.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/core/globals.h"

COMPONENT(GameNode, Component, FIELDS(randomRange, lockTime) CALLS(PlayParticles, Lock, Unlock))

void GameNode::onEnable() { nodeList.push_back(this); }
// A node that is enabled again joins at the end, which matters where the first of equals is
// chosen.
void GameNode::onDisable() { std::erase(nodeList, this); }

void GameNode::onStart() {
    for (ParticleSystem* one : object().getAllInChildren<ParticleSystem>()) pSys.push_back(one);
}

void GameNode::onStep() { countDown(grabbedTimer, Clock::stepTime); }

void GameNode::PlayParticles() {
    for (ParticleSystem& one : living(pSys)) one.play();
}

// --- Looking for one

template <class Test>
void GameNode::findFree(Vec3 reference, float range, Test test) {
    // All searches share this list of plain pointers, so a result is good only until the next
    // search and must be used at once.
    tempList.clear();
    // The test comes last, so the line check for sight is made just for nodes that are free and in
    // range.
    for (GameNode& one : living(nodeList))
        if (one.CanGrab() && distance(one.object().position(), reference) < range && test(one))
            tempList.push_back(&one);
}

namespace {

constexpr auto any = [](const GameNode&) { return true; };

/// Of equals the first one.
GameNode* closestTo(Vec3 near, const std::vector<GameNode*>& nodes) {
    const auto best = std::min_element(nodes.begin(), nodes.end(), [&](auto* a, auto* b) {
        return distance(a->object().position(), near) < distance(b->object().position(), near);
    });
    // An empty list gives its end, which must not be dereferenced.
    return best == nodes.end() ? nullptr : *best;
}

Vec3 positionOf(GameNode* node, Vec3 otherwise) { return node ? node->GetPosition() : otherwise; }

}  // namespace

GameNode* GameNode::GrabNode(Vec3 near, float range, bool canSee) {
    findFree(near, range, [&](const GameNode& node) {
        return !canSee || CanSeePoint(near, node.object().position());
    });
    if (tempList.empty()) return nullptr;
    // The index relies on the integer range leaving out its upper end: with 3 nodes it has to be
    // 0, 1 or 2.
    return tempList[std::size_t(chance().range(0, int(tempList.size())))];
}

GameNode* GameNode::GrabClosestNode(Vec3 near, float range) {
    findFree(near, range, any);
    return closestTo(near, tempList);
}

GameNode* GameNode::GrabFurthestNode(Vec3 near, float range) {
    findFree(near, range, any);
    const auto best = std::max_element(tempList.begin(), tempList.end(), [&](auto* a, auto* b) {
        return distance(a->object().position(), near) < distance(b->object().position(), near);
    });
    return best == tempList.end() ? nullptr : *best;
}

GameNode* GameNode::GrabClosestNodeToNear(Vec3 origin, Vec3 near, float range,
                                          const GameNode* exclude) {
    // A null exclude matches no node, so nothing is left out.
    findFree(origin, range, [&](const GameNode& node) { return &node != exclude; });
    return closestTo(near, tempList);
}

Vec3 GameNode::GrabPosition(Vec3 near, float range, bool canSee) {
    return positionOf(GrabNode(near, range, canSee), near);
}
Vec3 GameNode::GrabClosestPosition(Vec3 near, float range) {
    return positionOf(GrabClosestNode(near, range), near);
}
Vec3 GameNode::GrabFurthestPosition(Vec3 near, float range) {
    return positionOf(GrabFurthestNode(near, range), near);
}

bool GameNode::CanSeePoint(Vec3 from, Vec3 p) {
    // Both ends are raised by axis::up, so the line doesn't run along the floor. Without Globals
    // nothing counts as visible.
    return Globals::instance &&
           !physics::lineBlocked(from + axis::up, p + axis::up, Globals::instance->solidLayers);
}

Vec3 GameNode::GetPosition() {
    // Another call restarts the lock and draws another place, so keep the result instead of asking
    // twice.
    grabbedTimer = lockTime;
    const float x = chance().range(-1.0f, 1.0f);
    const float z = chance().range(-1.0f, 1.0f);
    const float offset = chance().range(0.0f, randomRange);
    const Vec3 here = object().position();
    logInfo("NodeName: ", object().name, " pos: ", here, " offset: ", offset);
    // The direction is brought to length 1, so offset alone sets the distance: a direction of
    // (0.6, 0, 0.8) and an offset of 2 give a place 1.2 and 1.6 away along x and z.
    return here + unit(Vec3(x, 0, z)) * offset;
}
