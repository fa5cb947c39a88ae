#pragma once
#include "game/core/button_target.h"
#include "game/places/button_prompt_area.h"

class BaseKey;
class Timeline;

/// A scene that plays by itself while the player watches: the timeline on its object, once. A
/// BaseKey beside it remembers that it has been seen, a CutsceneAchievement what the player earns
/// with it. Who talks in it holds the timeline meanwhile.
class Cutscene : public ButtonTarget {
public:
    /// One of them holds the player's input: no prompt answers meanwhile.
    static bool InputLocked() { return bool(ButtonPromptArea::cutscene); }
    static void LockInput(Cutscene* from) { ButtonPromptArea::cutscene = from; }

    // --- Set by the scene
    bool lockInput = true;
    bool hideUI = false;
    bool skippable = false;  // the player may hold any button
    bool saveGameOnCutsceneEnd = true;
    std::vector<Ref<SceneObject>> activateObjectList;  // what is on goes off in the end, and back
    // The player walks there by himself, and looks there. Each may be none.
    Ref<SceneObject> playerStandPosition, playerLookAt;
    float playerWalkSpeed = 0.4f;
    bool turnOffForceCamOnSetPosition = false;
    Ref<SceneObject> dofFocus;
    float dofFocusSpeed = 1;
    Curve fadeOutCurve, fadeInCurve;  // of the white fades

    // --- State
    bool playing = false;
    bool timelinePlaying = false;  // nobody holds it
    float skipTimer = 0;

    void Trigger() override;
    void DoActivateTrigger() { Trigger(); }
    void PauseTimeline();
    void ResumeTimeline();
    bool IsTimelinePlaying() const { return timelinePlaying; }
    Timeline* GetTimeline() const { return timeline.get(); }
    void ResumeControl();
    void EndCutscene();

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onLateFrame() override;
    void onDisable() override;

    // --- For the signals of its timeline
    // Fades take seconds.
    void Fade(float t) { FadeOut(t); }
    void FadeOut(float t);
    void FadeIn(float t);
    void FadeToBlack(float t);
    void FadeOutWhite(float t);
    void FadeInWhite(float t);
    void SetFadeColor(Colour c);
    void SetFadeBlack() { SetFadeColor(Colour::black); }
    void SetFadeColorSoul();

    void Shake(float p);
    void ShakeTail(float seconds);
    void ShakeSteady(float p);
    void StopShake();

    void SetDofActive(bool v);
    void SetDofFocus(SceneObject* focus);
    void ClearDofFocus() { SetDofFocus(nullptr); }
    void SetDofFocalLength(float v);
    void ForceResetDof();
    void SetChromatic(float v);
    void VignetteDarken(float seconds);  // until VignetteReset
    void VignetteReset();
    void ExplodeAnime(float t);  // until EndAnimeExplosion
    void EndAnimeExplosion(float t);
    void SetCameraGlitchActive(bool v);

    void SetCameraCutsceneMode(bool v);
    void SetCameraPos(SceneObject* place);
    void CameraTrackPlayer(bool v);
    void ZoomIn(float seconds);

    void SetPlayerState(bool v);
    void ShowPlayer(bool v);
    void ShowSilhouettes(bool v);
    void ResetAnimator();
    void ResetPlayerAnimationRotation();
    void PlayPlayerAnimation(std::string_view parameter);
    void StopPlayerAnimation(std::string_view parameter);
    void ForcePlayerAnimation(std::string_view state);
    void ForcePlyerPosition();
    void ForcePlayerRotation();
    void SetPlayerRotation(float degrees);
    void ForceWeaponPosUpdate();
    void ClearStandPos();
    void LockPlayerToTransform(SceneObject* place) { playerLockTransform = place; }
    void PlayerControl(bool canMove);
    void HealToFull();

    void UnlockKey(std::string_view id);
    void UnlockPower(std::string_view id);
    void AddItem(std::string_view id);
    void GainSouls(int count);
    void UnlockAchievement(std::string_view id);
    void SaveGame();

    void LoadScene(std::string_view name);
    void LoadSceneNoSoundFade(std::string_view name);
    void SetSceneFadeInTime(float seconds);
    void ReturnToTitle();

    void PlaySound(std::string_view id);
    void SetNPCLookFocus(SceneObject* focus);
    void ClearNPCLookFocus() { SetNPCLookFocus(nullptr); }
    void SetCanPause(bool v);
    void ResetZezeduvud();
    void DisableObject(SceneObject* which);
    void ActivateNextObjects(bool turnoff);
    void ForceDayTime();
    void ToggleUI(bool on);

private:
    void holdInput();
    void letInputGo();
    void movePlayer();
    void updateSkip(float time);
    void updateVignette(float time);

    Ref<Timeline> timeline;
    Ref<BaseKey> seenKey;
    Ref<SceneObject> playerLockTransform;  // he stands exactly there
    float vignetteTime = 0, vignetteTween = 0;
    bool sustainedBlackandWhite = false;
    bool isSkipping = false;  // what is left of it comes at once, without its sounds
};
