#pragma once
#include "engine/engine.h"

class Pot;

/// A pot that is lobbed to a place, and breaks there.
class HurlPot : public Component {
public:
    /// Each that comes down, and where.
    static inline Event<Vec3> landed;

    // --- Set by the template.
    Curve elevationCurve;       // of its height, over the flight
    float timeInAir = 1;        // seconds
    float maxHeight = 6;        // where the curve is 1
    float rotationSpeed = 100;  // degrees a second

    bool inAir = false;
    /// Where it comes down.
    Vec3 goal() const { return endPos; }
    float trackingTime = 0;  // seconds for which it still aims at the player

    virtual void ThrowAt(Vec3 pos);
    void SetTrackingTime(float t) { trackingTime = t; }
    /// Who threw it is told when it is gone.
    void SetOwner(Component* ownedBy, Event<HurlPot&>::Listener whenGone) {
        gone.join(ownedBy, std::move(whenGone));
    }
    /// Breaks where it is.
    void Drop() { land(); }

    void onStart() override;
    void onFrame() override;
    void onDestroy() override { gone(*this); }

protected:
    virtual void land();

    Vec3 startPos{0}, endPos{0};

private:
    void grow();
    void fly();

    Event<HurlPot&> gone;
    Ref<Pot> thePot;  // below it
    float tween = 0;  // of the flight
    Vec3 rotationVector = axis::right;
    float angle = 0;
    float startScale = 1, scaleTween = 0;  // it grows from there to 1
};
