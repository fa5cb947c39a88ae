/*
 * Turns distant enemies off in two ways: CheckAll switches whole objects by their distance to the
 * camera rig, while RangedActivation switches just the brain and the pathfinder beside it by the
 * distance to the player, so that its own step goes on.
 */
#include "game/ai/ai_master.h"

#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/ai/ai_pathfinder.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(RangedActivation, Component, FIELDS(activationRange))

void AI_Master::Add(AI_Brain* brain) {
    if (brain) brainList.push_back(brain);
}

void AI_Master::Remove(const AI_Brain* brain) {
    std::erase_if(brainList, [&](const Ref<AI_Brain>& one) { return one == brain; });
}

void AI_Master::Clear() {
    logInfo("Clear master ai: ", brainList.size());
    brainList.clear();
}

void AI_Master::CheckAll() {
    const auto* rig = CameraMovementControl::instance.get();
    if (!rig) return;
    for (std::size_t i = 0; i < brainList.size(); ++i) {  // who wakes up may add others
        // A copy, because setOn may lead to an Add that moves the list's storage.
        const Ref<AI_Brain> brain = brainList[i];
        if (!brain) {  // the others wait for the next step
            brainList.erase(brainList.begin() + std::ptrdiff_t(i));
            return;
        }
        if (!brain->cullAtRange) continue;
        const float range = brain->cullRange > 0 ? brain->cullRange : maxDist;
        SceneObject& enemy = brain->object();
        // With a cullRange of 20 he is on at 19.9 and off at 20.
        enemy.setOn(distance(rig->object().position(), enemy.position()) < range);
    }
}

// --- RangedActivation

void RangedActivation::onStart() {
    need(*this, brain);
    path = object().get<AI_Pathfinder>();
}

void RangedActivation::onStep() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    // A paused brain waits for the end of the pause, a dead one is left alone.
    if (brain->IsPaused() || brain->GetState() == AI_Brain::AIState::Dead) return;
    const bool near = distance(player->object().position(), object().position()) < activationRange;
    // Goes on only when the side has changed; a pause returns before this, so a crossing meanwhile
    // is caught afterwards.
    if (std::exchange(active, near) == near) return;
    brain->setEnabled(near);
    if (path) path->setEnabled(near);
}
