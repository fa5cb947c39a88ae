#pragma once
#include "game/actors/bullet.h"

class LaserGeneric;
class WeaponHitbox;

/// A door that the lord of doors calls. It grows, and out of it come a fist, a shot or a beam, along
/// -x. Then it shrinks away.
class LordAttackDoor : public Component {
public:
    // --- Set by the template
    Curve xScale, yScale;       // of its depth and its height, while it grows
    float timeToAppear = 0.3f;  // seconds
    Ref<SceneObject> arm;       // that punches; may be none
    float armAppearTime = 0.2f;
    Ref<Bullet> bulletPrefab;   // that it shoots; may be none
    float shootDelay = 0;       // seconds from its full size to the shot or the beam
    float playerTrackTime = 0;  // for which it turns to the player
    float rotSpeed = 5;
    float playerPosTrackTime = 0;  // for which it goes along with him
    float closeTimer = 3;          // until it shuts

    /// At once: nothing more comes out of it.
    void Shut();

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    void grow(float time);
    void punch(float time);
    void shrink(float time);
    void follow();
    void shoot();

    Ref<WeaponHitbox> hitbox;  // of the arm, until it has hit
    Ref<LaserGeneric> laserBeam;
    Vec3 fromPlayer{0};  // from the player to it, at its start
    float scaleTween = 0;
    float armTween = -3;  // below 0 it waits
    bool closing = false;
};

/// The lord's key, thrown: it spins, hurts who is in its way and flies on, and comes back to him.
class ThrownWeaponBullet : public Bullet {
public:
    float spinSpeed = 5;   // turns a second
    float timeOut = 0.7f;  // seconds until it comes back
    Ref<SceneObject> thrower;

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onCollisionEnter(const Collision& collision) override;
    void onCollisionStay(const Collision& collision) override;

protected:
    void destroySelf(const Collision& collision) override;

private:
    void comeBack();

    Ref<MeshRenderer> theMesh;
    float angle = 0;
};
