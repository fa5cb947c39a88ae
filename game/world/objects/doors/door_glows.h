#pragma once
#include "engine/audio/sound_name.h"
#include "engine/engine.h"
#include "game/core/save_key.h"

class BaseKey;
class MeshRenderer;

/// A panel of the ancient door that glows once its key is unlocked. One that was unlocked before is
/// lit from the start.
class AncientDoorLights : public Component {
public:
    // Set by the scene.
    float delay = 0;  // seconds until the glow rises
    float maxGlow = 1;
    Ref<BaseKey> key;  // none: that on its object
    Curve tween;
    SoundName soundId;  // when it is fully lit

    float baseGlow = 0;      // the panel itself, 0 to 1
    float glow = 0;          // its light, 0 to 1
    int initTimeWindow = 4;  // steps in which it still counts as lit before

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    void setGlow(float value) const;
    Ref<MeshRenderer> mesh;
    float dTimer = 0;
};

/// Glows at a door, late in the game, while there is still something hidden behind it.
class DoorSecretGlow : public Component {
public:
    // Set by the scene.
    std::vector<SaveKey> keysToCheck, plantsToCheck, truthKeysToCheck;
    std::vector<SaveKey> seedsToCheck;  // by the ids of their items
    float glowSineSpeed = 1;            // radians a second

    void onStart() override;
    void onFrame() override;

private:
    bool hasSecretLeft() const;
    Ref<MeshRenderer> thisMesh;
    float glowSine = 0;
};
