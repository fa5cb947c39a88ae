#pragma once
#include "engine/engine.h"

class InputDevice;

/// Lets the pad shake in the player's hands, in real time and one shake at a time.
class RumbleShake : public Component {
public:
    enum class RumbleCurve { Linear, Slow, Fast, Constant };

    static inline Ref<RumbleShake> instance;

    // The strength from a shake's start to its end.
    Curve linear, slow, fast, constant;
    float rumbleMultiplier = 1;  // by the player's settings
    float rumbleSide = 0;        // -1 left to 1 right
    float currStrength = 0;
    float maxTime = 0, currTime = 0;

    /// A weaker or shorter one doesn't disturb the one that runs.
    void Rumble(float str, float t, RumbleCurve c);
    /// From a place in the world, weaker the farther it is from what the camera looks at.
    void RumbleRanged(float maxStr, Vec3 pos, float t, float fallOffDist, RumbleCurve c);
    void StopAll();
    void SetRumbleMultiplier(float value);
    void setCurve(RumbleCurve c);

    void onCreate() override { instance = this; }
    void onFrame() override;
    void onDestroy() override;

private:
    void start(float str, float t, RumbleCurve c);
    void apply() const;
    const Curve* currCurve = nullptr;
};

/// The same for those who don't know whether there is a `RumbleShake`: without one nothing happens.
void rumble(float strength, float seconds,
            RumbleShake::RumbleCurve curve = RumbleShake::RumbleCurve::Linear);
void rumbleFrom(Vec3 place, float strength, float seconds, float fallOffDist,
                RumbleShake::RumbleCurve curve = RumbleShake::RumbleCurve::Linear);
