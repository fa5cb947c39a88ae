#pragma once
#include "game/world/objects/pots/hurl_spore.h"

/// A lobbed missile. A marker spins on the ground where it will come down. One from a pool is switched
/// off after its landing and can be thrown again.
class RedeemerMissile : public HurlSpore {
public:
    // --- Set by the template. Its `deleteTimer` is above 0, unless it is deleted.
    Ref<SceneObject> target;    // the marker
    bool deleteObject = false;  // gone after its landing

    void ThrowAt(Vec3 pos) override;

    void onStart() override;
    void onFrame() override;

protected:
    void land() override;
    void updateDeletion() override {}
    void handleParticlesOnLanding() override {}

private:
    void spinMarker(float time);
    float mScale = 0;  // of the marker, 0 to 1
    Vec3 forward = axis::right;
    float landedTimer = 0;  // seconds until it is put away
};
