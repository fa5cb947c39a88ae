#pragma once
#include "engine/engine.h"

class Camera;

/// A camera in a level that takes over from the game's behind a fade, to show something.
class SwitchCamera : public Component {
public:
    bool disableInput = false;  // the player waits meanwhile

    /// After `wait` seconds and a fade out of `fadeTime`.
    void GainFocus(float fadeTime, float wait);
    void LoseFocus(float fadeTime, float wait);

    void onCreate() override;
    void onFrame() override;
    void onDisable() override;

private:
    void change(bool gain, float fadeTime, float wait);
    void fadeOut();
    void setState(bool on);
    Ref<Camera> cameraObject;
    bool willGainFocus = false;
    bool fading = false;      // a change is due
    bool hasPicture = false;  // the game's own camera waits
    float waitTimer = 0, fadeTimer = 0;
};

/// Circles somebody as the right stick says.
class CamThirdPerson : public Component {
public:
    Ref<SceneObject> trackTransform;
    Ref<SceneObject> lockedOnTransform;  // both are in view then
    float speed = 1;                     // degrees a second
    bool flipY = false;
    float followSpeed = 5;  // share of the way a second
    float followDist = 30;
    float heightOffset = 1;

    void onLateFrame() override;
};

/// For whoever builds a level; never seen in the game.
class SceneCamera : public Component {
public:
    void onCreate() override { object().setOn(false); }
};
