/*
 * The first two volumes and the third alike act when an object tagged Player enters: one records a
 * spawn point, one puts the player back in the level, one switches an object. The respawn fixer
 * also checks his height on every step, so its volume need not lie where he falls.
 */
#include "game/places/level_triggers.h"

#include "engine/physics/collider.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/places/level_spawn.h"

COMPONENT(BackupForceSpawnPoint, Component, FIELDS(spawnScene, spawnId))
COMPONENT(BackupRespawnFixer, Component, FIELDS(absoluteSafeRespawnPosition, lowestPoint))
COMPONENT(UpstairsDownstairs, Component, FIELDS(on, theObject))

void BackupForceSpawnPoint::onTriggerEnter(Collider& other) {
    if (other.object().tag != "Player") return;
    LevelSpawn::currentSpawnID = spawnId;
    logInfo("currentSpawnID FORCED: ", spawnId);
    GameSave::GetSaveData()->SetSpawnPoint(spawnScene, spawnId);
}

void BackupRespawnFixer::onStep() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    // The limit itself still counts as inside: with -500 a player at -500 stays and one at -500.1
    // is put back.
    if (player && player->object().position().y < lowestPoint) putBack();
}

void BackupRespawnFixer::onTriggerEnter(Collider& other) {
    if (other.object().tag == "Player") putBack();
}

void BackupRespawnFixer::putBack() const {
    if (absoluteSafeRespawnPosition && PlayerGlobal::instance)
        PlayerGlobal::instance->SetPosition(absoluteSafeRespawnPosition->position(), true);
}

void UpstairsDownstairs::onTriggerEnter(Collider& other) {
    if (other.object().tag == "Player" && theObject) theObject->setOn(on);
}
