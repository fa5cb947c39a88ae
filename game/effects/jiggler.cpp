/*
 * A damped spring drives the object's scale: frames move it, physics steps take its energy away.
 * It starts with a small push of its own.
 */
#include "game/effects/jiggler.h"

COMPONENT(Jiggler, Component, FIELDS(dampening, speedDampening, min) CALLS(Jiggle, AccelJiggle))

void Jiggler::onStart() { speed = 0.125f; }

void Jiggler::ExternalDampening(float value) {
    jiggleAmount *= value;
    speed *= value;
}

void Jiggler::onStep() {
    jiggleAmount *= dampening;
    speed *= speedDampening;
}

void Jiggler::onFrame() {
    constexpr float meantForRate = 60, flattest = 0.2f, thinner = 0.2f;
    const float frames = Clock::frameTime() * meantForRate;
    // Pulls against the present stretch, by min for each sixtieth of a second.
    if (std::abs(jiggleAmount) > min) speed -= std::copysign(min, jiggleAmount) * frames;
    jiggleAmount += speed * frames;
    const float width = 1 - thinner * jiggleAmount;
    object().setLocalScale({width, std::max(1 + jiggleAmount, flattest), width});
}
