#pragma once
#include "engine/engine.h"

class AILookAtIK;

/// Turns the player's head to what is worth a look nearby.
class PoiViewer : public Component {
public:
    static inline Ref<PoiViewer> instance;

    Ref<AILookAtIK> lookIk;  // set by the scene

    /// Holds for two steps. `power` is how far the head follows, 0 to 1.
    void LookAt(Vec3 p, float power);

    void onCreate() override { instance = this; }
    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    float weight = 0;
    int lookTimer = 0;  // steps
    Vec3 lookingAtPoint{0};
    float lookingAtPower = 0;
};

/// Something to look at when the player comes near.
class PointOfInterest : public Component {
public:
    float radius = 0;

    void onStep() override;

private:
    float percent = 0;  // strength of the look
};
