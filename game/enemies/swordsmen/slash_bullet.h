#pragma once
#include "game/actors/bullet.h"

/// A slash that has left its blade: cuts through whom it hurts, and breaks on walls. Its model faces
/// backwards.
class SlashBullet : public Bullet {
public:
    Vec3 velocity{0};  // at its launch

    void Shoot(Vec3 dir, float power) override;

    void onStep() override;

protected:
    void destroySelf(const Collision& collision) override;

private:
    void cut(Damageable& target, Vec3 contact);
    void breakOn(const Collision& collision);
    void pass(float way);
};
