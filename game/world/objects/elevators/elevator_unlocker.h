#pragma once
#include "engine/engine.h"

class BaseKey;

/// A shaft below a grate. Each key turns the grate's two rings, one after the other; with the fourth it
/// drops away, and an elevator rises into its place.
class ElevatorUnlocker : public Component {
public:
    std::vector<Ref<BaseKey>> keyList;
    Curve tweenCurve;            // of all that moves
    Ref<SceneObject> grateRoot;  // stands at its parent's place
    Ref<SceneObject> grateRing1, grateRing2;
    Ref<SceneObject> elevatorRoot;
    float timeToRotate = 2;  // seconds of a quarter turn
    float maxDelay = 0;      // seconds before the rings begin

    int counter = 0;   // keys that have been counted
    bool end = false;  // these were all

    void onStart() override;
    void onFrame() override;

private:
    /// A quarter turn of one ring.
    struct Turn {
        float tween = 1, startAngle = 0;
    };
    int countKeys() const;
    void checkKeys();
    bool isTurning() const { return first.tween < 1 || second.tween < 1; }
    void turn(Turn& how, const Ref<SceneObject>& ring) const;
    void turnRings();
    void open();

    Turn first, second;
    float delayTime = 0;
    float dropTween = 0, elevatorSpawnTween = 0;
    Vec3 baseElevatorPos{0};
};
