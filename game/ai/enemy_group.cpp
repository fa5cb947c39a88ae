/*
 * Keeps two kinds of enemy list. EnemyGroup collects the brains below its object once, at start,
 * and tells them their group; AICrowdControl spawns one enemy itself and takes others through Add.
 */
#include "game/ai/enemy_group.h"

#include "game/ai/ai_brain.h"
#include "game/core/spawn_part.h"

COMPONENT(EnemyGroup, Component)
COMPONENT(AICrowdControl, Component, FIELDS(minionTemplate))

void EnemyGroup::onStart() {
    for (AI_Brain* brain : object().getAllInChildren<AI_Brain>()) {
        enemyList.push_back(brain);
        brain->SetEnemyGroup(this);
    }
}

// Destroyed members count as dead, and a group without members is not alive.
bool EnemyGroup::IsAlive() const {
    return std::any_of(enemyList.begin(), enemyList.end(),
                       [](const Ref<AI_Brain>& brain) { return brain && brain->IsAlive(); });
}

void AICrowdControl::onStart() {
    const Vec3 place{3, 0, 0};
    if (auto* brain = spawnPart<AI_Brain>(minionTemplate, place)) Add(*brain);
}

void AICrowdControl::Add(AI_Brain& brain) { brainList.push_back(&brain); }
void AICrowdControl::Remove(const AI_Brain& brain) { std::erase(brainList, &brain); }
