#pragma once
#include "engine/engine.h"

class BaseKey;
class MeshRenderer;

/// A gate of a race: its trigger notices who passes.
class RaceDoor : public Component {
public:
    bool triggered = false;  // passed
    float tween = 0;         // how much of it is seen
    bool tweenOn = false;    // appears
    float pulseTween = 0;

    /// It appears and waits to be passed.
    void TurnOn();
    /// Fades away without having been passed.
    void Despawn();
    void deactivateDoor();
    void Pulse() { pulseTween = 1; }
    bool IsTriggered() const { return triggered; }

    void onEnable() override;
    void onStart() override;
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;

private:
    Ref<MeshRenderer> theRenderer;
};

/// Shows the first gate below it. Who passes that one has some time for all others, which pulse
/// faster at the end. Whoever makes it unlocks the key on its object.
class RaceDoorControl : public Component {
public:
    // Set by the scene.
    float maxTime = 10;  // seconds for all gates
    float pulseInterval = 1, fastPulseInterval = 0.3f;
    float fastPulseUnderTime = 3;  // seconds left

    std::vector<Ref<RaceDoor>> doors;
    float timer = 0;  // seconds left
    float pulseTimer = 0;

    /// All gates are passed.
    bool checkWin() const;

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    void begin();
    void end();
    void win();
    void pulse();
    Ref<BaseKey> key;
};
