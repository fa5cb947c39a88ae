/*
 * Drives one alpha for the title's texts and the images behind them, through delay, fade-in, stay
 * and fade-out. onFrame() counts the delay down, then asks hidesPrompt() whether the title covers
 * a visible prompt and lets makeWay() or fade() change the alpha, which show() writes to the
 * screen. Through the static lastShown, isWriting() tells other code whether a title is up.
 */
#include "game/places/area_name.h"

#include "engine/core/living.h"
#include "engine/render/screen.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/base_key.h"
#include "game/core/dialogue_manager.h"
#include "game/core/ui_control.h"
#include "game/ui/hud/button_prompt.h"
#include "game/ui/hud/ui_canvas.h"

COMPONENT(AreaName, Component, FIELDS(delay, fadeInTime, sustainTime, fadeOutTime, key))

bool AreaName::isWriting() {
    return lastShown && lastShown->isActive() && !lastShown->makesWay &&
           (!lastShown->done || lastShown->alpha > 0);
}

// Skips what is left of the fade-in and the stay, and fades from the present alpha: from 0.5 with
// a fadeTime of 2 it takes one second.
void AreaName::ForceStop(float fadeTime) {
    delay = sustainTime = 0;
    done = true;
    fadeOutTime = fadeTime;
    if (lastShown == this) lastShown = nullptr;
}

void AreaName::onStart() {
    for (Text* text : object().getAllInChildren<Text>()) texts.push_back(text);
    for (Image* image : object().getAllInChildren<Image>())
        grounds.push_back({image, image->colour.a});
    show();
}

void AreaName::onFrame() {
    if (UI_Canvas::IsUIHiddenDebug()) return;
    if (UI_Control::instance && UI_Control::instance->IsHiddenDebug()) return;
    if (key && key->IsLocked()) return;
    if (!std::exchange(loaded, true)) {  // a long first frame takes nothing off the title
        lastShown = this;
        return;
    }
    const float time = Clock::unscaledFrameTime();
    if (delay > 0) {
        countDown(delay, time);
        return;
    }
    makesWay = hidesPrompt();
    makesWay ? makeWay(time) : fade(time);
    show();
}

bool AreaName::hidesPrompt() const {
    constexpr float margin = 0.02f;  // of the picture's height
    if (texts.empty() || !texts.front() || (done && alpha == 0)) return false;
    const Text& title = *texts.front();
    // Half the title's size plus 2% of the screen's height, so 20 pixels more on each side at a
    // height of 1000. A prompt is hidden only if the two boxes overlap on both axes.
    const Vec2 half = title.measured() * Vec2(title.object().worldScale()) / 2.0f +
                      Vec2(margin * float(screen::height()));
    const auto isHidden = [&](const ButtonPrompt* prompt) {
        const Vec2 away = glm::abs(prompt->object().position() - title.object().position());
        const Vec2 reach = half + prompt->sizeOnScreen() / 2.0f;
        return prompt->isVisible && away.x < reach.x && away.y < reach.y;
    };
    return std::ranges::any_of(world().all<ButtonPrompt>(), isHidden);
}

void AreaName::makeWay(float time) {
    constexpr float timeToGo = 0.3f;
    // A title that was fully there loses the rest of its stay and won't return; one still fading
    // in rises again through fade() once no prompt is covered.
    if (done) sustainTime = 0;
    alpha = std::max(alpha - time / timeToGo, 0.0f);
}

void AreaName::fade(float time) {
    if (!done) {
        alpha = fadeInTime > 0 ? std::min(alpha + time / fadeInTime, 1.0f) : 1;
        done = alpha == 1;
    } else if (sustainTime > 0) {
        countDown(sustainTime, time);
    } else {
        alpha = fadeOutTime > 0 ? std::max(alpha - time / fadeOutTime, 0.0f) : 0;
    }
}

void AreaName::show() {
    for (Text& text : living(texts)) {
        if (DialogueManager::instance) text.font = DialogueManager::GetCurrentAreaNameFont();
        text.colour.a = alpha;
    }
    // An image with an alpha of 0.6 of its own is at 0.3 when the title is half there.
    for (const Ground& ground : grounds)
        if (ground.image) ground.image->colour.a = ground.alpha * alpha;
}
