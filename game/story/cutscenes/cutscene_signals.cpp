// What a cutscene's timeline can call by name.
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/core/ui_control.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/input_camera/camera/post_process_cam.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/picture/vignette_control.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/places/game_scene_manager.h"
#include "game/platform/achievement_control.h"
#include "game/rooms/light_night.h"
#include "game/story/companion/devirivir_uzivoroz.h"
#include "game/story/cutscenes/cutscene.h"
#include "game/story/dialogue/npc_ik_control.h"
#include "game/ui/pause/ui_menu_pause_controller.h"
#include "game/weapons/inventory.h"
#include "game/weapons/weapon_switcher.h"

namespace {

/// Calls an operation of the living instance, if there is one.
template <class T, class Result, class... Wanted, class... Given>
void tell(const Ref<T>& instance, Result (T::*operation)(Wanted...), Given... values) {
    // Without a living instance the call is dropped silently, so a timeline also runs in a scene
    // that lacks the fader or the player. The given values are deduced apart from the wanted
    // parameters, so a plain 0 may stand for a float and is converted here. A member pointer
    // carries no default arguments, which is why callers have to spell out every parameter.
    if (instance) ((*instance).*operation)(values...);
}
template <class Result, class... Wanted, class... Given>
void tellPlayer(Result (PlayerGlobal::*operation)(Wanted...), Given... values) {
    tell(PlayerGlobal::instance, operation, values...);
}

// Names the bare true that the fader's FadeIn and FadeOut take after the seconds.
constexpr bool overUi = true;

}  // namespace

// --- Fades

void Cutscene::FadeOut(float t) {
    // The empty curve stands where a direct call could leave the argument out.
    tell(ScreenFade::instance, &ScreenFade::FadeOut, t, overUi, Curve());
}

void Cutscene::FadeIn(float t) {
    tell(ScreenFade::instance, &ScreenFade::FadeIn, t, overUi, Curve());
}

void Cutscene::FadeToBlack(float t) {
    // The order is stored colour, lock, black, fade: black is set only after the fader has been
    // told to unlock, and the fade starts last.
    tell(ScreenFade::instance, &ScreenFade::ClearStoredFadeColor);
    tell(ScreenFade::instance, &ScreenFade::UnLockFade);
    SetFadeBlack();
    FadeOut(t);
}

void Cutscene::FadeOutWhite(float t) {
    // Uses the curve set on this cutscene, where FadeOut passes an empty one.
    tell(ScreenFade::instance, &ScreenFade::FadeOut, t, overUi, fadeOutCurve);
    SetFadeColor(Colour::white);
}

void Cutscene::FadeInWhite(float t) {
    tell(ScreenFade::instance, &ScreenFade::FadeIn, t, overUi, fadeInCurve);
    SetFadeColor(Colour::white);
}

void Cutscene::SetFadeColor(Colour c) {
    tell(ScreenFade::instance, &ScreenFade::SetColor, c, false);
}

// Channels run from 0 to 1, so 229 becomes about 0.898 and 235 about 0.922. The f matters:
// whole-number division would make both 0.
void Cutscene::SetFadeColorSoul() { SetFadeColor({1, 229 / 255.0f, 235 / 255.0f, 1}); }

// --- Shakes

void Cutscene::Shake(float p) {
    // The shake grows with p while its 12 steps stay the same: 0.5 gives 2.5 and 7.5. The rumble
    // takes p itself as its strength, for 0.2 seconds.
    ScreenShake::ShakeXY(5 * p, 15 * p, 12, 0);
    tell(RumbleShake::instance, &RumbleShake::Rumble, p, 0.2f, RumbleShake::RumbleCurve::Linear);
}

void Cutscene::ShakeTail(float seconds) {
    // The screen shake counts in steps but the rumble in seconds, so the length is converted for
    // the first alone. The cast cuts off the rest: with a step of 0.25 s, 2.1 s would give 8
    // steps, and anything shorter than one step gives 0.
    const int steps = int(seconds / Clock::stepTime);
    ScreenShake::ShakeXY(8, 5, steps, 0);
    tell(RumbleShake::instance, &RumbleShake::Rumble, 0.6f, seconds,
         RumbleShake::RumbleCurve::Linear);
}

void Cutscene::ShakeSteady(float p) {
    // So many steps that in practice the shake lasts until StopShake. The rumble started with it
    // is given only 0.1 seconds and doesn't depend on p.
    constexpr int untilStopped = 99999;
    ScreenShake::Shake(p, untilStopped, 0);
    tell(RumbleShake::instance, &RumbleShake::Rumble, 0.25f, 0.1f,
         RumbleShake::RumbleCurve::Constant);
}

// Counterpart of ShakeSteady, which counts on this call to end; it cuts the other shakes short as
// well.
void Cutscene::StopShake() {
    ScreenShake::StopShake();
    tell(RumbleShake::instance, &RumbleShake::StopAll);
}

// --- The picture

void Cutscene::SetDofActive(bool v) {
    tell(PostprocessingControl::instance, &PostprocessingControl::SetDofActive, v);
}

void Cutscene::SetDofFocus(SceneObject* focus) {
    // A null focus is passed on as it is, unlike the null place that SetCameraPos drops.
    constexpr float fast = 100;
    tell(PostprocessingControl::instance, &PostprocessingControl::SetFocusPoint, focus, fast);
}

void Cutscene::SetDofFocalLength(float v) {
    tell(PostprocessingControl::instance, &PostprocessingControl::SetFocalLength, v);
}

void Cutscene::ForceResetDof() {
    tell(PostprocessingControl::instance, &PostprocessingControl::ForceResetDof);
}

void Cutscene::SetChromatic(float v) {
    tell(PostprocessingControl::instance, &PostprocessingControl::SetChromaticValue, v);
}

void Cutscene::VignetteDarken(float seconds) {
    // Only notes the length and sets the progress back to 0; no vignette call is made here.
    // Calling it again midway therefore starts the darkening over.
    vignetteTime = seconds;
    vignetteTween = 0;
}

void Cutscene::VignetteReset() {
    // Replaces the length and progress of an earlier VignetteDarken before the control itself gets
    // its new target.
    VignetteDarken(0);
    tell(VignetteControl::instance, &VignetteControl::LerpTo, Colour::black, 0, 0, 0);
}

void Cutscene::ExplodeAnime(float t) {
    // Among these signals only EndAnimeExplosion clears the flag again, so a timeline that uses
    // one needs the other. Both run the same Explode and differ in nothing but the flag.
    sustainedBlackandWhite = true;
    PostProcessCam_Explode::Explode(t);
}

void Cutscene::EndAnimeExplosion(float t) {
    sustainedBlackandWhite = false;
    PostProcessCam_Explode::Explode(t);
}

void Cutscene::SetCameraGlitchActive(bool v) {
    // The choice is between two member pointers, so StartGlitch and StopGlitch have to keep the
    // same signature.
    tell(PostProcessCam_Glitch::instance,
         v ? &PostProcessCam_Glitch::StartGlitch : &PostProcessCam_Glitch::StopGlitch);
}

// --- The camera

void Cutscene::SetCameraCutsceneMode(bool v) {
    tell(CameraMovementControl::instance, &CameraMovementControl::SetCutsceneMode, v);
}

void Cutscene::SetCameraPos(SceneObject* place) {
    // The position is read before tell can check anything, and tell guards only the camera
    // control, so a missing place has to be caught here.
    if (place)
        tell(CameraMovementControl::instance, &CameraMovementControl::SetPosition,
             place->position(), true);
}

void Cutscene::CameraTrackPlayer(bool v) {
    tell(CameraMovementControl::instance, &CameraMovementControl::CanTrackFocus, v);
}

void Cutscene::ZoomIn(float seconds) { tell(FovZoom::instance, &FovZoom::ZoomTemp, 0.2f, seconds); }

// --- The player

void Cutscene::SetPlayerState(bool v) { tellPlayer(&PlayerGlobal::SetPlayerActive, v); }
void Cutscene::ShowPlayer(bool v) { tellPlayer(&PlayerGlobal::ShowMesh, v); }
void Cutscene::ShowSilhouettes(bool v) { tellPlayer(&PlayerGlobal::UseSilhouette, v); }
void Cutscene::ResetAnimator() { tellPlayer(&PlayerGlobal::ResetAnimator); }
void Cutscene::ResetPlayerAnimationRotation() { tellPlayer(&PlayerGlobal::ResetAnimationRotation); }
void Cutscene::ForceWeaponPosUpdate() { tellPlayer(&PlayerGlobal::ForceWeaponPosUpdate); }
void Cutscene::HealToFull() { tellPlayer(&PlayerGlobal::HealToFull); }

void Cutscene::PlayPlayerAnimation(std::string_view parameter) {
    // The bool stays set after this call; the timeline ends the animation with StopPlayerAnimation
    // and the same name.
    tellPlayer(&PlayerGlobal::SetAnimBool, parameter, true);
}

void Cutscene::StopPlayerAnimation(std::string_view parameter) {
    tellPlayer(&PlayerGlobal::SetAnimBool, parameter, false);
}

void Cutscene::ForcePlayerAnimation(std::string_view state) {
    // Takes the name of a state, not of a bool parameter, so StopPlayerAnimation is not its
    // counterpart.
    tellPlayer(&PlayerGlobal::PlayAnim, state);
}

void Cutscene::ForcePlyerPosition() {
    // Without a stand position, as after ClearStandPos, the player keeps both his place and his
    // rotation.
    if (!playerStandPosition) return;
    tellPlayer(&PlayerGlobal::SetPosition, playerStandPosition->position(), false,
               turnOffForceCamOnSetPosition);
    ForcePlayerRotation();
}

void Cutscene::ForcePlayerRotation() {
    if (playerStandPosition)
        tellPlayer(&PlayerGlobal::SetRotation, playerStandPosition->rotation());
}

void Cutscene::SetPlayerRotation(float degrees) {
    // Replaces the whole rotation: 90 gives the angles {0, 90, 0}, so any tilt he had is lost.
    tellPlayer(&PlayerGlobal::SetRotation, fromEuler({0, degrees, 0}));
}

// From here on ForcePlyerPosition and ForcePlayerRotation do nothing until a new stand position is
// set; SetPlayerRotation still works.
void Cutscene::ClearStandPos() { playerStandPosition = playerLookAt = nullptr; }

// --- Progress

void Cutscene::UnlockKey(std::string_view id) { GameSave::GetSaveData()->SetKeyState(id, true); }

void Cutscene::UnlockPower(std::string_view id) {
    // The message appears only when a switcher exists and refuses the id. With no switcher the
    // signal does nothing and logs nothing.
    if (WeaponSwitcher::instance && !WeaponSwitcher::instance->Unlock(id))
        logInfo(path(), ": there is no power \"", id, "\" to unlock");
}

void Cutscene::AddItem(std::string_view id) {
    if (Inventory::instance) Inventory::instance->AddItem(id, 1, true);
}

void Cutscene::GainSouls(int count) {
    // GainSoul is called on the class, yet only while an inventory lives; without one the souls
    // are not counted.
    if (Inventory::instance) Inventory::GainSoul(count);
}

void Cutscene::UnlockAchievement(std::string_view id) { AchievementControl::UnlockAchievement(id); }
void Cutscene::SaveGame() { GameSave::SaveGameState(); }

// --- Scenes

void Cutscene::LoadScene(std::string_view name) { GameSceneManager::LoadScene(name, true); }

void Cutscene::LoadSceneNoSoundFade(std::string_view name) {
    GameSceneManager::LoadSceneFadeOut(name, 1, false);
}

void Cutscene::SetSceneFadeInTime(float seconds) { GameSceneManager::SetFadeInTime(seconds); }
void Cutscene::ReturnToTitle() { GameSceneManager::ReturnToTitle(); }

// --- Others

void Cutscene::PlaySound(std::string_view id) {
    // The only signal here that is held back during a skip. The others are carried out all the
    // same, so keys, items and scene changes don't depend on whether the cutscene was watched.
    if (!isSkipping) SoundEngine::Event(id);
}

// The focus belongs to the class, not to one speaker, so it is shared; null is stored like any
// other value.
void Cutscene::SetNPCLookFocus(SceneObject* focus) { NPCIKControl::focusPoint = focus; }

void Cutscene::SetCanPause(bool v) {
    if (UIMenuPauseController::instance) UIMenuPauseController::instance->canPause = v;
}

void Cutscene::ResetZezeduvud() {
    if (DevirivirUzivoroz::backpackOn)
        tell(DevirivirUzivoroz::instance, &DevirivirUzivoroz::TurnOff);
}

void Cutscene::DisableObject(SceneObject* which) {
    if (which) which->setOn(false);
}

void Cutscene::ForceDayTime() { LightNight::Reset(); }
void Cutscene::ToggleUI(bool on) { on ? UI_Control::ShowUI() : UI_Control::HideUI(); }
