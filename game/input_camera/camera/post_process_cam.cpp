/*
 * Draws the picture through postProcessMaterial and, in two of the derived effects, drives its
 * power from onFrame. The flash runs down a timer and ends by itself, while the glitch grows and
 * stays until StopGlitch clears inUse.
 */
#include "game/input_camera/camera/post_process_cam.h"

#include "game/core/game_config.h"

COMPONENT(PostProcessCam, ImageEffect, FIELDS(postProcessMaterial))
COMPONENT(PostProcessCam_Stencil, PostProcessCam)
COMPONENT(PostProcessCam_Explode, PostProcessCam, FIELDS(falloff))
COMPONENT(PostProcessCam_Glitch, PostProcessCam, CALLS(StartGlitch, StopGlitch))

void PostProcessCam::draw(Camera&, const Texture& from, const Texture& to) {
    drawThrough(postProcessMaterial, from, to);
}

// --- PostProcessCam_Explode

void PostProcessCam_Explode::onEnable() {
    instance = this;
    inUse = false;
}

void PostProcessCam_Explode::Explode(float t) {
    if (!instance || !GameConfig::CanFlashFullscreen()) return;
    logInfo("START ANIME EXPLODE: ", t);
    // Both start equal, so onFrame reads the curve from 1 down to 0: with t = 2, half a second in,
    // at 1.5 / 2 = 0.75.
    instance->timer = instance->maxTime = t;
}

void PostProcessCam_Explode::onFrame() {
    countDown(timer, Clock::unscaledFrameTime());
    inUse = timer > 0;
    if (inUse) setPower(falloff(timer / maxTime));
}

// --- PostProcessCam_Glitch

void PostProcessCam_Glitch::onEnable() {
    instance = this;
    inUse = false;
}

void PostProcessCam_Glitch::StartGlitch() {
    inUse = true;
    tween = 0;
}

void PostProcessCam_Glitch::onFrame() {
    constexpr float growth = 2, strongest = 0.5f;
    if (!inUse) return;
    // Reaches 1 after half a second, so the power levels off at 0.5.
    tween = std::min(tween + growth * Clock::unscaledFrameTime(), 1.0f);
    setPower(tween * strongest);
}
