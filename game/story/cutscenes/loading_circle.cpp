/*
 * Shows progress on a ring that empties by itself, so SetPercent has to be called again in each
 * frame in which the progress should hold.
 */
#include "game/story/cutscenes/loading_circle.h"

#include "engine/ui/image.h"

COMPONENT(LoadingCircle, Component, FIELDS(ring, textObject))

void LoadingCircle::onStart() { need(*this, ring, textObject); }

void LoadingCircle::onCreate() {
    instance = this;
    SetPercent(0);
}

void LoadingCircle::SetPercent(float p) {
    if (!instance) return;
    instance->updatedThisFrame = true;
    instance->show(std::min(p, 1.0f));
}

void LoadingCircle::show(float progress) {
    percent = progress;
    ring->amount = progress;
    textObject->setOn(progress > 0);
}

/// Who lets go sees it run back.
void LoadingCircle::onFrame() {
    constexpr float fallsPerSecond = 5;
    // Takes the mark and clears it in one go; without a new one, a full ring empties in 0.2
    // seconds.
    if (!std::exchange(updatedThisFrame, false) && percent > 0)
        show(std::max(percent - fallsPerSecond * Clock::frameTime(), 0.0f));
}
