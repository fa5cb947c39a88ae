#pragma once
#include "game/core/button_target.h"

class ButtonPromptArea;
class Light;
class MeshRenderer;

/// A door that is there only at night, while the player is near. Worked, it opens in a flash of
/// moonlight, and the wall behind it is gone.
class MoonDoor : public ButtonTarget {
public:
    // --- Set by the scene.
    Ref<MeshRenderer> mRend, mDoor;  // its frame and its leaf
    float glowPulseSpeed = 1;        // radians a second
    float glowMax = 1;
    float sinePower = 0.3f;    // share of the glow that pulses
    float maxSpawnTime = 1;    // seconds in which it takes shape
    Curve tweenInCurve;        // how much of it is there
    Ref<SceneObject> shadows;  // in the doorway: they sink while it opens
    Ref<SceneObject> wall;     // gone once it is open; may be none
    Ref<Light> theLight;
    Colour flashColor;
    Ref<ButtonPromptArea> prompt;

    // --- State
    float alpha = 0;              // of the frame, 0 to 1
    float doorOpen = 0;           // of the leaf's light
    float doorOpenScale = -0.4f;  // of the shadows; they wait a moment
    bool nightMode = true;

    void Trigger() override;

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onTriggerStay(Collider& other) override;

private:
    void checkNight();
    void openUp(float time);
    void takeShape(float time);
    void showFrame(float time);
    void showLeaf(float time);
    Vec3 shadowScale{1};
    float sineValue = 0, useSine = 0;
    float glowOn = 0;  // of the leaf
    bool didFlash = false;
    int enterCount = 0;  // steps for which the player still counts as near
};
