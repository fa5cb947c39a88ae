#pragma once
#include "engine/engine.h"

class BoxCollider;
class Camera;
class VirtualCamera;

/// Owns the field of view of the game's camera: what the room wants, pulses that narrow it and go
/// back, and a shake of the lens. Pulses run in real time.
class FovZoom : public Component {
public:
    static inline Ref<FovZoom> instance;

    float baseFov = 7;         // the room's
    float currentBaseFov = 7;  // where it goes back to

    void SetBaseFov(float newFov);
    void SetCurrentBaseZoom(float cbz) { currentBaseFov = cbz; }
    /// Narrower by the share `f` at once, then back within `t` seconds. Whoever repeats it every
    /// frame holds it there.
    void Zoom(float f, float t, const Curve& tweenCurve = {});
    /// Doesn't disturb a pulse that runs.
    void ZoomTemp(float f, float t);
    /// The last pulse once more.
    void ResetZoom() { timer = -1; }
    float GetFov() const { return fovZoom; }
    /// `power` in degrees; below 0 `finalPower` means that it stays as strong. A weaker one doesn't
    /// disturb the one that runs.
    void Shake(float power, int numFrames, float finalPower);

    void onCreate() override { instance = this; }
    void onStep() override;
    void onFrame() override;

private:
    void findCamera();
    Ref<VirtualCamera> theCamera;
    float fovZoom = 7;
    float timer = 0, maxTime = 0;  // -1: starts with the next frame
    Curve zoomCurve;
    float shake = 0, shakeDamp = 0;
    int shakeFrames = 0;  // steps
};

/// Another field of view while the player stands in its box.
class CameraZoomArea : public Component {
public:
    Curve tweenCurve;
    float transitionTime = 1;  // seconds
    float zoomFov = 7;

    void onEnable() override;
    void onStep() override;
    void onFrame() override;
    void onTriggerStay(Collider& other) override;

private:
    void apply() const;
    float tween = 0;
    bool initialized = false;
    int enterCount = 0;  // steps since he was here last
};

/// Gives the camera on its object the field of view of another one.
class CameraCopyFov : public Component {
public:
    Ref<Camera> mainCam;

    void onStart() override;
    void onLateFrame() override;

private:
    Ref<Camera> thisCam;
};
