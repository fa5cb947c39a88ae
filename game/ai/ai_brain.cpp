#include "game/ai/ai_brain.h"

#include "game/actors/damageable.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(AI_Brain, Component, FIELDS(cullAtRange, cullRange))

bool AI_Brain::IsAlive() const {
    const Damageable* body = object().get<Damageable>();
    return body && body->IsAlive();
}

void AI_Master::Clear() {
    logInfo("Clear master ai: ", brainList.size());
    brainList.clear();
}

void AI_Master::CheckAll() {
    constexpr float usualRange = 50;
    const auto* rig = CameraMovementControl::instance.get();
    if (!rig) return;
    std::erase_if(brainList, [](const Ref<AI_Brain>& brain) { return !brain; });
    for (std::size_t i = 0; i < brainList.size(); ++i) {  // who wakes up may add others
        const Ref<AI_Brain> brain = brainList[i];
        if (!brain || !brain->cullAtRange) continue;
        const float range = brain->cullRange > 0 ? brain->cullRange : usualRange;
        SceneObject& enemy = brain->object();
        enemy.setOn(distance(rig->object().position(), enemy.position()) < range);
    }
}
