#pragma once
#include "engine/engine.h"

/// What all spawn points share.
namespace spawning {

/// The player appears at this point, turned as it is: the one who is there, or else the next one.
void putPlayerAt(const SceneObject& spawnPoint);
/// The room whose contents hold the spawn point becomes the current one.
void enterRoomOf(const SceneObject& spawnPoint);
/// Instead of one that a cutscene or a room has left on.
void useGameCamera();
/// For a level that was started by itself: its sound begins once the player is there. False until
/// then.
bool startSound(SceneObject& spawnPoint);

}  // namespace spawning
