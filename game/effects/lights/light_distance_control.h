#pragma once
#include "engine/engine.h"

class Light;

/// Fades a light out far from the camera, where it costs much and shows little.
class LightDistanceControl : public Component {
public:
    float fadeDistance = 40;  // as bright as it is up to here, or as far as it reaches
    float baseRadius = 35;    // and off so much farther away

    void onStart() override;
    void onFrame() override;

protected:
    virtual void checkDistance();
    void applyIntensity(float intensity);

    Ref<Light> lightSource;
    float distanceMultiplier = 1;
    float thisIntensity = 0;  // close by
};

/// A fire's light, which is never the same for long.
class LightFlicker : public LightDistanceControl {
public:
    float range = 10, rangeVariation = 0;
    float intensity = 1, intensityVariation = 0;
    float frequency = 0.3f;               // seconds, up to twice as long; 0.3 at least
    bool forceLightFreqOverride = false;  // shorter, too
    float lerpSpeed = 4;                  // share of the way to the next look, a second

    void flicker();

    void onFrame() override;

private:
    float timer = 0;
    float newRange = 0, newIntensity = 0;
};
