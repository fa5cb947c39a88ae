#pragma once
#include "engine/engine.h"

class Vignette;

/// The dark edge of the picture: at rest, coloured for a while by poison or a cutscene, and pulsing
/// while the player has one point of health left.
class VignetteControl : public Component {
public:
    static inline Ref<VignetteControl> instance;

    Colour damageColor{0.5f, 0.02f, 0.02f, 1};
    float coreIntensity = 0.25f;  // the pulse swings around it
    float baseSmoothness = 0.3f;
    float damageSineSpeed = 1;  // pulses a second
    float damageSineStrength = 1;
    Curve weightedSineCurve;  // over one pulse
    bool damageVignetteOn = true;

    /// Holds as long as it is repeated every frame, then fades within a second.
    void LerpTo(Colour target, float intensity, float smoothness, float tween);
    void SetPlayerHP(int hp);
    /// The edges light up for so long: he is hit.
    void DamageFlash(float t);
    /// At rest, with the pulse.
    float GetIntensity() const { return baseIntensity; }

    void onCreate() override { instance = this; }
    void onStart() override;
    void onFrame() override;

private:
    void updatePulse();
    float pulse() const;
    Ref<Vignette> settings;
    Colour baseColor = Colour::black, targetColor = Colour::black;
    float baseIntensity = 0.25f, targetIntensity = 0.25f;
    bool didLerp = false;  // in this frame
    float lerp = 0;
    int playerHp = 4, oldHp = 4;
    float baseLerp = 0, healLerp = 0;  // on the way into and out of the pulse
    float damageIntensity = 0.25f;
    float timer = 0, maxTime = 0;  // of the flash, in seconds
    float phase = 0;
};
