/*
 * Stores its keyId as the spawn point when the player touches the trigger early in the level, and
 * claims him when the record names that id later. The claim is dropped if he has already come out
 * of a door.
 */
#include "game/places/door_overrider.h"

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/places/door_trigger.h"
#include "game/places/game_scene_manager.h"
#include "game/places/shortcut_door.h"
#include "game/places/spawning.h"
#include "game/rooms/environment_mesh_control.h"

COMPONENT(DoorOverrider, Component, FIELDS(keyId, spawnPoint, timer))

ArrivalPlace::Claim DoorOverrider::claim(const Arrival&) const {
    const std::string spawnId = GameSave::GetSaveData()->GetSpawnID();
    logInfo("Check door override spawn: ", keyId, " ", spawnId, " ", DoorTrigger::spawnedAtDoor);
    const bool isSaved = !keyId.empty() && keyId == spawnId && !DoorTrigger::spawnedAtDoor;
    return isSaved ? Claim::savedDoor : Claim::none;
}

void DoorOverrider::takeIn(const Arrival&) {
    const EnvironmentMeshControl* level = EnvironmentMeshControl::instance.get();
    ShortcutDoor* door = level ? level->defaultSceneDoor.get() : nullptr;
    // A missing level control, or a default door that is missing or locked, leads to spawnPoint;
    // without that he isn't moved.
    if (door && door->IsUnlockedImmediate())
        door->SetThisDoorAsSaveSpawn();
    else if (spawnPoint)
        spawning::putPlayerAt(*spawnPoint);
}

void DoorOverrider::onTriggerEnter(Collider& other) {
    // onStep() runs the timer down from the level's start, so walking in later changes nothing.
    if (timer <= 0 || other.object().tag != "Player") return;
    logInfo("Setting override door: ", keyId);
    // The spawn point must be in the record before the game is saved.
    GameSave::GetSaveData()->SetSpawnPoint(GameSceneManager::currentScene, keyId);
    GameSave::SaveGameState();
}
