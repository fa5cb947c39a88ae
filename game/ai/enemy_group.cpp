#include "game/ai/enemy_group.h"

#include "game/ai/ai_brain.h"

COMPONENT(EnemyGroup, Component)
COMPONENT(AICrowdControl, Component, FIELDS(minionTemplate))

void EnemyGroup::onStart() {
    for (AI_Brain* brain : object().getAllInChildren<AI_Brain>()) {
        enemyList.push_back(brain);
        brain->SetEnemyGroup(this);
    }
}

bool EnemyGroup::IsAlive() const {
    return std::any_of(enemyList.begin(), enemyList.end(),
                       [](const Ref<AI_Brain>& brain) { return brain && brain->IsAlive(); });
}

void AICrowdControl::onStart() {
    const Vec3 place{3, 0, 0};
    const Ref<SceneObject> minion = spawn(minionTemplate, place);
    if (auto* brain = minion ? minion->get<AI_Brain>() : nullptr) Add(*brain);
}

void AICrowdControl::Add(AI_Brain& brain) { brainList.push_back(&brain); }
void AICrowdControl::Remove(const AI_Brain& brain) { std::erase(brainList, &brain); }
