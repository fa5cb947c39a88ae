#pragma once
#include "game/actors/damageable_variants.h"

/// A crystal that blocks the way. The first blow cracks it, the second one shatters it; after a
/// while its shards grow again, one behind the other, unless somebody stands there.
class IceCrystal : public DamageSingle {
public:
    // Set by the scene.
    Curve growCurve;
    float growWaitTime = 3;  // seconds
    bool oneHitKill = false;

    bool regrow = false;  // it has been shattered
    float tween = 1;      // how much of it is there

    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;

private:
    struct Shard {
        Ref<SceneObject> part;
        Vec3 baseScale;
        float tween;  // below 0 it waits for its turn
    };
    void shatter();
    void waitToGrow(float time);
    void grow(float time);
    void splinter(Vec3 towards);

    std::vector<Shard> shards;
    Ref<ParticleSystem> particles;
    Ref<Collider> theCollider;
    float waitTimer = 0;   // seconds until it grows
    int triggerCount = 0;  // colliders that stand in it
};
