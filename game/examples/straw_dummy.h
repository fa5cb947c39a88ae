#pragma once
#include "game/actors/damageable.h"

class ParticleSystem;

/// Takes blows: it leans away from them, swings back and loses some of its straw.
class StrawDummy : public Damageable {
public:
    Ref<SceneObject> post;  // leans from its foot
    Ref<ParticleSystem> straw;
    int blows = 0;

    bool ReceiveDamage(const Hit& hit) override;
    bool FeelsElements() const override { return true; }
    void onStep() override;

private:
    Vec3 lean{0}, speed{0};  // of a point one unit up the post
};
