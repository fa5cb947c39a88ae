#pragma once
#include "engine/engine.h"

class Drawable;
class Light;

/// The arc of light that a swing draws in the air; enemies have it, too.
class SlashRing : public Component {
public:
    // Set by the scene.
    float swingTime = 0.3f;  // seconds
    Curve tweenCurve;        // how much of the arc is gone over the swing
    bool turnOffFlip = false;
    bool flipForceValue = false;  // the side, when it doesn't change from swing to swing
    float startValue = 0;

    void Trigger(float s);
    void SetColor(Colour c);
    void SetDirection(bool d) { flipper = d; }
    bool GetDirection() const { return flipper; }
    void Hide();

    void onStart() override { initialise(); }
    void onFrame() override;

private:
    void initialise();

    Ref<Drawable> renderer;
    Ref<Light> lightSource;
    float globalScale = 1;
    float value = 1;  // progress of the swing
    bool initialised = false;
    bool flipper = false;
    bool lightOn = false;
};

/// The line that a blow cuts into what it has hit. Ends itself.
class SlashLine : public Component {
public:
    // Set by the scene.
    float cutTime = 0.5f;  // seconds
    float spawnSpeed = 20;
    float forceRotationInfluence = 0.5f;  // how far it turns to where the camera sees it

    void onCreate() override;
    void onFrame() override;

private:
    void turnToCamera();

    Ref<Drawable> mesh;
    float scale = 0;
    float cutValue = -0.3f;
};
