#pragma once
#include "engine/engine.h"

/// Thrusts out of the floor when it is asked to, half a second after its tip has given warning. Its
/// trigger hurts whom it reaches on its way up, or who walks into it.
class SingleSpike : public Component {
public:
    // Set by the scene.
    Curve tweenCurve;       // its height over a thrust: 0 sunk, 1 up
    float yMax = 1;         // how far that is
    float timeToSpike = 1;  // seconds

    float spikeValue = 0;  // its present height; hurts above 0.4

    /// Asks for a thrust in so many seconds. Eight may wait.
    void Spike(float wait, bool playWaveSound);
    void Stop() { waitList.clear(); }
    bool IsDropping() const { return tween > 0.6f; }

    void onStart() override { startPos = object().position(); }
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;

protected:
    bool isIdle() const { return !spiking && waitList.empty(); }
    static constexpr float harmful = 0.4f;

private:
    void startWaiting();
    void moveTo(float height);

    Vec3 startPos{0};
    std::vector<float> waitList;  // seconds until each thrust
    bool spiking = false;
    float prepDelay = 0;  // 0 to 1 while its tip gives warning
    float tween = 0;
    bool shouldPlayWaveSound = false;
};

/// Thrusts by itself when something comes over it.
class SingleAutoSpike : public SingleSpike {
public:
    void onTriggerEnter(Collider& other) override;
};
