#pragma once
#include "game/actors/damageable.h"

class MeshRenderer;
class SphereCollider;

/// A lily that shoots when it is struck: where the player points, nearly so when an enemy stands
/// there; struck by an arrow, along its way. Then it has to grow again.
class ShotLilly : public Damageable {
public:
    // Set by the scene.
    Ref<SceneObject> projectileTemplate;  // with a Bullet
    float rechargeTime = 2;               // seconds until it has grown
    Curve scaleCurve;                     // its size meanwhile

    float healthTimer = 1;  // how far it has grown

    bool ReceiveDamage(const Hit& blow) override;

    void onStart() override;
    void onFrame() override;

private:
    void shoot(Vec3 way, bool isAimed, bool isEnemyShot) const;
    Vec3 findTarget(Vec3 way) const;
    Ref<SphereCollider> collisionMesh;
    Ref<MeshRenderer> lillyMesh;
};
