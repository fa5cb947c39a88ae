#pragma once
#include "game/core/button_target.h"
#include "game/core/save_key.h"
#include "game/effects/lights/dimmed_room.h"

class AILookAtIK;
class Animator;
class BaseKey;
class Drawable;
class Light;
class NPCCharacter;

/// A lost soul. Freed, it speaks in the dark, then rises into the sky and unlocks the key on its
/// object.
class SoulKey : public ButtonTarget {
public:
    // --- Set by the scene.
    Curve exitCurve;         // of its rise
    Ref<Light> roomLight;    // that is dimmed while it speaks; none: all
    float endIntensity = 0;  // of that light in the dark
    SaveKey counterKeyId;    // counts it beside all others; may be none

    // --- State
    bool isCollected = false;
    float riseTween = 0;

    void Trigger() override;

    /// It gets dark around it, within four seconds.
    void DimTheLights();
    void RevertLights();

    void onStart() override;
    void onFrame() override;

private:
    bool wasFreed() const;
    void speak();
    void leave();
    void rise(float time);

    Ref<BaseKey> key;
    Ref<NPCCharacter> text;
    Ref<Animator> anim;
    Ref<AILookAtIK> lookIk;
    std::vector<Ref<Drawable>> renderers;
    Vec3 startPos{0};
    DimmedRoom room;
    float darkness = 0;   // of the room
    float textTimer = 0;  // seconds until it speaks
    bool wait = false;    // for the end of its words
    float dimLightsTween = 0;
};
