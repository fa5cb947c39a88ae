/*
 * Fades an icon in and out over the screen fade and pulses it by a curve. StartLoading and
 * EndLoading set the wanted state on the shared instance; onFrame moves alpha towards it, and draw
 * switches the icon off once nothing of it is visible.
 */
#include "game/places/loading_icon.h"

#include "engine/ui/image.h"
#include "game/core/screen_fade.h"
#include "game/places/game_scene_manager.h"

COMPONENT(LoadingIcon, Component, FIELDS(sineCurve))
COMPONENT(SceneLoader, Component, FIELDS(sceneName) CALLS(LoadScene))

void LoadingIcon::onCreate() { instance = this; }

void LoadingIcon::onStart() {
    need(*this, icon);
    icon->setEnabled(show);
    icon->colour = iconColor = Colour::white;
}

void LoadingIcon::StartLoading() {
    if (!instance) return;
    instance->show = true;
    instance->alpha = 0;
    instance->sineAlpha = 1;
    instance->sineWave = 0;
    instance->iconColor.a = 0;
    instance->checkColour();
    if (instance->icon) instance->icon->setEnabled(true);
}

void LoadingIcon::EndLoading() {
    if (instance) instance->show = false;
}

void LoadingIcon::setWhite() { iconColor = Colour::white.withAlpha(iconColor.a); }
void LoadingIcon::setBlack() { iconColor = Colour::black.withAlpha(iconColor.a); }

void LoadingIcon::checkColour() {
    if (ScreenFade::instance) fadeColor = ScreenFade::instance->fadeColor;
    // Red alone decides: 0.4 gives a white icon, 0.5 already a black one.
    fadeColor.r < 0.5f ? setWhite() : setBlack();
}

void LoadingIcon::onFrame() {
    if (!icon->isEnabled()) return;
    // The pulse runs only at full alpha, one round in two seconds; during a fade sineAlpha keeps
    // its last value.
    if (alpha >= 1) {
        sineWave += Clock::unscaledFrameTime() * 0.5f;
        if (sineWave >= 1) sineWave -= 1;
        sineAlpha = sineCurve(sineWave);
    }
    // It comes quickly, while the world stands still, and goes slowly once the world moves again.
    constexpr float appearSpeed = 4;
    // From 0 to 1 takes a quarter of a second unscaled, the way back a whole second of game time.
    alpha =
        clamp01(alpha + (show ? Clock::unscaledFrameTime() * appearSpeed : -Clock::frameTime()));
    draw();
}

void LoadingIcon::draw() {
    iconColor.a = alpha * sineAlpha;
    checkColour();
    icon->colour = iconColor;
    if (!show && iconColor.a <= 0) icon->setEnabled(false);
}

void SceneLoader::LoadScene() { GameSceneManager::LoadScene(sceneName, true); }
