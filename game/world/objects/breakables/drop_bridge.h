#pragma once
#include "game/actors/damageable.h"

/// A bridge that stands upright, and falls when it is struck from the side that its forward axis
/// points to.
class DropBridge : public Damageable {
public:
    // Set by the scene.
    Curve curve;            // of the fall
    float fallTime = 2;     // seconds
    Ref<SceneObject> root;  // falls

    bool knocked = false;

    bool ReceiveDamage(const Hit& hit) override;

    void onFrame() override;

private:
    float tween = 0;
};
