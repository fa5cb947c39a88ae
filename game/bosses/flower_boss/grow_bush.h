#pragma once
#include "game/world/objects/plants/bush.h"

class CapsuleCollider;

/// A bush that the flower boss lets grow.
class GrowBush : public Bush {
public:
    // --- Set by the template
    float maxGrowTime = 1;  // seconds
    Curve growTween;        // of its size

    float delay = 0;  // seconds until it begins

    /// Heard on this object as soon as it begins to grow.
    void PlaySound(std::string_view id, SceneObject* on);
    /// Bursts, and is gone two seconds later.
    void DestroySelf();
    void Cut() override;

    void onStart() override;
    void onFrame() override;

private:
    void explode();
    void grow();

    float growTimer = 0;   // 0 to 1
    float deathTimer = 0;  // seconds until it is gone
    Ref<CapsuleCollider> capsuleCollider;
    Ref<SceneObject> flowerBoss;
    std::string soundId;  // none once it has been heard
};
