#pragma once
#include "engine/engine.h"

class Drawable;
class Light;

// Small components that move a light or change how brightly it shines.

/// Goes round in a circle beside its place.
class LightWobbler : public Component {
public:
    float speed = 0;         // radians a second
    float moveDistance = 0;  // units

    void onStart() override;
    void onStep() override;

private:
    Vec3 startPos{0};
    float sineValue = 0;
};

/// Light that falls through leaves: it swells and wanes evenly.
class ForestLight : public Component {
public:
    float intensity = 1, intensityVariation = 0;
    float speed = 1;       // radians a second
    float offsetTime = 0;  // where it begins: share of a round

    void onStart() override;
    void onFrame() override;

private:
    Ref<Light> lightSource;
    float timer = 0;
};

class ScrollLight : public Component {
public:
    Vec3 velocity{0};  // units a second

    void onFrame() override;
};

/// A neon sign that flickers.
class NeonFlicker : public Component {
public:
    Colour color = Colour::white;
    float onIntensity = 1, offIntensity = 0;
    float onTime = 1, offTime = 0.2f;  // seconds at most; at times it stays on four times as long

    void on();
    void off();
    void flipModifer();

    void onStart() override;
    void onFrame() override;

private:
    void shine(float intensity);
    Ref<Drawable> mesh;
    float timer = 0, modTimer = 0;
    float modifier = 1;
    bool flicker = false;  // it is lit
};
