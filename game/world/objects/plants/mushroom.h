#pragma once
#include "game/actors/damageable_variants.h"

/// Pops at each blow, shrinks away and grows again.
class Mushroom : public DamageSingle {
public:
    // Set by the scene.
    float timeBeforeRespawn = 5, respawnTime = 1;  // seconds
    Ref<SceneObject> popTemplate;                  // the effect where it pops
    Curve growCurve;
    float wobbleSpeed = 2;  // radians a second
    Vec3 wobbleAmount{0};   // share of its size, along each axis

    float scale = 1;

    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;
    void onFrame() override;

private:
    void shrink(float time);
    void grow(float time);
    float hitTimer = 0;  // seconds until it grows
    float timer = 0;     // 1 to 0 while it does
    Vec3 baseScale{1};
    float sinVal = 0;
};
