#pragma once
#include "game/actors/damageable.h"

/// The hookshot holds on to it. Blows leave it as it is.
class HookshotPost : public Damageable {
public:
    // Set by the scene.
    Vec3 offset{0};                             // from the post to where the player is pulled
    Ref<SceneObject> flagPost, flagTrackPoint;  // the first one follows the second

    bool ReceiveDamage(const Hit&) override { return true; }

    void onFrame() override;
};
