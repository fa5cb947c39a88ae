#pragma once
#include "engine/engine.h"

class Body;
class Drawable;

// Rings on the water around those who wade and what floats.

/// For characters: a splash where they enter water, and rings as long as they are in it.
class RippleSpawner : public Component {
public:
    Ref<SceneObject> ripplePrefab, splashPrefab;  // each may be none
    float frequency = 0.5f;                       // seconds between two rings
    LayerMask layer = LayerMask::of({"Water"});
    float objectHeight = 1;  // of the ray that looks for water, and where it begins
    Vec3 offset{0};
    float splashScale = 1;
    bool alterRippleSpeed = false;         // whoever goes fast makes quick rings
    float maxSpeed = 0.25f;                // units a step at which they are quickest
    bool dontUseGlobalWaterPlane = false;  // drops fall on the water that was hit

    void onStart() override;
    void onStep() override;

private:
    void splash(Vec3 place, SceneObject& water);
    void ring(Vec3 place, float stillness);

    Vec3 oldPosition{0};
    float timer = 0;
    float inWaterTimer = 0;  // seconds until a new splash
};

/// A ring that spreads and fades.
class Ripple : public Component {
public:
    float mainScale = 5;   // its size at the end, more or less
    float expandTime = 2;  // seconds
    Curve expandTween;

    void onStart() override;
    void onFrame() override;

private:
    Ref<Drawable> meshRenderer;
    Vec3 startScale{1}, fullScale{1};
    float tween = 0;
};

/// Below a floating body: rings, more of them while it moves.
class RippleGenerator : public Component {
public:
    Ref<SceneObject> singleRipplePrefab;
    float timeBetweenRipples = 0.3f;  // seconds, while it moves

    void onStart() override;
    void onFrame() override;

private:
    Ref<Body> body;
    float timer = 0;
};

/// A ring that its material draws: it appears at once and wears away.
class SingleRipple : public Component {
public:
    float lifetime = 1;  // seconds

    void onStart() override;
    void onFrame() override;

private:
    Ref<Drawable> surface;
    float offset = 0.05f, fadeIn = 1;
};
