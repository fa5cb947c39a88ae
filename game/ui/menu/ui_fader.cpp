/*
 * Fades an image in over the menus by raising its alpha as timer runs down in real time. FadeOut
 * starts it, onFrame carries it on, and the image stays enabled afterwards.
 */
#include "game/ui/menu/ui_fader.h"

#include "engine/ui/image.h"

COMPONENT(UIFader, Component, FIELDS(fadeColor))

void UIFader::onStart() {
    need(*this, img);
    // A fade may have begun before onStart; resetting the image would hide it.
    if (timer > 0) return;
    img->colour = fadeColor;
    img->setEnabled(false);
}

void UIFader::FadeOut(float time, bool, const Curve*) {
    logInfo("Fade Out: ", time);
    fadeIn = false;
    maxTime = timer = time;
    if (!img) img = object().get<Image>();
    img->setEnabled(true);
    img->colour = fadeColor.withAlpha(0);
}

void UIFader::FadeOutBlack(float time) {
    fadeColor = Colour::black;
    FadeOut(time);
}

bool UIFader::IsFading() const {
    logTrace("IsFading: ", timer);
    return timer > 0;
}

bool UIFader::IsFaded() const { return img->isEnabled(); }

void UIFader::onFrame() {
    if (timer <= 0) return;
    timer -= Clock::unscaledFrameTime();
    // The last frame can take timer below zero, so the share is capped at 1.
    percent = std::min(1 - timer / maxTime, 1.0f);
    img->colour = fadeColor.withAlpha(fadeColor.a * percent);
}
