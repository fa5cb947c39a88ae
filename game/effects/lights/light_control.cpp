/*
 * Runs a passing change of the ambient light in two stages: towards the target while the first
 * timer lasts, then back while the second does. Each frame compares the ambient light with the
 * colour written last, to notice when others have changed it.
 */
#include "game/effects/lights/light_control.h"

#include "engine/render/light.h"

COMPONENT(LightControl, Component, CALLS(Dip))

Colour LightControl::steadyAmbient() {
    const Colour now = surroundings().ambient;
    // If the ambient light differs from `shown`, others have set it since, and that value is the
    // steady one.
    return instance && instance->isDipping() && now == instance->shown ? instance->mainAmbient
                                                                       : now;
}

void LightControl::DipAmbience(Colour newColor, float t1, float t2) {
    // A dip that begins during another keeps `mainAmbient`; the half-dipped light would otherwise
    // become the one to return to.
    if (!isDipping()) shown = mainAmbient = surroundings().ambient;
    totalTime1 = timer1 = t1;
    totalTime2 = timer2 = t2;
    targetColor = newColor;
}

void LightControl::DipAmbience(float percent, float t1, float t2) {
    DipAmbience((isDipping() ? mainAmbient : surroundings().ambient) * percent, t1, t2);
}

void LightControl::onFrame() {
    if (!isDipping()) return;
    Colour& ambient = surroundings().ambient;
    if (ambient != shown) mainAmbient = ambient;  // another room, or night has fallen
    if (timer1 > 0) {
        countDown(timer1, Clock::frameTime());
        // With t1 = 2 and 0.5 seconds left, a quarter of `mainAmbient` remains.
        shown = blend(targetColor, mainAmbient, timer1 / totalTime1);
    } else {
        countDown(timer2, Clock::frameTime());
        shown = blend(mainAmbient, targetColor, timer2 / totalTime2);
    }
    ambient = shown;
}
