#pragma once
#include "game/actors/damageable.h"

class BaseKey;

/// A tree that leans more with each blow and at last falls over, for good when it has a key.
class ChopTree : public Damageable {
public:
    // Set by the scene.
    Ref<SceneObject> fallLog;  // the trunk; stands on its own origin
    Curve fallCurve;           // of the fall, which takes a second
    Vec3 endPos{0};            // where the trunk lies, seen from the tree
    Quat endRot = turnAbout(axis::right, 90);
    Ref<BaseKey> key;  // unlocked once it lies

    float fallTween = 0;

    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;
    void onStep() override;  // nothing poisons a tree: leaves out Damageable's

private:
    void showFall();
    Quat startRot = noTurn;  // of the trunk when it begins to fall
    Vec3 startPos{0};
};
