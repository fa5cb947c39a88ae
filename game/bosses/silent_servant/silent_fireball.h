#pragma once
#include "game/world/objects/pots/hurl_spore.h"

class AI_SilentServant;
class Damageable;
class Light;

/// A fireball that the silent servant throws. Where it lands it joins those that circle him, until he is
/// dead.
class SilentFireball : public HurlSpore {
public:
    // --- Set by the template
    Ref<SceneObject> fireballImpactPrefab;
    float orbitRadius = 4;
    float sineAmplitude = 2, sineSpeed = 1;  // it comes nearer and goes farther

    // --- Set by the servant
    Ref<SceneObject> orbit;
    Ref<AI_SilentServant> masterServant;
    float orbitAngle = 0;  // its place among the others

    bool HasLanded() const { return didLand; }

    void onStart() override;
    void onFrame() override;
    void onStep() override;
    void onTriggerEnter(Collider& other) override { burn(other); }
    void onTriggerStay(Collider& other) override { burn(other); }

protected:
    void land() override;

private:
    void burn(const Collider& other) const;
    void circle();
    void goOut();

    bool didLand = false;
    Ref<Damageable> master;  // whom it circles
    Ref<ParticleSystem> particles;
    Ref<Light> theLight;
    Vec3 normal = axis::forward;  // from him to its place
    Vec3 orbitPos{0};
    float sineValue = 0, lockInTween = 0;
};
