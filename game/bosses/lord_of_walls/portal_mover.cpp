/*
 * Moves the portal by building up and damping a velocity, and makes enemies, keeping a list of
 * them so that they can be killed together.
 */
#include "game/bosses/lord_of_walls/portal_mover.h"

#include "game/actors/damageable_character.h"
#include "game/ai/ai_brain.h"
#include "game/rooms/game_room.h"

COMPONENT(PortalMover, AI_Pathfinder, FIELDS(friciton, accel))
COMPONENT(Spawner, Component, FIELDS(prefabList))

void PortalMover::onStep() {
    AI_Pathfinder::onStep();
    // With 0.9, a push of 1 before each damping settles at a speed of 9, since (9 + 1) * 0.9 is 9
    // again.
    velocity *= friciton;
    object().setPosition(object().position() + velocity);
}

void PortalMover::move(Vec3 point) {
    velocity += unit(point - object().position()) * accel * Clock::stepTime;
}

Ref<SceneObject> Spawner::SpawnEnemyAt(int index, Vec3 position, Quat rotation) {
    if (index < 0 || index >= int(prefabList.size())) return nullptr;
    const Ref<SceneObject> made =
        spawn(prefabList[std::size_t(index)], position, rotation, GameRoom::GetCurrentContents());
    AI_Brain* brain = made ? made->get<AI_Brain>() : nullptr;
    // Without a brain it is still returned but doesn't enter the list, so KillEnemies passes it
    // by.
    if (!brain) {
        logError(path(), ": what it spawns has no brain");
        return made;
    }
    brain->fov = 360;
    brain->visionDistance = 999;
    brain->alwaysKnowWherePlayerIs = true;
    enemies.push_back(brain);
    return made;
}

void Spawner::KillEnemies() {
    // The list is emptied first, so a death that touches it can't disturb the loop.
    for (const Ref<AI_Brain>& one : std::exchange(enemies, {}))
        if (auto* body = one ? one->object().get<DamageableCharacter>() : nullptr)
            body->DieWithRagDoll();
}

void Spawner::onStep() {
    std::erase_if(enemies, [](const Ref<AI_Brain>& one) { return !one || !one->IsAlive(); });
}
