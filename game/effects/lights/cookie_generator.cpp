/*
 * Draws the base texture through a material into a texture of its own, which the light uses as its
 * cookie. Frames set the material's values, and the drawing follows when the main camera begins.
 */
#include "game/effects/lights/cookie_generator.h"

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/screen_effects.h"

COMPONENT(CookieGenerator, Component,
          FIELDS(cookieGenMaterial, baseTexture, size, sinSpeed, cutoff, xScroll) CALLS(SetCutoff))

void CookieGenerator::onStart() {
    targetTexture = Texture::makeTarget(size, size);
    targetTexture.setRepeating(true);
    if (auto* light = object().get<Light>()) light->cookie = targetTexture;
}

void CookieGenerator::onFrame() {
    sinTime += Clock::frameTime() * sinSpeed;
    // sinSpeed is also the height of the wave: 2 swings between -2 and 2.
    cookieGenMaterial.set("_SineValue", sinSpeed * std::sin(sinTime));
    cookieGenMaterial.set("_XScroll", xScroll);
    if (cutoff > -1) cookieGenMaterial.set("_Cutoff", cutoff);
}

void CookieGenerator::onCameraBegin(Camera& camera) {
    // Other cameras don't draw it again.
    if (&camera == Camera::main()) drawThrough(cookieGenMaterial, baseTexture, targetTexture);
}
