#pragma once
#include "engine/engine.h"
#include "engine/render/material.h"

class Animator;
class Body;
class Collider;
class Damageable;
class Drawable;

/// A heavy ram that slides along its forward axis between two docks. A blow on one of its hit sensors
/// sends it off, until solid ground ahead stops it. Its object has a body that nothing turns, and a
/// trigger on top; its origin is a unit above the floor.
class SlamBlock : public Component {
public:
    // --- Set by the scene.
    Colour glowColor = Colour::white;          // the brighter, the faster it is
    std::vector<Ref<SceneObject>> hitSensors;  // each with a HitSignal that tells it
    bool lastDirection = true;                 // at which dock it begins: forward
    float maxSpeed = 12, accel = 60;           // units a second; a blow gives a fifth of `accel`

    bool docked = false;

    // A blow on a sensor.
    void HitForward() { strike(true); }
    void HitBack() { strike(false); }
    /// Gently; false when it rests there.
    bool ReturnForward() { return nudge(true); }
    bool ReturnBack() { return nudge(false); }
    /// Added in the next step.
    void storeVelocityHit(Vec3 v);
    static bool Slam(bool /*dir*/) { return true; }

    void onStart() override;
    void onEnable() override;
    void onStep() override;
    void onCollisionEnter(const Collision& collision) override;

private:
    void strike(bool forward);
    bool nudge(bool forward);
    void kick(bool forward, float share);
    void limitVelocity();
    void doSlam(bool dir);
    void setAnim(const char* trigger);
    void glow(float speed);
    void guardSensors();

    Ref<Body> body;
    Ref<Animator> anim;  // may be none
    Ref<Collider> top;   // the trigger in which the player stands on it
    std::vector<Ref<Drawable>> renderers;
    Vec3 staticPosition{0};  // where it rests
    Vec3 newVelocity{0};     // the last kick
    bool velocityStored = false;
    float glowTweened = 0;
    float justEnabledTimer = 0;  // seconds
    bool playerOnTop = false;    // nobody can strike it then
};

/// A crush zone on a ram: whoever is inside when a wall comes in is hurt, whatever protects him.
class SlamBlockSensor : public Component {
public:
    LayerMask worldLayer = LayerMask::of({"World"});  // what walls are

    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;

private:
    void crush();
    std::vector<Ref<Damageable>> dmgList;
};

/// Lets a ram come back to one of its docks while the player stands on it.
class RamReturner : public Component {
public:
    // Set by the scene.
    Ref<SlamBlock> targetRam;
    bool returnForward = true;
    Colour glowColor = Colour::white;
    float maxGlowIntensity = 1;

    void onStart() override;
    void onStep() override;
    void onTriggerStay(Collider& other) override;

private:
    std::vector<Ref<Drawable>> renderers;
    float glow = 0;
    int onPlatform = 0;  // steps for which it still counts as stood on
};
