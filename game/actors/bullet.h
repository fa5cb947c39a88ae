#pragma once
#include "game/actors/damageable.h"

class Body;

/// A projectile of the player or of an enemy.
class Bullet : public Component {
public:
    float damage = 1;
    Damageable::DamageType damageType = Damageable::DamageType::Standard;
    float shootSpeed = 0;  // units a second

    Vec3 shootVector{0};  // flies that way
    float speed = 0;

    /// Level, and at least at 20 units a second before `multiplier`.
    virtual void ChangeDirection(Vec3 newDir, float multiplier);

    void onStart() override { speed = shootSpeed; }
};
