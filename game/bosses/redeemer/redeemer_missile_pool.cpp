/*
 * Collects the missiles among its children, switched off ones too, and throws them in turn.
 */
#include "game/bosses/redeemer/redeemer_missile_pool.h"

#include "engine/core/living.h"

COMPONENT(RedeemerMissilePool, Component)

void RedeemerMissilePool::onStart() {
    for (auto* one : object().getAllInChildren<RedeemerMissile>(true)) missileList.push_back(one);
    KillMissiles();
}

void RedeemerMissilePool::SpawnMissile(Vec3 position, Vec3 target) {
    if (missileList.empty()) return;
    if (const Ref<RedeemerMissile>& next = missileList[index]) {
        // Placed and switched on before the throw, so it flies from there.
        next->object().setPosition(position);
        next->object().setOn(true);
        next->ThrowAt(target);
    }
    // Three missiles go 0, 1, 2, 0; an empty slot costs its turn.
    index = (index + 1) % missileList.size();
}

void RedeemerMissilePool::KillMissiles() {
    for (RedeemerMissile& one : living(missileList)) one.object().setOn(false);
}
