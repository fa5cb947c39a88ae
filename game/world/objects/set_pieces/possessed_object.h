#pragma once
#include "engine/engine.h"

class BaseLock;
class Body;

/// A loose thing that trembles when the lock on its object opens, and then hurls itself at the
/// player.
class PossessedObject : public Component {
public:
    // Set by the scene.
    Ref<SceneObject> shakeRoot;  // what trembles
    float maxShakeTime = 1;      // seconds
    float shakePower = 0;        // degrees
    float throwSpeed = 0;        // units a second

    void BecomePossessed();

    void onStart() override;
    void onStep() override;
    void onCollisionEnter(const Collision& collision) override;

private:
    void tremble();
    void hurl();

    Ref<Body> body;
    Ref<BaseLock> theLock;
    bool didPossessionLock = false;  // once for each opening
    bool possesed = false;           // trembles
    float timer = 0;                 // seconds for which it has trembled
    Vec3 throwVector{0};
    float thrownTimer = 0;  // seconds in which nothing slows it
    bool damaging = false;
    bool dmgPlayer = false;  // has hurt him in this flight
};
