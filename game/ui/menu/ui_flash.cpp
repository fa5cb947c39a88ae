/*
 * Flashes an image and swells a target, both driven by alpha, which doFlash sets to 1 and onFrame
 * runs down in real time.
 */
#include "game/ui/menu/ui_flash.h"

#include "engine/ui/image.h"

COMPONENT(UIFlash, Component,
          FIELDS(flashCurve, target, flashOnTime, maxAlpha, maxScale, img, flashColor, canFlash))

void UIFlash::onStart() {
    if (std::exchange(didInit, true)) return;
    if (!img) img = object().get<Image>();
    if (target) startScale = target->localScale();
}

void UIFlash::clear() {
    alpha = 0;
    if (img) img->colour = Colour::clear;
    // Before onStart the starting scale isn't known yet, so the target is left alone.
    if (target && didInit) target->setLocalScale(startScale);
}

void UIFlash::doFlash() {
    if (!canFlash) return;
    alpha = 1;
    if (img) img->colour = flashColor.withAlpha(1);
}

void UIFlash::onFrame() {
    if (alpha <= 0) return;
    alpha -= Clock::unscaledFrameTime() / flashOnTime;
    if (img) img->colour = flashColor.withAlpha(flashCurve(alpha) * maxAlpha);
    if (!target) return;
    // Reads the curve from its other end: as alpha falls from 1 to 0, this goes from 0 to 1.
    target->setLocalScale(blend(startScale, startScale * maxScale, flashCurve(1 - alpha)));
    logTrace("FlashScale: ", target->localScale().x);
}
