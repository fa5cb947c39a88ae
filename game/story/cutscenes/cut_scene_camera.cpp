/*
 * Runs a boss's entrance through a camera of its own. StartCutscene takes the picture from the
 * main camera and pauses the player; StartFight gives both back, starts the boss and unlocks the
 * key. Clips call the public methods as they play, while onFrame lets a held button jump straight
 * to the fight. cutsceneStarted and isFighting mark the stretch between the two, and onDisable
 * uses them to return control if the object goes off in it.
 */
#include "game/story/cutscenes/cut_scene_camera.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/render/camera.h"
#include "game/actors/player_global.h"
#include "game/ai/boss_brain.h"
#include "game/core/base_key.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/core/ui_control.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(CutSceneCamera, Component,
          FIELDS(boss, modelAnim, thisAnimator, startTrigger, thisCamera, playerSpawnPoint,
                 disableOnStartFight, anyKeyWaitBuffer)
              CALLS(StartCutscene, EndAnimation, StartFight, TriggerAnim, SetLevelArea,
                    SendSoundEvent, ShowUI, HideUI, FadeOut, FadeIn, DisableCamera))

void CutSceneCamera::StartCutscene() {
    if (std::exchange(cutsceneStarted, true)) return;
    if (thisAnimator) thisAnimator->setEnabled(true);
    if (CameraMovementControl::instance) CameraMovementControl::instance->DisableMainCamera();
    if (modelAnim) modelAnim->setTrigger(startTrigger);
    if (thisCamera) {
        // The scene's camera takes over the usual background, so the backdrop doesn't change with
        // the cut.
        if (const Camera* usual = PlayerGlobal::GetCamera())
            thisCamera->background = usual->background;
        thisCamera->setEnabled(true);
        thisCamera->object().setOn(true);
    }
    PlayerGlobal* player = PlayerGlobal::instance.get();
    // Without a player the scene still plays; just the placing and the pause are left out.
    if (!player) return;
    if (playerSpawnPoint) {
        player->SetPosition(playerSpawnPoint->position());
        player->SetRotation(playerSpawnPoint->rotation());
    }
    player->PauseInput_Cutscene(*this);
}

void CutSceneCamera::onFrame() {
    if (!cutsceneStarted || isFighting) return;
    if (modelAnim) modelAnim->speed = 1;  // all others stand still
    // With 0.2 seconds and frames of 0.02, about ten frames pass before a button counts. One that
    // is still held from before then skips the scene at once.
    countDown(anyKeyWaitBuffer, Clock::frameTime());
    if (anyKeyWaitBuffer <= 0 && Buttons::HeldAnyKey()) skip();
}

// EndAnimation destroys this object only at the end of the frame, so the two calls after it still
// run on a living one.
void CutSceneCamera::skip() {
    EndAnimation();
    StartFight();
    SetLevelArea("Boss");
}

void CutSceneCamera::EndAnimation() {
    for (SceneObject& one : living(disableOnStartFight)) one.setOn(false);
    if (thisAnimator) thisAnimator->setEnabled(false);
    destroy();  // at the end of the frame
}

void CutSceneCamera::StartFight() {
    // A clip and a skip can both get here; the second call must not start the boss or unlock the
    // key again.
    if (std::exchange(isFighting, true)) return;
    logInfo("Start Fight!");
    letPlayerGo();
    if (boss) boss->StartFight();
    if (auto* key = object().get<BaseKey>()) key->Unlock();
    ShowUI();
}

void CutSceneCamera::letPlayerGo() {
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
    if (thisCamera) thisCamera->object().setOn(false);
    if (CameraMovementControl::instance) CameraMovementControl::instance->EnableMainCamera(false);
}

/// The room was left in the middle of it.
void CutSceneCamera::onDisable() {
    // Once the fight has begun, letPlayerGo has already run, so there is nothing left to return.
    if (!cutsceneStarted || isFighting) return;
    letPlayerGo();
    ShowUI();
}

void CutSceneCamera::TriggerAnim(std::string_view name) {
    if (modelAnim) modelAnim->setTrigger(name);
}

void CutSceneCamera::SetLevelArea(std::string_view name) {
    SoundEngine::SetState("LevelArea", name);
}
void CutSceneCamera::SendSoundEvent(std::string_view id) { SoundEngine::Event(id); }
void CutSceneCamera::ShowUI() { UI_Control::ShowUI(); }
void CutSceneCamera::HideUI() { UI_Control::HideUI(); }

void CutSceneCamera::FadeOut() {
    if (ScreenFade::instance) ScreenFade::instance->FadeOut(0.05f, true);
}

void CutSceneCamera::FadeIn() {
    // The scene's camera goes off first, so the picture that fades in is no longer its own.
    DisableCamera();
    if (ScreenFade::instance) ScreenFade::instance->FadeIn(0.05f, true);
}

// Only the camera component goes off; its object stays on until letPlayerGo switches that off too.
void CutSceneCamera::DisableCamera() {
    if (thisCamera) thisCamera->setEnabled(false);
}
