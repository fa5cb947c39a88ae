#pragma once
#include "engine/engine.h"

class Light;

/// Fades a light out far from the camera, where it costs much and shows little.
class LightDistanceControl : public Component {
public:
    float fadeDistance = 40;  // full brightness up to here, or up to the light's own range
    float baseRadius = 35;    // from there until it is off

    void onStart() override;
    void onFrame() override;

protected:
    virtual void checkDistance();
    void applyIntensity(float intensity);

    Ref<Light> lightSource;
    float distanceMultiplier = 1;
    float thisIntensity = 0;  // close by
};

/// The light of a flame: its range and intensity keep changing.
class LightFlicker : public LightDistanceControl {
public:
    float range = 10, rangeVariation = 0;
    float intensity = 1, intensityVariation = 0;
    float frequency = 0.3f;               // seconds between changes, up to twice that; 0.3 at least
    bool forceLightFreqOverride = false;  // allows less than 0.3
    float lerpSpeed = 4;                  // share of the way to the next look, a second

    void flicker();

    void onFrame() override;

private:
    float timer = 0;
    float newRange = 0, newIntensity = 0;
};
