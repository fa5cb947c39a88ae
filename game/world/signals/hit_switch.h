#pragma once
#include "game/actors/damageable.h"

class BaseKey;
class Light;
class ParticleSystem;

/// The base of studs, crystals and targets that the player works with a blow: instead of losing
/// health, they unlock the key on their object. What they show follows that key, whoever changes
/// it: they glow and shine while they wait for a blow.
class HitSwitch : public Damageable {
public:
    // --- Set by the scene.
    bool startUnlocked = false;
    Colour glowColor = Colour::white;
    float glowStrength = 2;  // while it waits
    float pulseSpeed = 1;    // radians a second
    bool canBeHit = true;

    Ref<BaseKey> key;  // on the same object

    /// Locks its key, too.
    virtual void Lock();
    bool IsLocked() const;
    bool IsUnlocked() const { return !IsLocked(); }
    void CanBeHit(bool value) { canBeHit = value; }
    /// Without a blow, its sound and its shake.
    void ExternallyUnlock();

    void onStart() override;
    void onFrame() override;

protected:
    virtual void visualUnlock() = 0;
    virtual void visualLock() { targetGlow = glowStrength; }
    virtual void showGlow(float glow) = 0;
    /// The one who gave the blow feels and hears it.
    void answerBlow();
    /// Turns it over, whatever hit it; false while it can't be hurt.
    bool toggle();

    float targetGlow = 0;

private:
    void shine();
    void updateGlow();
    Ref<Light> lightSource;
    float currentGlow = 0;
    float sineValue = 0, sineMulti = 0;  // phase and share of the pulse
};
