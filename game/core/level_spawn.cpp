/*
 * Prepares a level for play: onCreate loads the game manager and player scenes unless they are
 * open and, at a forced point, places the player. If it loaded anything, onStep holds the start
 * sounds back until both the audio engine and the player are there.
 */
#include "game/core/level_spawn.h"

#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"

COMPONENT(LevelSpawn, Component, FIELDS(spawnID, forcePosition))

void LevelSpawn::onCreate() {
    if (!spawnID.empty() && spawnID != currentSpawnID && !forcePosition) return;
    // An arrival uses the id up: the next named point passes the check above only with a newly set
    // id or forcePosition.
    if (!spawnID.empty()) currentSpawnID.clear();
    for (const char* scene : {"_GAMEMANAGER", "_PLAYER"}) {
        if (scenes::isOpen(scene)) continue;
        scenes::load(scene, LoadMode::additive);
        justStarted = true;
    }
    if (!forcePosition) return;
    if (PlayerGlobal::instance)
        PlayerGlobal::instance->SetPosition(object().position());
    else
        PlayerGlobal::SetSpawnPos(object().position(), object().rotation());
}

/// The level was started by itself: its sound begins as soon as the player is there.
void LevelSpawn::onStep() {
    if (!justStarted || !SoundEngine::IsAudioEngineInitialised() || !PlayerGlobal::instance) return;
    logInfo("START SOUND ENGINE");
    SoundEngine::SetInitialised();
    SoundEngine::Event("Spawn", &object());
    SoundEngine::Event("LevelStart");
    justStarted = false;
}
