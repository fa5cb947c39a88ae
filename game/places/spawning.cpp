/*
 * Places the player for a spawn point, makes its room and the game camera current, and starts the
 * sound. What is not there yet is passed over, and only startSound reports it.
 */
#include "game/places/spawning.h"

#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/rooms/game_room.h"

void spawning::putPlayerAt(const SceneObject& spawnPoint) {
    PlayerGlobal::SetSpawnPos(spawnPoint.position(), spawnPoint.rotation());
    if (!PlayerGlobal::instance) return;
    PlayerGlobal::instance->SetPosition(spawnPoint.position());
    PlayerGlobal::instance->SetRotation(spawnPoint.rotation());
}

void spawning::enterRoomOf(const SceneObject& spawnPoint) {
    // The room is looked for exactly two levels up; a point nested deeper or higher activates
    // none.
    const SceneObject* contents = spawnPoint.parent();
    const SceneObject* above = contents ? contents->parent() : nullptr;
    GameRoom* room = above ? above->get<GameRoom>() : nullptr;
    if (!room) return;
    logInfo("ROOM: ", room->path());
    room->ActivateRoom();
}

void spawning::useGameCamera() {
    if (CameraMovementControl::instance) CameraMovementControl::instance->BecomeActive();
}

bool spawning::startSound(SceneObject& spawnPoint) {
    // Both are tested before anything starts, so a false leaves nothing half begun and the call
    // can be repeated.
    if (!SoundEngine::IsAudioEngineInitialised() || !PlayerGlobal::instance) return false;
    logInfo("START SOUND ENGINE");
    SoundEngine::SetInitialised();
    SoundEngine::Event("Spawn", &spawnPoint);
    SoundEngine::Event("LevelStart");
    return true;
}
