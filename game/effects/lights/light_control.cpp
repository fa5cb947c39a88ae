#include "game/effects/lights/light_control.h"

#include "engine/render/light.h"

COMPONENT(LightControl, Component, CALLS(Dip))

void LightControl::onStart() { mainAmbient = surroundings().ambient; }

void LightControl::DipAmbience(Colour newColor, float t1, float t2) {
    totalTime1 = timer1 = t1;
    totalTime2 = timer2 = t2;
    targetColor = newColor;
}

void LightControl::DipAmbience(float percent, float t1, float t2) {
    DipAmbience(mainAmbient * percent, t1, t2);
}

void LightControl::onFrame() {
    if (timer1 > 0) {
        countDown(timer1, Clock::frameTime());
        surroundings().ambient = blend(targetColor, mainAmbient, timer1 / totalTime1);
    } else if (timer2 > 0) {
        countDown(timer2, Clock::frameTime());
        surroundings().ambient = blend(mainAmbient, targetColor, timer2 / totalTime2);
    }
}
