#include "game/actors/player_global.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "game/actors/player/input_lock.h"
#include "game/actors/player/player_input_control.h"
#include "game/core/game_room.h"
#include "game/core/game_scene_manager.h"

COMPONENT(PlayerGlobal, Component)

namespace {

const char* asText(bool flag) { return flag ? "True" : "False"; }

}  // namespace

void PlayerGlobal::onCreate() {
    instance = this;
    input = object().get<PlayerInputControl>();
    if (!input) input = &object().add<PlayerInputControl>();
}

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

void PlayerGlobal::Cutscene_MoveTo(Vec3 position, Vec3, float speed) {
    constexpr float fullSpeed = 10;
    if (Body* body = object().get<Body>())
        body->setVelocity(unit(flat(position - object().position())) * speed * fullSpeed);
}

void PlayerGlobal::PlayAnim(std::string_view state) {
    if (auto* animator = object().getInChildren<Animator>()) animator->play(state);
}

void PlayerGlobal::PlayAnimTrigger(std::string_view parameter) {
    if (auto* animator = object().getInChildren<Animator>()) animator->setTrigger(parameter);
}

void PlayerGlobal::WakeInNewLevel() { object().setOn(true); }

// --- Who keeps him from acting

void PlayerGlobal::PauseInput(Component& by) {
    logInfo("INPUT PAUSE: pause");
    input->inputPaused.hold(by);
}

void PlayerGlobal::UnPauseInput(const Component& by) {
    logInfo("INPUT PAUSE: unpause + ", asText(IsInputPausedCutscene()));
    input->inputPaused.release(by);
}

void PlayerGlobal::PauseInput_Cutscene(Component& by) { input->cutscenePauses.hold(by); }

void PlayerGlobal::UnPauseInput_Cutscene(const Component& by) {
    logInfo("LOCKINPUT: Unpause input cutscene");
    input->cutscenePauses.release(by);
}

void PlayerGlobal::UnPauseInput_Cutscene() {
    logInfo("LOCKINPUT: Unpause input cutscene");
    input->inputPaused.releaseAll();
    input->cutscenePauses.releaseAll();
    input->talkPauses.releaseAll();
}

void PlayerGlobal::PauseInput_Talk(Component& by) {
    logInfo("LOCKINPUT: Pause input talk");
    input->talkPauses.hold(by);
    input->unpauseTalkTimer = 0;
}

void PlayerGlobal::UnPauseInput_Talk(const Component& by) {
    logInfo("LOCKINPUT: Unpause input talk");
    input->talkPauses.release(by);
    input->unpauseTalkTimer = 0.3f;
}

void PlayerGlobal::PauseInput_PauseMenu(Component& by) {
    const bool before = IsInputPausedMenu();
    if (input->menuPauses.hold(by)) logInfo("INPUT PAUSE pause pause menu: ", asText(before));
}

void PlayerGlobal::UnPauseInput_PauseMenu(const Component& by) {
    logInfo("INPUT PAUSE unpause pause menu: ", asText(IsInputPausedMenu()));
    input->menuPauses.release(by);
}

void PlayerGlobal::PauseInput(float seconds) {
    if (InputLock* lock = object().get<InputLock>()) lock->Lock(seconds);
}

bool PlayerGlobal::InputPaused() const { return input->IsPaused(); }
bool PlayerGlobal::IsInputPausedCutscene() const { return bool(input->cutscenePauses); }
bool PlayerGlobal::IsInputPausedTalk() const { return input->IsPausedForTalk(); }
bool PlayerGlobal::IsInputPausedMenu() const { return bool(input->menuPauses); }
