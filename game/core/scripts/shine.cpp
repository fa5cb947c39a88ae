/*
 * Moves a shine offset over the drawables below the object, run after run, with a delay before
 * each. onStart gathers the drawables once, so those added later stay untouched.
 */
#include "game/core/scripts/shine.h"

#include "engine/core/living.h"

COMPONENT(Shine, Component, FIELDS(shineTime, shineDelay, minValue, maxValue, invert) CALLS(Stop))

void Shine::onStart() {
    for (Drawable* one : object().getAllInChildren<Drawable>()) renderers.push_back(one);
    apply(sweep(), _Cracked);
}

void Shine::onFrame() {
    if (timerDelay <= shineDelay) {
        timerDelay += Clock::frameTime();
        return;
    }
    if (timerShine < 1) {
        const float passed = Clock::frameTime() / shineTime;
        timerShine += passed;
        cumulativeTimer += passed;
        // After Stop the timer stays at 1 or more, which ends the runs and leaves the light at its
        // end.
        if (timerShine >= 1 && !stopped) timerShine = timerDelay = 0;
    }
    if (maxValue >= minValue)
        apply(sweep(), 0);
    else
        apply(1 - cumulativeTimer, _Cracked);
}

float Shine::sweep() const {
    const float value = minValue + (maxValue - minValue) * timerShine;
    // With limits of 0 and 1, a quarter of a run gives 0.75, or 0.25 when inverted.
    return invert ? value : 1 - value;
}

void Shine::apply(float offset, float cracked) {
    static const ValueName shineOffset = "_ShineOffset", sourcePoint = "_SourcePoint",
                           crackedName = "_Cracked";
    for (Drawable& one : living(renderers)) {
        one.properties.set(shineOffset, offset);
        one.properties.set(sourcePoint, object().position());
        // Zero writes nothing, so a value set earlier stays.
        if (cracked > 0) one.properties.set(crackedName, cracked);
    }
}
