#pragma once
#include "engine/engine.h"

class CharacterMovementControl;
class ParticleSystem;

/// Pushes the player away in pulses, the harder the nearer he is. Hurts nobody.
class PulsePusher : public Component {
public:
    // Set by the scene.
    float interval = 1;  // seconds a pulse
    float maxRadius = 0;
    float power = 2;
    Curve falloff;                 // strength over a pulse
    int minEmit = 0, maxEmit = 0;  // particles a pulse, fewer than `maxEmit`

    bool isPulsing = false;

    /// A fresh start pulses in the next step.
    void SetPulse(bool value);
    bool IsPulsing() const { return isPulsing; }

    void onStart() override;
    void onStep() override;

private:
    void pulse();
    void push(SceneObject& character) const;
    Ref<ParticleSystem> particles;
    std::vector<Ref<CharacterMovementControl>> characters;  // that this pulse pushes
    float timer = 0;                                        // 1 to 0, of a pulse
};
