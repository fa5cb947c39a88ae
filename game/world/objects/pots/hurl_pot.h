#pragma once
#include "engine/engine.h"

class FatFrogBoss;
class Pot;

/// A pot that is lobbed to a place, and breaks there.
class HurlPot : public Component {
public:
    // --- Set by the template.
    Curve elevationCurve;       // of its height, over the flight
    float timeInAir = 1;        // seconds
    float maxHeight = 6;        // where the curve is 1
    float rotationSpeed = 100;  // degrees a second

    bool inAir = false;
    float trackingTime = 0;  // seconds for which it still aims at the player

    virtual void ThrowAt(Vec3 pos);
    void SetTrackingTime(float t) { trackingTime = t; }
    /// He is told when it is gone.
    void SetOwner(FatFrogBoss* ownedBy);
    /// Breaks where it is.
    void Drop() { land(); }

    void onStart() override;
    void onFrame() override;
    void onDestroy() override;

protected:
    virtual void land();

    Vec3 startPos{0}, endPos{0};

private:
    void grow();
    void fly();

    Ref<FatFrogBoss> owner;
    Ref<Pot> thePot;  // below it
    float tween = 0;  // of the flight
    Vec3 rotationVector = axis::right;
    float angle = 0;
    float startScale = 1, scaleTween = 0;  // it grows from there to 1
};
