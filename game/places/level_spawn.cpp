/*
 * Offers a place for any arrival: its claim is never none. takeIn enters the room, sets the camera
 * and places the player, or leaves the position with PlayerGlobal if he isn't there yet. When
 * onCreate has to bring the player scene itself, `justStarted` makes onStep wait for the sound and
 * then call spawnHere once.
 */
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

ArrivalPlace::Claim LevelSpawn::claim(const Arrival& arrival) const {
    if (forcePosition) return Claim::forced;
    // With spawnID "cave", an arrival for "cave" gets ownSpawn and one for "tower" anySpawn. An
    // empty id counts as its own for every arrival.
    return spawnID.empty() || spawnID == arrival.spawnId ? Claim::ownSpawn : Claim::anySpawn;
}

void LevelSpawn::takeIn(const Arrival&) {
    spawning::enterRoomOf(object());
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
    // Comes after the unpausing above, which would otherwise undo it.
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

/// A level that is opened by itself brings the rest of the game along.
void LevelSpawn::onCreate() {
    if (!scenes::isComing("_GAMEMANAGER")) scenes::load("_GAMEMANAGER", LoadMode::additive);
    if (!scenes::isComing("_PLAYER")) {
        logInfo("LOAD PLAYER SCENE");
        scenes::load("_PLAYER", LoadMode::additive);
        justStarted = true;
    }
    // A spawn with another id must not overwrite the temporary spawn point, unless its position is
    // forced.
    if (tempRespawn && (spawnID.empty() || spawnID == currentSpawnID || forcePosition))
        GameSave::GetSaveData()->SetTempSpawnPoint(GameSceneManager::currentScene, spawnID);
}

void LevelSpawn::onStep() {
    // startSound is tried again each step until it succeeds; only then is the player placed.
    if (!justStarted || !spawning::startSound(object())) return;
    justStarted = false;
    spawnHere();
}
