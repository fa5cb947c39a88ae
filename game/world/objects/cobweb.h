#pragma once
#include "game/actors/damageable.h"

class BaseKey;
class BurnDebuff;
class Drawable;

/// Blocks the way until fire touches it; then it burns away from there. With a key on its object it
/// stays gone.
class Cobweb : public Damageable {
public:
    // Set by the scene.
    float maxBurnSize = 5;                // how far the fire spreads
    Curve burnCurve;                      // the share of that over the first second
    bool onlyShineWhenHavePower = false;  // the `Shine` on it waits for the fire power

    bool burned = false;

    bool ReceiveDamage(const Hit& hit) override;
    bool Swallow(DamageType type, Vec3 /*way*/) override { return type == DamageType::Fire; }

    void onStart() override;
    void onStep() override;

private:
    void showBurn(float share);

    Ref<Drawable> mesh;
    Ref<Collider> col;
    Ref<BaseKey> theKey;
    Ref<BurnDebuff> burnDebuff;
    Vec3 burnImpact{0};
    float burnValue = 0;  // seconds since it was lit
};
