#pragma once
#include "engine/engine.h"
#include "game/effects/lights/dimmed_room.h"

class Animator;
class BaseKey;
class CameraFocusObject;
class Drawable;
class Item_HeartContainer;

/// A small altar that darkens the room, glows up and hands the player the shard below it. Its scene
/// calls its steps. The key below it remembers that; then its eyes glow for good.
class CrowShrine : public Component {
public:
    // --- Set by the scene.
    std::vector<Ref<Drawable>> eyes;  // share the first one's material
    Colour glowColor = Colour::white;
    Colour glowAmbience;  // the ambient light while it is dark
    float glowIntensity = 2;
    Curve glowCurve, lineGlowCurve;  // of the eyes, and of what is hidden of the shrine's lines
    float glowTime = 1;              // seconds
    Ref<Drawable> shrine;
    std::vector<Ref<Light>> roomLights;  // that it dims; none: all
    std::string animControl;             // the animator's data once it is used
    float sinePower = 0.2f;              // share of the glow that pulses
    float preCollectTime = 2;            // seconds in which it gets dark

    // --- State
    bool inside = false;  // it glows
    bool finished = false;

    // Called by its scene.
    void StartLightFade();
    void StartGlow();
    void EndShrine();
    void forceLightsOn();

    void onStart() override;
    void onFrame() override;

private:
    void standUsed();
    void showEyes(float emission);
    void glowUp(float time);

    DimmedRoom room;
    Ref<BaseKey> theKey;
    Ref<CameraFocusObject> camFocus;
    Ref<Animator> anim;
    Ref<Item_HeartContainer> item;
    float tween = 0, lineGlow = 0;
    float preCollectTween = 1, finTween = 0;  // from light to dark, and back
    float sineValue = 0;                      // radians
};
