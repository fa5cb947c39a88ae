#pragma once
#include "engine/engine.h"

class CameraFocusObjectLimited;

/// How strongly the camera of an arena follows the lord of doors, and how much of the arena it shows.
class LodCamera : public Component {
public:
    // --- Set by the scene
    Ref<CameraFocusObjectLimited> cam;  // none: the one on this object
    Curve curve;                        // of both changes
    float baseFov = 7;                  // the arena's field of view

    /// Within so many seconds; 0: at once.
    void SetCameraTrackingPower(float power, float time);
    /// For his laser.
    void ZoomOut();
    void ResetZoom();

    void onStart() override;
    void onFrame() override;

private:
    void zoomTo(float fov);

    float targetTrackingPower = 0, lerpStart = 0;
    float lerpTime = 1;  // seconds
    float tween = 1;
    float zoomFov = 7, startFov = 7;
    float zoomTween = 1;
};

/// The lord of doors is heard from here: it trails behind him, and outlasts him.
class LodSounds : public Component {
public:
    Ref<SceneObject> mainLod;
    Ref<SceneObject> rollerLod;  // him, while he rolls

    void PlaySound(std::string_view id);

    void onFrame() override;
};
