#pragma once
#include "engine/engine.h"

class Animator;
class Camera;
class _BOSS;

/// Shows a boss when the player enters his room, through a camera of its own that an animator moves.
/// The fight begins afterwards, or with any button; a `BaseKey` beside it is unlocked then.
class CutSceneCamera : public Component {
public:
    // --- Set by the scene
    Ref<_BOSS> boss;
    Ref<Animator> modelAnim;     // of the boss, whose `startTrigger` begins his part
    Ref<Animator> thisAnimator;  // moves the camera
    std::string startTrigger;
    Ref<Camera> thisCamera;
    Ref<SceneObject> playerSpawnPoint;  // where he stands meanwhile
    std::vector<Ref<SceneObject>> disableOnStartFight;

    float anyKeyWaitBuffer = 0.2f;  // seconds before a button counts

    /// Called by the room that it is in, or by a lock.
    void StartCutscene();

    // --- Told by the clips
    void EndAnimation();
    void StartFight();
    void TriggerAnim(std::string_view name);
    void SetLevelArea(std::string_view name);
    void SendSoundEvent(std::string_view id);
    void ShowUI();
    void HideUI();
    void FadeOut();
    void FadeIn();
    void DisableCamera();

    void onFrame() override;
    void onDisable() override;

private:
    void skip();
    void letPlayerGo();
    bool cutsceneStarted = false;
    bool isFighting = false;
};
