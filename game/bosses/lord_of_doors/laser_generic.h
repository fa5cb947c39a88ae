#pragma once
#include "engine/engine.h"

class Light;

/// A beam as long as it is free, 1 unit long by itself. While it burns it is thicker, and hurts the
/// player.
class LaserGeneric : public Component {
public:
    float minThickness = 0.1f, maxThickness = 0.4f;
    Ref<Light> laserHitLight;  // where it ends; may be none

    bool isActive = false;

    void StartLaser();
    void StopLaser() { isActive = false; }

    void onStart() override { currentThickness = minThickness; }
    void onStep() override;

private:
    void burn(Collider& struck);

    float currentThickness = 0;
};
