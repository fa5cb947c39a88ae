/*
 * Records a spawn point in the save when the player comes near, and plays the intro of a new game.
 * takeIn decides whether the arrival is a new game and only sets flags and timers; onFrame then
 * runs the intro from them, from lying down through the text to getting up.
 */
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/core/ui_control.h"
#include "game/places/game_scene_manager.h"
#include "game/places/level_spawn.h"

COMPONENT(RespawnDoor, LevelSpawn, FIELDS(spawnText))

void RespawnDoor::takeIn(const Arrival& arrival) {
    logInfo("SpawnId: ", spawnID, " currentSpawnId: ", arrival.spawnId);
    const bool isNewGame =
        arrival.spawnId.empty() && (arrival.door.empty() || arrival.door == Arrival::anyDoor);
    if (isNewGame) beginGame();
    // Cleared only after beginGame has read it, and before the base class takes the arrival.
    spawnInjuredFalling = false;  // he lies there from the start
    LevelSpawn::takeIn(arrival);
}

void RespawnDoor::beginGame() {
    constexpr float untilText = 4;
    // The first new game of a run finds false and may play the intro; later ones find true and go
    // straight to the start music, until ForgetRun.
    if (std::exchange(spawnedBefore, true)) {
        spawnedFullyBefore = true;
        SoundEngine::SetState("LevelProgress", "Start");
    } else if (spawnInjuredFalling) {
        playerOnFloor = true;
        textTimer = untilText;
    }
}

void RespawnDoor::spawnHere() {
    GameSave::GetSaveData()->SetSpawnPoint(GameSceneManager::currentScene, spawnID);
}

void RespawnDoor::onStep() {
    constexpr float near = 4;
    LevelSpawn::onStep();
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    // Whoever has just arrived by this id is not recorded again.
    if (!player || currentSpawnID == spawnID) return;
    const auto save = GameSave::GetSaveData();
    const bool isSavedHere =
        save->spawnId == spawnID && save->spawnScene == GameSceneManager::currentScene;
    if (!isSavedHere && distance(player->object().position(), object().position()) < near)
        spawnHere();
}

// --- The intro

void RespawnDoor::onFrame() {
    if (!spawnText || !PlayerGlobal::instance) return;
    if (std::exchange(playerOnFloor, false)) lieDown();
    // Counted from the arrival, the text comes after 4 seconds, he gets up at 6 and the text goes
    // at 8.
    if (countDown(textTimer, Clock::frameTime())) return showText();
    if (despawnTimer > 0) getUp();
}

void RespawnDoor::lieDown() {
    constexpr float fadeInTime = 3;
    PlayerGlobal::instance->PlayAnim("LandInjured");
    PlayerGlobal::instance->PauseInput_Cutscene(*this);
    if (ScreenFade::instance) ScreenFade::instance->FadeIn(fadeInTime, true);
}

void RespawnDoor::showText() {
    constexpr float shownFor = 4;
    spawnedFullyBefore = true;
    spawnText->setOn(true);
    SoundEngine::SetState("LevelProgress", "Intro");
    despawnTimer = shownFor;
    logInfo("SHOW TEXT");
}

/// The clip of getting up gives the input back.
void RespawnDoor::getUp() {
    constexpr float getsUpBeforeEnd = 2;
    // The timer stays under the limit for many frames, so playerUp lets the trigger through once.
    if (despawnTimer <= getsUpBeforeEnd && !std::exchange(playerUp, true)) {
        logInfo("Player get up");
        PlayerGlobal::instance->PlayAnimTrigger("getup");
    }
    if (!countDown(despawnTimer, Clock::frameTime())) return;
    UI_Control::ShowUI();
    spawnText->setOn(false);
    SoundEngine::SetState("LevelProgress", "Start");
}
