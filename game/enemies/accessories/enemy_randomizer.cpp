/*
 * Swaps the level's enemies for others drawn by weight. It first lists the enemies and the kill
 * keys, then removes each old enemy, spawns a drawn prefab in the same place and under the same
 * parent, and corrects the key that counted him.
 */
#include "game/enemies/accessories/enemy_randomizer.h"

#include "engine/core/living.h"
#include "game/ai/ai_brain.h"
#include "game/world/signals/kill_key.h"

RECORD(EnemyRandomizer::RandomEnemy, FIELDS(prefab, weight))
COMPONENT(EnemyRandomizer, Component, FIELDS(enemyPrefabList))

void EnemyRandomizer::Randomize() {
    // Collected beforehand, so that enemies spawned by replace() are not drawn for again.
    std::vector<Ref<AI_Brain>> sceneEnemies;
    for (AI_Brain* enemy : world().all<AI_Brain>()) sceneEnemies.emplace_back(enemy);
    const std::vector<KillKey*> killKeys = world().all<KillKey>();
    for (AI_Brain& enemy : living(sceneEnemies)) replace(enemy, killKeys);
}

Ref<SceneObject> EnemyRandomizer::draw() const {
    float maxWeight = 0;
    for (const RandomEnemy& one : enemyPrefabList) maxWeight += one.weight;
    float left = chance().range(0.0f, maxWeight);
    for (const RandomEnemy& one : enemyPrefabList) {
        // With weights 1 and 3, a roll of 2.5 passes the first, leaves 1.5 and takes the second.
        if (left <= one.weight) return one.prefab;
        left -= one.weight;
    }
    return enemyPrefabList.empty() ? nullptr : enemyPrefabList.back().prefab;  // by rounding
}

/// Whoever is counted by a key hands his place there over.
void EnemyRandomizer::replace(AI_Brain& old, const std::vector<KillKey*>& killKeys) const {
    SceneObject& place = old.object();
    // The place is still read below, so the object has to outlast this call.
    place.destroy();
    const Ref<SceneObject> prefab = draw();
    if (!prefab) return;
    logInfo("Spawn: ", prefab->name);
    const auto made = spawn(prefab, place.position(), place.rotation(), place.parent());
    AI_Brain* brain = made->get<AI_Brain>();
    if (!brain) return;
    for (KillKey* key : killKeys) {
        const auto entry = std::find(key->enemies.begin(), key->enemies.end(), &old);
        if (entry == key->enemies.end()) continue;
        *entry = brain;
        return;
    }
}
