#include "game/places/level_spawn.h"

#include "engine/animation/timeline.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/places/door_trigger.h"
#include "game/places/game_scene_manager.h"
#include "game/places/spawning.h"

COMPONENT(LevelSpawn, Component,
          FIELDS(spawnID, forcePosition, spawnInjuredFalling, timeline, tempRespawn))

void LevelSpawn::onCreate() {
    if (!spawnID.empty() && spawnID != currentSpawnID && !forcePosition) return;
    if (!spawnID.empty()) currentSpawnID.clear();
    if (DoorTrigger::currentTargetDoor == DoorTrigger::anyDoor) {
        forcePosition = true;
        DoorTrigger::currentTargetDoor.clear();
    }
    if (spawnID.empty() && nobodyElsePlaces()) forcePosition = true;
    if (!scenes::isComing("_GAMEMANAGER")) scenes::load("_GAMEMANAGER", LoadMode::additive);
    if (!scenes::isComing("_PLAYER")) openPlayerScene();
    if (tempRespawn)
        GameSave::GetSaveData()->SetTempSpawnPoint(GameSceneManager::currentScene, spawnID);
    if (forcePosition)
        place();
    else if (spawnID.empty() && !PlayerGlobal::instance && !PlayerGlobal::hasSpawnPos)
        // The save may name a place that the level has no more. Any other one overrides this.
        PlayerGlobal::SetSpawnPos(object().position(), object().rotation());
}

/// A new game, or a death before any door was unlocked.
bool LevelSpawn::nobodyElsePlaces() {
    const GameSave* save = GameSave::currentSave.get();
    return DoorTrigger::currentTargetDoor.empty() && (!save || save->GetSpawnID().empty());
}

void LevelSpawn::openPlayerScene() {
    logInfo("LOAD PLAYER SCENE");
    scenes::load("_PLAYER", LoadMode::additive);
    justStarted = true;
    if (!spawnInjuredFalling || PlayerGlobal::instance) return;
    PlayerGlobal::SetSpawnPos(object().position(), object().rotation());
    PlayerGlobal::SpawnInjuredFalling(Vec3(0), nullptr);
}

void LevelSpawn::place() {
    spawning::useGameCamera();
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (player) {
        player->UnPauseInput_Cutscene();
        player->SetPosition(object().position());
        if (timeline) holdCamera();
        player->SetRotation(noTurn);
        player->object().setLocalScale(Vec3(1));
    } else {
        PlayerGlobal::SetSpawnPos(object().position(), object().rotation());
    }
    if (!spawnInjuredFalling) return;
    PlayerGlobal::SpawnInjuredFalling(Vec3(0), timeline.get());
    if (player) player->PauseInput_Cutscene(*this);
}

/// The camera waits where the timeline begins, until a cutscene moves it on.
void LevelSpawn::holdCamera() const {
    CameraMovementControl* rig = CameraMovementControl::instance.get();
    if (!rig) return;
    logInfo("FORCE CAM POS");
    rig->SetPosition(timeline->object().position(), true);
    rig->ClearAllFocusPoints(false);
    rig->CanTrackFocus(false);
    rig->SetMainFocusStrength(0);
}

void LevelSpawn::onStart() {
    if (forcePosition) spawning::enterRoomOf(object());
}

void LevelSpawn::onStep() {
    if (!justStarted || !spawning::startSound(object())) return;
    justStarted = false;
    spawnHere();
}
