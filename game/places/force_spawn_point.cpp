/*
 * Receives the player by spawn id and sets him down at its own place, standing or in an injured
 * fall. takeIn marks the point with `useThis`, which onFrame needs before it plays the fall sound
 * once. If there is no player yet, the place is left with PlayerGlobal for him. Starting the
 * level's sound, giving back control and catching a fallen player work without an arrival here.
 */
#include "game/places/force_spawn_point.h"

#include "engine/animation/timeline.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/places/level_spawn.h"
#include "game/places/spawning.h"

COMPONENT(ForceSpawnPoint, Component,
          FIELDS(spawnID, overrideSpawnDoor, forceLock, forcePlayerHasControl, justStarted,
                 spawnInjuredFalling, timeline, fallSoundId, landSoundId, offMapRespawnPoint,
                 lowestY))

ArrivalPlace::Claim ForceSpawnPoint::claim(const Arrival& arrival) const {
    const std::string saved = GameSave::GetSaveData()->GetSpawnID();
    // An empty id never claims, even if the arrival or the save names none.
    if (!spawnID.empty() && (spawnID == arrival.spawnId || spawnID == saved)) return Claim::spawnId;
    logInfo("CurrentSpawnID: ", arrival.spawnId, " vs ", spawnID, " saved: ", saved);
    return Claim::none;
}

void ForceSpawnPoint::takeIn(const Arrival&) {
    LevelSpawn::currentSpawnID = overrideSpawnDoor;
    useThis = true;
    if (forceLock) forceLock->send("ForceCheck");
    spawning::enterRoomOf(object());
    spawning::useGameCamera();
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) {
        PlayerGlobal::SetSpawnPos(object().position(), object().rotation());
        if (spawnInjuredFalling) startInjuredFall();
        return;
    }
    player->SetPosition(object().position());
    // Only the fall uses the point's own rotation.
    player->SetRotation(spawnInjuredFalling ? object().rotation() : noTurn);
    player->object().setLocalScale(Vec3(1));
    if (!spawnInjuredFalling) return;
    logInfo("GETUP PLAYER ROT: ", player->object().rotation());
    startInjuredFall();
    player->PauseInput_Talk(*this);
}

void ForceSpawnPoint::startInjuredFall() const {
    if (timeline) PlayerGlobal::SetGetUpDontUnlockInput();  // the timeline does it
    PlayerGlobal::SpawnInjuredFalling(Vec3(0), timeline.get());
    PlayerGlobal::SetInjuredLandingSound(landSoundId);
}

void ForceSpawnPoint::onStart() {
    if (forcePlayerHasControl && PlayerGlobal::instance)
        PlayerGlobal::instance->UnPauseInput_Cutscene();
}

void ForceSpawnPoint::onFrame() {
    // startSound is tried again each frame until it succeeds, and the fall sound waits for that.
    // `useThis` is tested before the exchange, so an unused point doesn't spend its one turn.
    if (justStarted)
        justStarted = !spawning::startSound(object());
    else if (spawnInjuredFalling && useThis && !std::exchange(playedInjuredFallSound, true) &&
             !fallSoundId.empty())
        SoundEngine::Event(fallSoundId);

    PlayerGlobal* player = PlayerGlobal::instance.get();
    // With the default of -100, a player at -100.5 is brought back and one at exactly -100 is not.
    if (offMapRespawnPoint && player && player->object().position().y < lowestY)
        player->SetPosition(object().position());
}
