/*
 * Plays logos in a row: Play shows the first, then each frame advances one timer that drives
 * colour, scale and the change to the next logo.
 */
#include "game/platform/setup_logo_display.h"

#include "engine/ui/canvas.h"

COMPONENT(SetupLogoDisplay, Component, FIELDS(logos, fadeTime, maxAddScale, alphaCurve, fadeColor))

void SetupLogoDisplay::Play() {
    if (std::exchange(started, true)) return;
    fadeColor.a = 0;
    for (const Ref<CanvasElement>& logo : logos) logo->colour = Colour::clear;
    // With no logos it is done at once, which keeps onFrame from indexing an empty list.
    if (logos.empty())
        finished = true;
    else
        logos.front()->object().setOn(true);
}

void SetupLogoDisplay::onFrame() {
    constexpr float longestFrame = 0.1f;
    constexpr int mostHitches = 10;
    if (!started || finished) return;
    // A hitch takes nothing from a logo; a machine that is always slow gets past it all the same.
    hitches = Clock::frameTime() > longestFrame ? hitches + 1 : 0;
    // Ten slow frames in a row are skipped; the eleventh counts in full.
    if (hitches > 0 && hitches <= mostHitches) return;

    CanvasElement& logo = *logos[std::size_t(index)];
    // With a fadeTime of 4, a frame of 0.02 seconds adds 0.005, so a logo takes about 200 frames.
    timer += Clock::frameTime() / fadeTime;
    fadeColor.a = alphaCurve(timer);
    logo.colour = fadeColor;
    logo.object().setLocalScale(Vec3(1 + maxAddScale * timer));
    if (timer >= 1) showNext();
}

void SetupLogoDisplay::showNext() {
    timer = 0;
    logos[std::size_t(index)]->object().setOn(false);
    ++index;
    if (index < int(logos.size())) return logos[std::size_t(index)]->object().setOn(true);
    finished = true;
    object().setOn(false);
}
