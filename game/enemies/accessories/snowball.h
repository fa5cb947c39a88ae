#pragma once
#include "game/actors/bullet.h"

/// A thrown snowball. Until then it is held: its body is kinematic and its collider off.
class Snowball : public Bullet {
public:
    void Shoot(Vec3 dir, float power) override;

    void onStart() override;

protected:
    void destroySelf(const Collision& collision) override;
    void createSpark(Vec3 pos, Vec3 n, bool scorch) override;
};
