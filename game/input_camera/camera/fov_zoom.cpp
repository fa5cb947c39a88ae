/*
 * Puts together the camera's field of view in every frame: a base value, a pulse that blends back
 * to it, and a random shake on top. Zoom areas move `currentBaseFov` between the room's value and
 * their own, and a running pulse heads for whatever that is at the moment. Shake length and
 * presence in an area are counted in steps, while the blending runs in frames.
 */
#include "game/input_camera/camera/fov_zoom.h"

#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/virtual_camera.h"
#include "game/actors/player_global.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(FovZoom, Component)
COMPONENT(CameraZoomArea, Component, FIELDS(tweenCurve, transitionTime, zoomFov))
COMPONENT(CameraCopyFov, Component, FIELDS(mainCam))

// --- FovZoom

void FovZoom::findCamera() {
    const Ref<CameraMovementControl>& rig = CameraMovementControl::instance;
    // Tried again every frame until the rig and its camera exist; after that `baseFov` is no
    // longer read from the camera.
    if (theCamera || !rig) return;
    theCamera = rig->object().getInChildren<VirtualCamera>(true);
    if (theCamera) baseFov = theCamera->fieldOfView;
}

void FovZoom::SetBaseFov(float newFov) {
    // Has to come first: a camera found later would replace the new `baseFov` with its own value.
    findCamera();
    baseFov = currentBaseFov = newFov;
    if (theCamera) theCamera->fieldOfView = newFov;
}

void FovZoom::Zoom(float f, float t, const Curve& tweenCurve) {
    maxTime = t;
    timer = -1;
    zoomCurve = tweenCurve;
    // An `f` of 0.2 narrows a base of 7 to 5.6; a negative one widens it.
    fovZoom = (1 - f) * currentBaseFov;
    if (theCamera) theCamera->fieldOfView = fovZoom;
}

void FovZoom::ZoomTemp(float f, float t) {
    // A pulse that was set but hasn't advanced yet, with `timer` at -1 or 0, doesn't count as
    // running and is replaced.
    const bool isRunning = timer > 0 && timer < maxTime;
    if (!isRunning) Zoom(f, t);
}

void FovZoom::Shake(float power, int numFrames, float finalPower) {
    if (power < shake || numFrames <= 0) return;
    shake = power;
    shakeFrames = numFrames;
    // From 2 to 0.5 in 10 steps is -0.15 a step.
    shakeDamp = finalPower >= 0 ? (finalPower - power) / float(numFrames) : 0;
}

void FovZoom::onStep() {
    if (shakeFrames <= 0) return;
    shake += shakeDamp;
    // Back to 0, or `Shake` would go on refusing weaker ones after the end.
    if (--shakeFrames == 0) shake = 0;
}

void FovZoom::onFrame() {
    findCamera();
    if (!theCamera) return;
    float fov = currentBaseFov;
    if (timer < maxTime) {
        // The first frame only moves -1 to 0, so the pulse is seen at its full strength before it
        // fades.
        timer = timer < 0 ? 0 : std::min(timer + Clock::unscaledFrameTime(), maxTime);
        const float share = maxTime > 0 ? timer / maxTime : 1;
        fov = blend(fovZoom, currentBaseFov, zoomCurve(share));
    }
    const bool standsStill = Clock::timeScale() <= 0;  // as every shake in a pause
    theCamera->fieldOfView = fov - (standsStill ? 0 : shake * chance().value());
}

// --- CameraZoomArea

void CameraZoomArea::apply() const {
    FovZoom* zoom = FovZoom::instance.get();
    // Blends from `baseFov`, not from the current value, so calling it every frame doesn't add up.
    if (zoom) zoom->SetCurrentBaseZoom(blend(zoom->baseFov, zoomFov, tweenCurve(tween)));
}

void CameraZoomArea::onEnable() {
    if (enterCount > 0) apply();
}

void CameraZoomArea::onTriggerStay(Collider& other) {
    constexpr int most = 2;
    // With a limit of 2 the count survives one step without a report from the trigger; two such
    // steps empty it.
    if (other.object().tag == "Player") enterCount = std::min(enterCount + 1, most);
}

void CameraZoomArea::onStep() { enterCount = std::max(enterCount - 1, 0); }

void CameraZoomArea::onFrame() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!initialized && player) {
        initialized = true;
        const BoxCollider* box = object().get<BoxCollider>();
        if (box && box->bounds().contains(player->object().position())) {
            // Who starts inside gets the area's view at once, and the count bridges the time until
            // the trigger reports him.
            enterCount = 2;
            tween = 1;
        }
    }
    // Outside and faded out, an area leaves the shared value to others. The frame in which `tween`
    // reaches 0 still applies it and so restores `baseFov`.
    if (enterCount == 0 && tween <= 0) return;
    const float share = transitionTime > 0 ? Clock::frameTime() / transitionTime : 1;
    tween = clamp01(tween + (enterCount > 0 ? share : -share));
    apply();
}

// --- CameraCopyFov

void CameraCopyFov::onStart() { thisCam = object().get<Camera>(); }

void CameraCopyFov::onLateFrame() {
    if (thisCam && mainCam) thisCam->fieldOfView = mainCam->fieldOfView;
}
