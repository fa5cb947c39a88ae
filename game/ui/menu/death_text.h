#pragma once
#include "engine/engine.h"

class Camera;
class UIPrompt;
class VirtualCamera;

/// What the player sees when he has died: the camera closes in, words appear, the picture goes
/// black. Then he comes back at the last door, or is asked first, where the level has a
/// RespawnPrompter. Stands in the player's scene, which is loaded anew for his next life.
class DeathText : public Component {
public:
    // Set by the scene.
    float shakeIntensity = 0;
    float cameraFov = 6;       // while the words are there
    float delayDeathTime = 1;  // seconds until they appear
    float textTime = 3;        // and until it gets black
    Ref<SceneObject> textObj;
    Ref<SceneObject> uiObject;  // makes room for them
    Ref<UIPrompt> retryPrompt;
    Ref<Camera> renderCam;  // switched on with the words

    // State
    float timer = 0, restartTimer = 0;
    float blackWaitTimer = 1;
    bool active = false;          // the words have appeared
    bool restarted = false;       // black
    bool fullyRestarted = false;  // on the way back, or asked

    // The answers to the prompt; followed a second later.
    void PromptClicked_Yes();
    void PromptClicked_No();

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;

private:
    void closeIn();
    void showText();
    void updateText();
    void goBlack();
    void updateBlack();
    void comeBack();

    Ref<VirtualCamera> theCamera;
    float startFov = -1;
    float scale = 1;
    float yesClicked = 0, noClicked = 0;
};

/// Death in this level leads to a question: try it again from a door of this level, or leave. Holds
/// from when the player has come near until the level closes.
class RespawnPrompter : public Component {
public:
    static inline Ref<RespawnPrompter> instance;

    // Set by the scene.
    std::string thisDoorId;
    std::string returnSceneId, returnDoorId;

    static bool RespawnPromptScene() { return bool(instance); }
    void Retry();
    void Leave();

    void onStep() override;
};
