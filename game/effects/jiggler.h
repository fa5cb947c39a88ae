#pragma once
#include "engine/engine.h"

/// Lets its object wobble like jelly after a push: the taller it gets, the thinner.
class Jiggler : public Component {
public:
    // How much is left after a step.
    float dampening = 0.9f, speedDampening = 0.9f;
    float min = 0.01f;  // speed at which it comes back; a smaller wobble is left alone

    float jiggleAmount = 0, speed = 0;

    void Jiggle(float power) { speed = power * 0.25f; }
    void AccelJiggle(float power) { speed += min * power; }
    /// Holds it still: 0 at once, 1 not at all.
    void ExternalDampening(float value);

    void onStart() override;
    void onStep() override;
    void onFrame() override;
};
