#pragma once
#include "engine/engine.h"
#include "game/core/save_key.h"

class BaseKey;
class Collider;
class Light;
class ParticleSystem;

/// A brazier or torch that burning shots light. Shots that fly through it while it burns catch fire
/// themselves. The key on its object is unlocked from its lighting until it has burnt down; with an
/// id it comes back lit in later visits.
class FireLamp : public Component {
public:
    // --- Set by the scene.
    Ref<SceneObject> top;  // floats while it burns
    Ref<ParticleSystem> smoke, fire;
    Ref<ParticleSystem> poof;  // a puff when it is lit before the player's eyes
    Ref<Light> lightSource;
    float maxRange = 15;  // of the light
    Curve lightCurve;     // share of that, by `power`
    float lightTime = 1;  // seconds to full power
    bool startLit = false;
    float burnTime = 0;               // seconds; 0: without end
    Ref<BaseKey> completeKey;         // once it is unlocked, the lamp starts lit; none: the own one
    Ref<BaseKey> masterStopResetKey;  // once it is unlocked, no lamp burns down any more
    Colour timedSuccessColor{1, 1, 1, 1};  // of the fire from then on

    // --- State
    Ref<BaseKey> key;         // on the same object
    bool on = false;          // it burns
    bool hasBeenLit = false;  // and has not burnt down since: it burns or smoulders
    float power = 0;          // of the light
    float resetTimer = 0;     // seconds until it has burnt down
    float wasLitTimer = 0;    // seconds for which it counts as just lit

    /// With `silent` as if it had burnt before.
    void TurnOn(bool silent);
    /// Lit by a burning shot.
    void ArrowTrigger() { TurnOn(false); }
    /// It smoulders on.
    void TurnOff();
    bool IsLit() const { return hasBeenLit; }
    bool IsOn() const { return on; }

    void onCreate() override;
    void onEnable() override;
    void onStart() override;
    void onFrame() override;

protected:
    virtual void didTurnOn(bool /*silent*/) {}
    /// The size of the flame.
    virtual void adjustParticles(bool on);

private:
    void deactivate();
    void burnDown();
    void keepBurning();
    void glow();
    void updateSine(float s);

    Vec3 topStartPos{0};
    Vec3 sineValues{0};  // phases of the top's movement, in radians
    float sineScale = 0;
};

/// Swings its door open once it burns, and spins its lid.
class FireFurnace : public FireLamp {
public:
    // Set by the scene.
    Ref<SceneObject> hinge;  // of the door; may be none
    Curve hingeCurve;
    Ref<SceneObject> lid;   // may be none
    float maxLidSpeed = 5;  // degrees in a sixtieth of a second
    float lidAccel = 2;     // more of them each second

    Ref<Collider> hingeCollider;  // of the door: no longer solid once it opens

    void onFrame() override;

protected:
    void didTurnOn(bool silent) override;
    void adjustParticles(bool) override {}

private:
    void swingDoor();
    void spinLid();
    float hingeTween = 0;
    float lidAngle = 0, lidSpeed = 0;
};

/// Burns on only when it is lit at night; by day it is out after a second.
class NightFireLamp : public FireLamp {
public:
    std::vector<SaveKey> keyList;  // with enough of these flags its lighting sounds like the last

    void onFrame() override;

protected:
    void didTurnOn(bool silent) override;
    void adjustParticles(bool) override {}

private:
    bool wasOn = false;
};
