/*
 * Keeps a list of rollers and drops a new one when one of them dies. Only a death leads to a drop,
 * so an empty list stays empty.
 */
#include "game/enemies/rollers/roller_spawner.h"

#include "engine/physics/collider.h"
#include "game/core/spawn_part.h"
#include "game/enemies/rollers/ai_roller.h"

COMPONENT(RollerSpawner, BaseLock, FIELDS(maxRollers, rollerPrefab))

void RollerSpawner::onStart() {
    for (AI_Roller* roller : object().getAllInChildren<AI_Roller>())
        rollerList.emplace_back(roller);
}

/// One at a time, however many have died.
void RollerSpawner::onFrame() {
    BaseLock::onFrame();
    const auto dead = std::find_if(rollerList.begin(), rollerList.end(), [](const auto& roller) {
        return !roller || !roller->IsAlive();
    });
    if (dead == rollerList.end()) return;
    rollerList.erase(dead);
    // Counted after the removal: with maxRollers 3, a death among 4 leaves 3 and nothing is
    // dropped.
    if (int(rollerList.size()) < maxRollers) spawnRoller();
}

void RollerSpawner::spawnRoller() {
    const auto* box = object().get<BoxCollider>();
    const Vec3 size = box ? box->size : Vec3(0);
    const auto some = [] { return chance().range(-0.5f, 0.5f); };
    // A box 4 wide spreads them from -2 to 2 around the spawner; without a box they fall from its
    // own position.
    const Vec3 place = object().position() + Vec3(some() * size.x, 0, some() * size.z);
    AI_Roller* roller = spawnPart<AI_Roller>(rollerPrefab, place, noTurn, &object());
    if (!roller) return;
    roller->SpawnFalling();
    rollerList.emplace_back(roller);
}
