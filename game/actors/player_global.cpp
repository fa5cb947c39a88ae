#include "game/actors/player_global.h"

#include "game/core/game_room.h"
#include "game/core/game_scene_manager.h"
#include "game/input_camera/swap_control_scheme.h"

COMPONENT(PlayerGlobal, Component)

namespace {

void showTouchControls(bool on) {
    if (SwapControlScheme::instance) SwapControlScheme::instance->SetNonMenuControlsVisible(on);
}

}  // namespace

void PlayerGlobal::onCreate() { instance = this; }

void PlayerGlobal::onDestroy() { logInfo("Destroy Player instance"); }

void PlayerGlobal::onStart() {
    if (!std::exchange(hasSpawnPos, false)) return;
    SetPosition(spawnPos);
    object().setRotation(spawnRotation);
}

void PlayerGlobal::SetSpawnPos(Vec3 position, Quat rotation) {
    logInfo("Set Spawn POSITIONS");
    spawnPos = position;
    spawnRotation = rotation;
    hasSpawnPos = true;
}

void PlayerGlobal::ResetStaticVars() {
    spawnPos = Vec3(0);
    hasSpawnPos = false;
    GameSceneManager::Clear();
}

void PlayerGlobal::SetPosition(Vec3 position, bool, bool) {
    logInfo("Setting player to position: ", position,
            " GameRoom: ", GameRoom::currentRoom ? GameRoom::currentRoom->object().name : "");
    object().setPosition(position);
}

void PlayerGlobal::WakeInNewLevel() { object().setOn(true); }

void PlayerGlobal::PauseInput_PauseMenu() {
    pausedPauseMenu = inputPaused = true;
    showTouchControls(false);
}

void PlayerGlobal::UnPauseInput_PauseMenu() {
    if (!std::exchange(pausedPauseMenu, false)) return;
    inputPaused = false;
    showTouchControls(true);
}
