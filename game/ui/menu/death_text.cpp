/*
 * Runs the death sequence as a chain of timers in onLateFrame, and the question that may end it.
 * While the player is dead, closeIn narrows the view until showText sets active; updateText then
 * counts to goBlack, and updateBlack waits before comeBack either respawns the player or opens the
 * prompt. The flags active, restarted and fullyRestarted are set in that order and aren't cleared
 * here. An answer to the prompt goes through onStep to the RespawnPrompter that was last near the
 * player.
 */
#include "game/ui/menu/death_text.h"

#include "engine/render/camera.h"
#include "engine/render/virtual_camera.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/places/area_name.h"
#include "game/places/door_trigger.h"
#include "game/places/game_scene_manager.h"
#include "game/places/shortcut_door.h"
#include "game/rooms/game_room.h"
#include "game/ui/menu/ui_prompt.h"

COMPONENT(DeathText, Component,
          FIELDS(shakeIntensity, cameraFov, delayDeathTime, textTime, textObj, uiObject,
                 retryPrompt, renderCam) CALLS(PromptClicked_Yes, PromptClicked_No))
COMPONENT(RespawnPrompter, Component, FIELDS(thisDoorId, returnSceneId, returnDoorId))

void DeathText::onStart() {
    need(*this, retryPrompt, textObj);
    if (const Ref<CameraMovementControl>& rig = CameraMovementControl::instance)
        theCamera = rig->object().getInChildren<VirtualCamera>(true);
}

void DeathText::onLateFrame() {  // after FovZoom, which writes the same field of view
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (player && !player->IsAlive() && !active) {
        if (timer < delayDeathTime)
            closeIn();
        else
            showText();
    }
    // In the frame in which showText sets active, the code runs on from here, so the first step
    // with the words follows at once.
    if (!active || fullyRestarted) return;

    object().setLocalScale({scale, scale, 1});
    constexpr float growth = 0.01f;  // a second
    // Slow growth of the whole screen: after 3 seconds the scale is 1.03. comeBack sets it to 1
    // again.
    scale += growth * Clock::frameTime();
    constexpr int shakeSteps = 16;
    if (shakeIntensity > 0) ScreenShake::Shake(shakeIntensity, shakeSteps, shakeIntensity);
    if (theCamera) theCamera->fieldOfView = cameraFov;
    if (restarted)
        updateBlack();
    else
        updateText();
}

void DeathText::closeIn() {
    constexpr float closeFov = 6;
    if (theCamera) {
        // Taken once, with -1 for not yet taken. Read anew each frame, it would be the view
        // already narrowed, and the blend would run too fast. From 60 degrees, half of the delay
        // gives 33.
        if (startFov < 0) startFov = theCamera->fieldOfView;
        theCamera->fieldOfView = blend(startFov, closeFov, clamp01(timer / delayDeathTime));
    }
    // Counts without a camera, too, or the words would never come.
    timer += Clock::frameTime();
}

void DeathText::showText() {
    constexpr float areaTitleFade = 0.5f;
    active = true;
    if (renderCam) renderCam->object().setOn(true);
    if (AreaName::lastShown) AreaName::lastShown->ForceStop(areaTitleFade);
    textObj->setOn(true);
    if (uiObject) uiObject->setOn(false);
    SoundEngine::Event("DeathScreen", &object());
    logInfo("Try set respawn to default scene door, curr room:",
            GameRoom::currentRoom ? GameRoom::currentRoom->object().name : "");
    // The respawn door has to be settled before comeBack calls Respawn; it is done here, while the
    // words are still up.
    if (ShortcutDoor* door = GameSceneManager::doorAfterDeath()) door->SetAsRespawnDoor();
}

void DeathText::updateText() {
    constexpr float strongest = 0.4f, rumbleTime = 0.1f;
    // Fades from 0.4 to nothing over textTime: with 3 seconds, it is 0.2 after 1.5. The timer is
    // moved on only afterwards, so the strength doesn't go below zero.
    rumble((1 - restartTimer / textTime) * strongest, rumbleTime);
    restartTimer += Clock::frameTime();
    if (restartTimer >= textTime) goBlack();
}

void DeathText::goBlack() {
    constexpr float cut = 0.01f;
    // Set before the check for a fader, so the sequence goes on without one; updateBlack then
    // takes the screen for black.
    restarted = true;
    if (RumbleShake::instance) RumbleShake::instance->StopAll();
    if (!ScreenFade::instance) return;
    ScreenFade::instance->fadeColor = Colour::black;  // also while the fader is locked
    ScreenFade::instance->FadeOut(cut, true);
}

void DeathText::updateBlack() {
    const bool isBlack = !ScreenFade::instance || !ScreenFade::instance->IsFading();
    // The words go only once the fade has ended, so they don't vanish from a picture that can
    // still be seen.
    if (isBlack) textObj->setOn(false);
    if (countDown(blackWaitTimer, Clock::frameTime())) comeBack();
}

void DeathText::comeBack() {
    scale = 1;
    object().setLocalScale(Vec3(scale));
    // Stops onLateFrame from here on, so this runs once and the camera is no longer written to.
    fullyRestarted = true;
    if (RespawnPrompter::RespawnPromptScene()) {
        retryPrompt->GainFocus(true);
        AI_Brain::Pause();  // until the level has loaded again
    } else if (GameSceneManager::instance) {
        GameSceneManager::instance->Respawn();
    }
    if (ScreenFade::instance) ScreenFade::instance->FadeOut(0, true);  // stays black
}

// --- The answer

namespace {
constexpr float untilFollowed = 1;
}

void DeathText::PromptClicked_Yes() {
    // Starts the countdown that onStep follows, while the prompt closes right away.
    yesClicked = untilFollowed;
    retryPrompt->LoseFocus(false);
}

void DeathText::PromptClicked_No() {
    noClicked = untilFollowed;
    retryPrompt->LoseFocus(false);
}

void DeathText::onStep() {
    const Ref<RespawnPrompter>& prompter = RespawnPrompter::instance;
    // If the prompter is gone when the time is up, the answer has no effect.
    if (countDown(yesClicked, Clock::stepTime) && prompter) prompter->Retry();
    if (countDown(noClicked, Clock::stepTime) && prompter) prompter->Leave();
}

// --- RespawnPrompter

void RespawnPrompter::onStep() {
    constexpr float near = 30;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    // Walking away doesn't clear instance, so the question still holds far from here. Of several
    // prompters in range, the one that stepped last counts.
    if (player && distance(player->object().position(), object().position()) < near)
        instance = this;
}

void RespawnPrompter::Retry() {
    // The door is named before the load is asked for, since the call takes no door itself. Leave
    // keeps the same order.
    DoorTrigger::currentTargetDoor = thisDoorId;
    if (GameSceneManager::instance) GameSceneManager::instance->ReloadCurrentScene();
}

void RespawnPrompter::Leave() {
    DoorTrigger::currentTargetDoor = returnDoorId;
    if (GameSceneManager::instance) GameSceneManager::instance->LoadSceneForcedLeave(returnSceneId);
}
