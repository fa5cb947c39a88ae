#include "game/ai/ai_brain.h"

#include "game/actors/damageable.h"

COMPONENT(AI_Brain, Component)

void AI_Master::Clear() {
    logInfo("Clear master ai: ", brainList.size());
    brainList.clear();
}

bool AI_Brain::IsAlive() const {
    const Damageable* body = object().get<Damageable>();
    return body && body->IsAlive();
}
