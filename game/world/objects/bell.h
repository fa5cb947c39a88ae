#pragma once
#include "game/actors/damageable.h"

class Body;

/// Struck, it swings and turns day into night, or night into day.
class Bell : public Damageable {
public:
    // Set by the scene.
    float hitPower = 1;     // radians a second
    float friction = 0.9f;  // of its swing, what is left after a step
    Curve fadeCurve;        // of the flash, from its end to its start
    float flashTime = 2;    // seconds
    Colour flashColor;

    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;
    void onStep() override;

private:
    void toggleTime();
    Ref<Body> body;
};
