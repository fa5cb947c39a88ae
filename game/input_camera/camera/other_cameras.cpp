/*
 * Holds two independent cameras and one that switches itself off. `SwitchCamera` takes a request
 * through a wait and a fade out to `setState`, the one place that swaps the cameras, holds or
 * frees the player's input and fades in again. `onFrame` drives this, so a request with a wait or
 * a fade needs the component to keep running. `CamThirdPerson` first follows its target in the
 * late frame and then circles it by the stick.
 */
#include "game/input_camera/camera/other_cameras.h"

#include "engine/render/camera.h"
#include "game/actors/player_global.h"
#include "game/core/screen_fade.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(SwitchCamera, Component, FIELDS(disableInput))
COMPONENT(CamThirdPerson, Component,
          FIELDS(trackTransform, lockedOnTransform, speed, flipY, followSpeed, followDist,
                 heightOffset))
COMPONENT(SceneCamera, Component)

// --- SwitchCamera

void SwitchCamera::onCreate() {
    need(*this, cameraObject);
    cameraObject->object().setOn(false);  // before a player starts, who would take it for his own
}

void SwitchCamera::GainFocus(float fadeTime, float wait) {
    logInfo("GAIN FOCUS");
    // Ignored while it has the picture or is on its way to it.
    if (willGainFocus) return;
    change(true, fadeTime, wait);
    // Without wait and fade the switch happens within this call; `LoseFocus` leaves it to the next
    // `onFrame`.
    if (wait <= 0 && fadeTime <= 0) setState(true);
}

void SwitchCamera::LoseFocus(float fadeTime, float wait) {
    logInfo("LOSE FOCUS");
    // Also turns round a gain that is still waiting or fading, which then ends with the game's
    // camera on.
    if (willGainFocus) change(false, fadeTime, wait);
}

void SwitchCamera::change(bool gain, float fadeTime, float wait) {
    willGainFocus = gain;
    fading = true;
    waitTimer = wait;
    fadeTimer = fadeTime;
    if (wait <= 0) fadeOut();
}

void SwitchCamera::fadeOut() {
    if (fadeTimer > 0 && ScreenFade::instance) ScreenFade::instance->FadeOut(fadeTimer, false);
}

void SwitchCamera::onFrame() {
    if (waitTimer > 0) {
        if (!countDown(waitTimer, Clock::frameTime())) return;
        fadeOut();
        // The fade has only just been started; the next frame begins to ask whether it is over.
        // Without a fade the change follows in this frame.
        if (fadeTimer > 0) return;
    }
    const bool isFading = ScreenFade::instance && ScreenFade::instance->IsFading();
    // A due change waits until the fade has ended, so the swap isn't seen. Without a `ScreenFade`
    // it comes straight away.
    if (fading && !isFading) setState(willGainFocus);
}

/// Who vanishes while he has the picture, or darkens it, gives it back.
void SwitchCamera::onDisable() {
    if (hasPicture || fading) setState(false);
}

void SwitchCamera::setState(bool on) {
    constexpr float fadeInTime = 0.4f;
    fading = false;
    // Sets the wish as well, so that after a forced end by `onDisable` a later `GainFocus` isn't
    // ignored.
    hasPicture = willGainFocus = on;
    cameraObject->object().setOn(on);
    if (const Ref<CameraMovementControl>& rig = CameraMovementControl::instance)
        on ? rig->DisableMainCamera() : rig->EnableMainCamera(true);
    if (disableInput && PlayerGlobal::instance)
        on ? PlayerGlobal::instance->PauseInput_Cutscene(*this)
           : PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
    if (ScreenFade::instance) ScreenFade::instance->FadeIn(fadeInTime, false);
}

// --- CamThirdPerson

void CamThirdPerson::onLateFrame() {
    if (!trackTransform) return;
    SceneObject& camera = object();
    const Vec3 middle = trackTransform->position();
    Vec3 target = middle + axis::up * heightOffset;
    if (lockedOnTransform) target = (target + lockedOnTransform->position()) * 0.5f;
    // Keeps the side on which the camera already is, so what the stick has turned lasts into the
    // next frame. Right on the target there is no side, and `forward` stands in.
    Vec3 away = unit(camera.position() - target);
    if (away == Vec3(0)) away = axis::forward;
    const Vec3 place =
        blend(camera.position(), target + away * followDist, Clock::frameTime() * followSpeed);
    camera.setPose(place, lookAlong(target - place));

    const Vec3 turn = Buttons::Axis3(true) * speed * Clock::frameTime();
    const auto circle = [&](Vec3 about, float angle) {
        const Quat by = turnAbout(about, angle);
        // Moves and turns the camera by the same rotation, so the followed object keeps its place
        // in the picture.
        camera.setPose(middle + by * (camera.position() - middle), by * camera.rotation());
    };
    circle(axis::up, turn.x);
    // Comes second because `right()` must be the one after the turn about the vertical.
    circle(camera.right(), flipY ? -turn.z : turn.z);
}
