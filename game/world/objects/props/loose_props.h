#pragma once
#include "engine/audio/sound_name.h"
#include "game/actors/damageable_character.h"

class Animator;

/// Shakes the screen when it lands hard.
class ImpactPhysics : public Component {
public:
    // Set by the scene.
    SoundName impactSoundEvent;                // of the first hard landing; may be none
    float screenShakeX = 1, screenShakeY = 1;  // power for each unit a second

    void onCollisionEnter(const Collision& collision) override;

private:
    bool playedSound = false;
};

/// Floats at a water line, and rolls in the waves.
class Bouyant : public Component {
public:
    // Set by the scene.
    Ref<SceneObject> moveAwayFromPoint;  // drifts away from there; may be none
    Ref<SceneObject> waterLevel;
    float tolerance = 0.5f;        // how deep it lies
    float accel = 1, gravity = 1;  // units a second that each step adds below and above the line
    float friction = 0.95f;        // what a step leaves of its vertical speed

    void onStart() override;
    void onStep() override;

private:
    Ref<Body> body;
};

/// Plays an animation at the first blow, and stops nobody any more.
class DamageableAnimTrigger : public DamageableCharacter {
public:
    // Set by the scene.
    Ref<Animator> anim;
    std::string animTrigger;

    bool ReceiveDamage(const Hit& hit) override;
    bool FeelsElements() const override { return false; }
};
