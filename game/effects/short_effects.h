#pragma once
#include "engine/render/drawable.h"

class Light;
class TimedDelete;

// Effects that change how their object looks over its short life.

/// Eats away everything below its object, which is gone then, or only switched off when it has no
/// TimedDelete.
class Dissolver : public Component {
public:
    float delayTime = 0;     // seconds
    float randomDelay = 0;   // up to so many more
    float dissolveTime = 1;  // seconds
    bool autoTrigger = true;

    void Trigger() { autoTrigger = true; }

    void onStart() override;
    void onFrame() override;

private:
    std::vector<Ref<Drawable>> renderers;
    float timer = 0;
};

/// Pops up, flashes and shrinks.
class ScaleOut : public Component {
public:
    Curve curve;        // its size over its life
    float maxTime = 1;  // seconds

    void onStart() override;
    void onFrame() override;

private:
    Ref<Drawable> meshRenderer;
    float timer = 0;  // 0 to 1
};

/// A ring of light that grows and fades. Switches itself off, to be used again.
class SparkRing : public Component {
public:
    float maxSize = 1;
    float maxTime = 1;  // seconds
    float speed = 1;    // how soon it is as large as that: share a second
    Curve alphaCurve;

    void onEnable() override;
    void onStart() override;
    void onFrame() override;

private:
    Ref<Drawable> renderer;
    Ref<Light> lightSource;
    float scale = 0, timer = 0;
};

/// A pool of blood that spreads.
class BloodShading : public Component {
public:
    float bloodSpeed = 0.01f;  // growth a step, 50 a second; so is that of the scale
    float speed = 1;           // of both
    float startBloodValue = 0;
    Vec3 scaleVector{1};  // at its start
    Vec3 scaleSpeed{0};
    float scaleModifier = 1;

    void Trigger();

    void onStart() override;
    void onFrame() override;

private:
    Ref<Drawable> surface;
    Vec3 scale{1};
    float bloodValue = 0;
};
