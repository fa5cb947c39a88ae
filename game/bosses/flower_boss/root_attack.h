#pragma once
#include "game/actors/bullet.h"

/// A root that hunts below the ground, stops, shoots up, fires three shots around itself and sinks
/// back.
class RootAttack : public Component {
public:
    enum class State { Chase = 1, Pause, Raised, Sinking };

    // --- Set by the template, or by whoever sends it
    float friction = 0.98f;  // a step
    float maxSpeed = 9;
    float acceleration = 0.35f;     // speed gained a step
    float accelTime = 2;            // seconds until it may run at its full speed
    float maxTime = 5;              // seconds that it then hunts
    float pauseTime = 0.5f;         // seconds from its halt until it comes up
    Ref<SceneObject> rootModel;     // what is seen of it
    Vec3 rootHighPos{0, 2, 0};      // its place when it is up
    Ref<SceneObject> bulletPrefab;  // a Bullet

    State state = State::Chase;

    /// What it hunts; else the player.
    void SetTracking(SceneObject* t) { trackTransform = t; }
    /// Sinks back at once, without its shots.
    void Wither();

    void onStart() override;
    void onStep() override;

private:
    void chase();
    void pause();
    void rise();
    void fire();
    void sink();

    Ref<SceneObject> trackTransform;
    Vec3 velocity{0};
    Ref<ParticleSystem> particles;
    float timer = 0, secondTimer = 0, rootTimer = 0;
};

/// Its shots vanish where they hit.
class MiniRootAttack : public Bullet {
public:
    void onStart() override;

protected:
    void destroySelf(const Collision& collision) override;
};
