/*
 * Runs full-screen fades by a timer that counts down while onFrame turns it into an opacity for
 * the images. FadeIn and FadeOut set direction, curve and timer and let show enable one image; the
 * end of a fade in disables them all, while a finished fade out leaves the screen covered. The
 * stored colour and the lock are static, so they outlast a single fader.
 */
#include "game/core/screen_fade.h"

#include "engine/core/living.h"
#include "engine/ui/image.h"
#include "game/core/game_config.h"
#include "game/core/touch_control_config.h"

COMPONENT(ScreenFade, Component, FIELDS(underUI, img))

void ScreenFade::onCreate() {
    const Ref<ScreenFade> last = std::exchange(instance, this);
    // A waiting fader hands over its running fade, which takes precedence over a stored colour.
    if (last && last->waitsForTheNext) return takeOver(*last);
    if (storedFadeColor.a <= 0) return;
    // A new fader starts covered in the colour that was carried over.
    fadeColor = storedFadeColor;
    show(true);
    draw(1);
}

void ScreenFade::StayForTheNext() {
    waitsForTheNext = true;
    SceneObject& canvas = object().parent() ? *object().parent() : object();
    canvas.setParent(nullptr);
    canvas.keepAcrossLoads();
}

void ScreenFade::takeOver(const ScreenFade& last) {
    fadeColor = last.fadeColor;
    timer = last.timer;
    maxTime = last.maxTime;
    fadeIn = last.fadeIn;
    isUnseen = last.isUnseen;
    if (last.IsFaded()) {
        show(true);
        img->colour = last.img->colour;
    }
    // StayForTheNext made the canvas, or a fader without a parent, a root of its own, so this
    // removes the old fader together with its canvas.
    last.object().root().destroy();
}

void ScreenFade::onStart() {
    if (storedFadeColor.a > 0) fadeColor = storedFadeColor;
    if (!img) img = object().get<Image>();
    if (isInitialised) FadeIn(0.5f, true);
    logInfo("Start() Fader :  ", fadeColor);
    firstFrame = 2;
    object().keepAcrossLoads();
}

void ScreenFade::FadeIn(float time, bool overUi, const Curve& curve) {
    constexpr float holdTime = 0.04f;  // the full colour stands so long before it clears
    logInfo("Fade In: ", time, " Color: ", fadeColor);
    // Asked before show and draw, whose result would count as cover. Clearing a screen that is
    // already white is no flash; throwing white over an open view is.
    const bool isFlash = !covers() && fadeColor.withAlpha(1) != Colour::black;
    isUnseen = isFlash && !GameConfig::CanFlashFullscreen();  // takes its time all the same
    useCurve = curve;
    maxTime = time > 0 ? time : 0.1f;
    fadeIn = true;
    // With a time of 0.5 the timer starts at 0.54, and onFrame caps 0.54 / 0.5 at 1 until the
    // extra 0.04 seconds have run out.
    timer = maxTime + holdTime;
    show(overUi);
    draw(useCurve(1));
}

void ScreenFade::FadeOut(float time, bool overUi, const Curve& curve) {
    // A locked fader still takes a FadeIn, whose end releases the lock.
    if (fadeLocked) return;
    logInfo("Fade Out: ", time);
    isUnseen = false;
    useCurve = curve;
    fadeIn = false;
    maxTime = timer = time;
    show(overUi);
}

void ScreenFade::FadeOutBlack(float time) {
    SetColor(Colour::black, false);
    FadeOut(time, true);
}

void ScreenFade::SetColor(Colour colour, bool isAdditive) {
    if (fadeLocked) return logInfo("Fade Locked");
    fadeColor = colour;
    additive = isAdditive;
}

void ScreenFade::Flash(Colour colour, float time) {
    if (!instance) return;
    instance->SetColor(colour, false);
    instance->FadeIn(time, true);
}

void ScreenFade::SetOverrideFade(bool value) {
    logInfo("Fade override: ", value);
    overrideFade = value;
}

bool ScreenFade::IsFaded() const { return img && img->isEnabled(); }
bool ScreenFade::IsFaderVisible() const { return IsFaded() && img->colour.a > 0; }

/// Below the interface, too.
bool ScreenFade::covers() const {
    for (const Image& image : living(images()))
        if (image.isEnabled() && image.colour.a > 0) return true;
    return false;
}

void ScreenFade::onFrame() {
    if (timer <= 0) return;
    // After onStart the first two frames of a fade are drawn but not counted, so a long frame
    // there doesn't shorten it.
    if (firstFrame > 0)
        --firstFrame;
    else if (TouchControlConfig::isInitialized)
        timer -= Clock::frameTime();

    const float left = maxTime > 0 ? timer / maxTime : 0;
    // A fade out of 2 seconds with 0.5 left gives 1 - 0.25 = 0.75, which the curve then shapes.
    percent = std::min(fadeIn ? left : 1 - left, 1.0f);
    draw(useCurve(percent));
    if (timer <= 0 && fadeIn) finishFadeIn();
}

void ScreenFade::show(bool overUi) {
    if (overUi && !img) img = object().get<Image>();
    const Ref<Image>& below = underDisplay ? underDisplay : underUI;
    const Ref<Image>& chosen = overUi ? img : below;
    if (!chosen || chosen->isEnabled()) return;
    // It is drawn before the fade goes on, at first white.
    if (timer > 0) chosen->colour = fadeColor.withAlpha(0);
    chosen->setEnabled(true);
}

void ScreenFade::draw(float opacity) {
    const float alpha = isUnseen ? 0 : fadeColor.a * opacity;
    for (Image& image : living(images())) image.colour = fadeColor.withAlpha(alpha);
}

void ScreenFade::finishFadeIn() {
    for (Image& image : living(images())) image.setEnabled(false);
    fadeLocked = false;
    storedFadeColor = {};
}
