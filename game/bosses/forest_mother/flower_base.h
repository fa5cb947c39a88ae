#pragma once
#include "engine/engine.h"

class ObjectRing;

/// What the forest mother stands on: a disc that turns about the upright, with a ring of leaves that
/// open while it spins. It gets faster and slower as its curves say, over a share of `accelTime`.
class FlowerBase : public Component {
public:
    // How fast a spin is, as a factor.
    static constexpr float normalSpin = 1, slowSpin = 0.8f, hyperSpin = 5;

    // --- Set by the template
    float speedMultiplier = 1;
    float accelTime = 2;  // seconds to full speed, and to a stand
    Curve accelCurve, hyperCurve, slowCurve, deAccelCurve;

    // --- How it turns
    float speed = 0;   // as the curves have it; 1 is a turn in 6 seconds
    float angle = 45;  // degrees
    float hyperMulti = normalSpin;
    bool spin = false;
    bool stopAll = false;        // held still
    bool forceRotation = false;  // once it stands, it turns on to where it rests

    void StartSpin() { start(normalSpin); }
    void StartSlowSpin() { start(slowSpin); }
    void StartHyperSpin() { start(hyperSpin); }
    void EndSpin(bool force);
    void HardStop() { stopAll = true; }
    void Die();
    float GetSpeed() const { return speed; }

    void onStart() override;
    void onLateFrame() override;

private:
    void start(float kind);
    void speedUp(float time);
    void slowDown(float time);
    void turnToRest(float time);

    Ref<ObjectRing> ring;
    float accelTween = 0;  // 0 to 1
};
