/*
 * Draws health as two scaled strips: bar takes a new value at once, while changeBar waits and then
 * shrinks towards it. SetPercent sets the values; onFrame moves the second one and draws both.
 */
#include "game/ui/hud/ui_boss_health_bar.h"

#include "engine/core/living.h"

COMPONENT(UIBossHealthBar, Component, FIELDS(bar, changeBar, margin, hitPauseTime, reductionSpeed))

void UIBossHealthBar::onCreate() {
    instance = this;
    object().setOn(false);
}

void UIBossHealthBar::setActive(bool value) {
    active = value;
    for (SceneObject& strip : living({bar, changeBar})) strip.setOn(value);
}

void UIBossHealthBar::SetPercent(float percent) {
    constexpr float caughtUp = 0.001f;
    // Has to come before currentPercent changes. Only a strip that has caught up starts a new
    // pause, so more hits in the meantime don't hold it up. By the defaults, a hit from 1 to 0.8
    // waits 0.5 s and then shrinks for 0.2 / 0.5 = 0.4 s.
    if (oldPercent <= currentPercent + caughtUp) {
        oldPercent = currentPercent;
        waitTimer = hitPauseTime;
    }
    currentPercent = std::max(percent, 0.0f);
    // When health rises, the second strip is lifted along with the first.
    oldPercent = std::max(oldPercent, currentPercent);
}

void UIBossHealthBar::onFrame() {
    if (!active) return;
    const float time = Clock::frameTime();
    if (waitTimer > 0)
        countDown(waitTimer, time);
    else
        oldPercent = std::max(oldPercent - time * reductionSpeed, currentPercent);
    const auto stretch = [this](const Ref<SceneObject>& strip, float percent) {
        if (strip) strip->setLocalScale({std::max(percent - margin.x, 0.0f), 1 - margin.y, 1});
    };
    stretch(bar, currentPercent);
    stretch(changeBar, oldPercent);
}
