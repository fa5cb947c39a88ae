/*
 * Plays the timeline on its object while the player's input is held, and cleans up when it has run
 * out. Trigger refuses a scene whose key is unlocked, then takes the input and starts the
 * timeline; onFrame watches for the end and calls EndCutscene, which gives the input back, unlocks
 * the key and may save. playing spans the whole run, whereas timelinePlaying drops while somebody
 * holds the timeline, so that a pause isn't taken for the end. If the object is switched off
 * midway, onDisable releases the input but leaves the key locked.
 */
#include "game/story/cutscenes/cutscene.h"

#include "engine/animation/timeline.h"
#include "engine/core/living.h"
#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/ui_control.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/post_process_cam.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/picture/vignette_control.h"
#include "game/places/area_name.h"
#include "game/story/cutscenes/cutscene_achievement.h"
#include "game/story/cutscenes/loading_circle.h"

COMPONENT(Cutscene, ButtonTarget,
          FIELDS(lockInput, hideUI, skippable, saveGameOnCutsceneEnd, activateObjectList,
                 playerStandPosition, playerLookAt, playerWalkSpeed, turnOffForceCamOnSetPosition,
                 dofFocus, dofFocusSpeed, fadeOutCurve, fadeInCurve, playing, timelinePlaying,
                 skipTimer)
              CALLS(Trigger, DoActivateTrigger, PauseTimeline, ResumeTimeline, ResumeControl, Fade,
                    FadeOut, FadeIn, FadeToBlack, FadeOutWhite, FadeInWhite, SetFadeColor,
                    SetFadeBlack, SetFadeColorSoul, Shake, ShakeTail, ShakeSteady, StopShake,
                    SetDofActive, SetDofFocus, ClearDofFocus, SetDofFocalLength, ForceResetDof,
                    SetChromatic, VignetteDarken, VignetteReset, ExplodeAnime, EndAnimeExplosion,
                    SetCameraGlitchActive, SetCameraCutsceneMode, SetCameraPos, CameraTrackPlayer,
                    ZoomIn, SetPlayerState, ShowPlayer, ShowSilhouettes, ResetAnimator,
                    ResetPlayerAnimationRotation, PlayPlayerAnimation, StopPlayerAnimation,
                    ForcePlayerAnimation, ForcePlyerPosition, ForcePlayerRotation,
                    SetPlayerRotation, ForceWeaponPosUpdate, ClearStandPos, LockPlayerToTransform,
                    PlayerControl, HealToFull, UnlockKey, UnlockPower, AddItem, GainSouls,
                    UnlockAchievement, SaveGame, LoadScene, LoadSceneNoSoundFade,
                    SetSceneFadeInTime, ReturnToTitle, PlaySound, SetNPCLookFocus,
                    ClearNPCLookFocus, SetCanPause, ResetZezeduvud, DisableObject,
                    ActivateNextObjects, ForceDayTime, ToggleUI))

void Cutscene::onStart() {
    timeline = object().get<Timeline>();
    seenKey = object().get<BaseKey>();
}

// --- Beginning and end

void Cutscene::Trigger() {
    logInfo("Trigger cutscene");
    if (!timeline) Cutscene::onStart();  // who has just switched it on comes before its start
    if (seenKey && seenKey->IsUnlocked(true)) return;
    ButtonTarget::Trigger();
    if (playing) return;
    if (!timeline) {
        // EndCutscene, which otherwise calls Reset after a run, will not come for this one.
        Reset();
        return logError("Cutscene had no timeline: ", object().name);
    }
    playing = timelinePlaying = true;
    holdInput();
    timeline->play();
    if (dofFocus && PostprocessingControl::instance)
        PostprocessingControl::instance->SetFocusPoint(dofFocus, dofFocusSpeed);
    if (hideUI) UI_Control::HideUI();
    if (AreaName::lastShown) AreaName::lastShown->ForceStop(0.5f);
}

// playing is cleared first: if toggling the list below switches this very object off, onDisable
// finds nothing to undo. Saving stays last, after the key and the achievement have been unlocked.
void Cutscene::EndCutscene() {
    logInfo("End Cutscene");
    playing = false;
    letInputGo();
    StopShake();
    if (PostprocessingControl::instance) PostprocessingControl::instance->ResetDof();
    ActivateNextObjects(false);
    if (seenKey) seenKey->Unlock();
    if (const auto* achievement = object().get<CutsceneAchievement>()) achievement->Unlock();
    Reset();
    if (hideUI) UI_Control::ShowUI();
    if (PlayerGlobal::instance) PlayerGlobal::instance->SetGodMode(false);
    if (saveGameOnCutsceneEnd) GameSave::SaveGameState();
}

/// Somebody has sent it away: it counts as not seen.
void Cutscene::onDisable() {
    // Also false after a normal end, so the input and the UI aren't given back twice.
    if (!std::exchange(playing, false)) return;
    logInfo("INPUT PAUSE: cutscene disable unlock ", object().name);
    letInputGo();
    Reset();
    if (hideUI) UI_Control::ShowUI();
}

// --- The player's input

void Cutscene::holdInput() {
    if (!lockInput) return;
    LockInput(this);
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_Cutscene(*this);
}

void Cutscene::letInputGo() {
    // The lock is shared by all cutscenes, so it is cleared only if this one holds it; another's
    // stays in force.
    if (ButtonPromptArea::cutscene == this) LockInput(nullptr);
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
}

void Cutscene::ResumeControl() {
    if (lockInput) letInputGo();
}

void Cutscene::PlayerControl(bool canMove) {
    if (!PlayerGlobal::instance) return;
    canMove ? PlayerGlobal::instance->UnPauseInput_Cutscene()
            : PlayerGlobal::instance->PauseInput_Cutscene(*this);
}

// --- Its timeline

void Cutscene::PauseTimeline() {
    // With timelinePlaying off, onFrame can't take the stopped timeline for a finished one, and
    // updateSkip keeps its timer at zero.
    if (timeline) timeline->pause();
    timelinePlaying = false;
}

void Cutscene::ResumeTimeline() {
    // Somebody may let go after the scene has ended; checking playing keeps that from starting the
    // timeline again.
    if (timeline && playing) timeline->play();
    timelinePlaying = true;
}

void Cutscene::onFrame() {
    // Stands before the check of playing, so the effect is renewed every frame for as long as its
    // flag is set, even when the scene is over.
    if (sustainedBlackandWhite) PostProcessCam_Explode::Explode(5);
    if (!playing) return;
    holdInput();  // also when a signal has given it back
    // The end is a timeline that nobody holds, that has stopped, and that is back at its
    // beginning. One held at 4 seconds fails the first test, and one that stopped there by itself
    // fails the last. Trigger sets playing only once it has found a timeline, hence no null check
    // here.
    const bool isOver = timelinePlaying && !timeline->isPlaying() && timeline->time() <= 0;
    if (isOver) EndCutscene();
}

void Cutscene::onStep() {
    const float time = Clock::frameTime();
    if (playing) movePlayer();
    if (playing && skippable) updateSkip(time);
    // Not tied to playing: a darkening that has begun goes on after the scene ends.
    updateVignette(time);
}

// playerLookAt is needed in both cases; a stand position without it moves nobody. With both he
// walks there, and with playerLookAt alone he turns on the spot.
void Cutscene::movePlayer() {
    PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || !playerLookAt) return;
    const Vec3 lookAt = playerLookAt->position();
    if (playerStandPosition)
        player->Cutscene_MoveTo(playerStandPosition->position(), lookAt, playerWalkSpeed);
    else
        player->Cutscene_RotateToward(lookAt);
}

// Done late in the frame, so that the locked place wins over movement made earlier in it.
void Cutscene::onLateFrame() {
    if (playing && playerLockTransform && PlayerGlobal::instance)
        PlayerGlobal::instance->SetPosition(playerLockTransform->position());
}

void Cutscene::updateSkip(float time) {
    constexpr float speed = 1.5f, full = 1.25f;
    skipTimer = Buttons::HeldAnyKey() && timelinePlaying ? skipTimer + time * speed : 0;
    LoadingCircle::SetPercent(skipTimer);
    if (skipTimer < full) return;
    skipTimer = 0;
    LoadingCircle::SetPercent(0);
    // The flag is up just for this jump, so that what the signals call can tell a skip from normal
    // play. EndCutscene isn't called here; onFrame finds the end as usual.
    isSkipping = true;
    timeline->setTime(timeline->duration());  // all signals on the way still count
    isSkipping = false;
}

void Cutscene::updateVignette(float time) {
    constexpr float darkness = 0.5f;
    // A time of zero means that no darkening is wanted, and this also keeps the division below
    // from dividing by zero. With 2 seconds and steps of 0.02, the tween grows by 0.01 a step and
    // is full after 100. It then stays at 1 and the darkness is set again each step.
    if (!(vignetteTime > 0)) return;
    vignetteTween = std::min(vignetteTween + time / vignetteTime, 1.0f);
    if (VignetteControl::instance)
        VignetteControl::instance->LerpTo(Colour::black, darkness, darkness, vignetteTween);
}

// Toggles rather than switches on, so a second call undoes the first. EndCutscene calls it as
// well: a signal that calls it earlier has its changes reversed at the end. With turnoff during
// play, onDisable follows and the scene counts as not seen.
void Cutscene::ActivateNextObjects(bool turnoff) {
    for (SceneObject& one : living(activateObjectList)) one.setOn(!one.isOn());
    if (turnoff) object().setOn(false);
}
