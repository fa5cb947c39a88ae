/*
 * Makes a trigger area a place to start from. Walking in stores keyId as the spawn point of the
 * current scene and saves; when a level starts with that same id, onStart moves the player
 * accordingly. An unlocked default door of the level takes precedence over spawnPoint.
 */
#include "game/world/objects/door_overrider.h"

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"
#include "game/core/door_trigger.h"
#include "game/core/environment_mesh_control.h"
#include "game/core/game_save.h"
#include "game/core/game_scene_manager.h"
#include "game/core/spawning.h"
#include "game/world/objects/shortcut_door.h"

COMPONENT(DoorOverrider, Component, FIELDS(keyId, spawnPoint, timer))

void DoorOverrider::onStart() {
    const std::string spawnId = GameSave::GetSaveData()->GetSpawnID();
    logInfo("Check door override spawn: ", keyId, " ", spawnId, " ", DoorTrigger::spawnedAtDoor);
    // An arrival through a door has already settled where the player stands, so it is left alone,
    // as is an empty id.
    if (keyId.empty() || keyId != spawnId || DoorTrigger::spawnedAtDoor) return;

    const EnvironmentMeshControl* level = EnvironmentMeshControl::instance.get();
    ShortcutDoor* door = level ? level->defaultSceneDoor.get() : nullptr;
    if (door && door->IsUnlockedImmediate())
        door->SetThisDoorAsSaveSpawn();
    else if (spawnPoint)
        spawning::putPlayerAt(*spawnPoint);
}

void DoorOverrider::onTriggerEnter(Collider& other) {
    if (timer <= 0 || other.object().tag != "Player") return;
    logInfo("Setting override door: ", keyId);
    GameSave::GetSaveData()->SetSpawnPoint(GameSceneManager::currentScene, keyId);
    // Saved after the spawn point is set, so that the written state contains it.
    GameSave::SaveGameState();
}
