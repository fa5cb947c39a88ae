#pragma once
#include "game/weapons/powers/arrow_bullet.h"

class Hookshot;
struct LowTarget;

/// The hook on the hookshot's chain. It stays where it has struck until the power is done with it.
class HookshotArrow : public ArrowBullet {
public:
    // Set by the template.
    LayerMask enemyHomingLayers;  // looked at when there is nothing on `homingLayers`
    float maxPullDistance = 30;   // how far it looks

    Vec3 startPos{0};  // where it was shot

    void SetMaster(Hookshot* m);
    /// It flies no more, and is only seen.
    void Recall();

    void Shoot(Vec3 dir, float power) override;
    void onStart() override;
    void onFrame() override;

protected:
    void destroySelf(const Collision& collision) override;
    Vec3 homing(Vec3 dir) override;
    void deleteObject() override;

private:
    std::optional<LowTarget> findLowEnemy(Vec3 dir, const Damageable* other) const;

    Ref<Hookshot> master;
};
