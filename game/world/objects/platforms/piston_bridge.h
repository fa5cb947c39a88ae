#pragma once
#include "engine/engine.h"

class BaseKey;

/// A row of pistons that sink, or rise again, one after the other. When both keys are unlocked they
/// rise.
class PistonBridge : public Component {
public:
    // Set by the scene.
    Ref<BaseKey> dropKey, raiseKey;
    Curve tweenCurve;
    std::vector<Ref<SceneObject>> pistons;
    Ref<SceneObject> lowPoint;        // they sink to its height
    float movementTime = 1;           // seconds, each
    float timeBetweenPistons = 0.5f;  // share of its way after which the next one follows
    Ref<SceneObject> safePointForce;  // where a fall leads back to, once they sink

    std::vector<float> pistonsTween;  // 0 up, 1 down

    void onStart() override;
    void onFrame() override;

private:
    void raise(float step);
    void drop(float step);
    void place() const;
    std::vector<Vec3> pistonStartPos;
    bool didStart = false;  // sinking
};
