/*
 * Moves the strength and the field of view of the arena's camera gradually to new values, and
 * keeps a sound source near the lord of doors. Calls only set a start, a goal and a tween at 0;
 * onFrame() does the moving until the tween reaches 1, separately for both.
 */
#include "game/bosses/lord_of_doors/lord_camera.h"

#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/camera/fov_zoom.h"

COMPONENT(LodCamera, Component, FIELDS(cam, curve, baseFov) CALLS(ZoomOut, ResetZoom))
COMPONENT(LodSounds, Component, FIELDS(mainLod, rollerLod) CALLS(PlaySound))

void LodCamera::onStart() {
    if (!cam) cam = object().get<CameraFocusObjectLimited>();
    need(*this, cam);
    zoomFov = startFov = baseFov;
}

void LodCamera::SetCameraTrackingPower(float power, float time) {
    if (!cam) return;  // it hasn't started
    lerpStart = cam->strength;
    targetTrackingPower = power;
    lerpTime = time;
    logInfo("SET CAM STR: ", power, " from: ", lerpStart);
    tween = 0;
    if (time > 0) return;
    // Marks the change as done, so onFrame() never divides by a time of 0.
    tween = 1;
    cam->strength = power;
}

void LodCamera::ZoomOut() {
    constexpr float wide = 9.5f;
    logInfo("ZOOM OUT");
    // Makes the zoom start from the arena's own view, whatever zoom came before.
    zoomFov = baseFov;
    zoomTo(wide);
}

void LodCamera::ResetZoom() {
    logInfo("ZOOM RESET");
    zoomTo(baseFov);
}

void LodCamera::zoomTo(float fov) {
    startFov = std::exchange(zoomFov, fov);
    zoomTween = 0;
}

void LodCamera::onFrame() {
    const float time = Clock::frameTime();
    if (zoomTween < 1) {
        zoomTween += time;
        if (FovZoom::instance)
            FovZoom::instance->SetCurrentBaseZoom(blend(startFov, zoomFov, curve(zoomTween)));
    }
    if (tween >= 1) return;
    tween += time / lerpTime;
    cam->strength = blend(lerpStart, targetTrackingPower, curve(tween));
}

void LodSounds::PlaySound(std::string_view id) { SoundEngine::Event(id, &object()); }

void LodSounds::onFrame() {
    constexpr float trailing = 0.5f;  // of the way a frame
    const Ref<SceneObject>& lord = rollerLod && rollerLod->isOn() ? rollerLod : mainLod;
    // If neither is left it stays where it is, so later sounds still have a place.
    if (lord) object().setPosition(blend(object().position(), lord->position(), trailing));
}
