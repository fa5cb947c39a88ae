#pragma once
#include "engine/engine.h"

/// The one place through which the game touches the effects over the whole picture. It sits on the
/// camera's object, beside the effects.
class PostprocessingControl : public Component {
public:
    static inline Ref<PostprocessingControl> instance;  // on the camera that was switched on last

    /// The player's, which hold for every camera.
    void TakeSettings();
    void SetAAState(bool on);
    bool GetAAState() const;
    /// Anti-aliasing and depth of field have no switch but the settings'.
    void Toggle_AA() { TakeSettings(); }
    void Toggle_DoF() { TakeSettings(); }
    void Toggle_AO() { SetAOState(!GetAOState()); }
    void SetAOState(bool on);
    bool GetAOState() const;
    /// Depth of field stays off.
    void SetDofState(bool /*on*/) {}
    bool GetDofState() const;
    void SetChromatic(bool on);
    /// Switches it off, whatever the value.
    void SetChromaticValue(float /*value*/) { SetChromatic(false); }
    /// Keeps it off for so long, whatever the value.
    void ShakeChromatic(float value, float time);
    /// How much of the colours is gone.
    void SetGrayscale(float share);

    // --- Fog in the depths
    /// With a fade it goes there frame by frame, and off at its end if nothing is left to be seen.
    void SetFogColor(Colour color, float fadeTime);
    void SetFogState(bool on);
    void SetFogVoidColor(Colour color);
    /// Below the camera.
    void SetFogStartDistance(float distance);
    void SetFogMaxDistance(float distance);
    /// How large its billows are.
    void SetFogRotationValue(float value);

    // --- What the picture is focused on, eased from one thing to the next. It shows only while depth
    // of field is in use.
    float defaultDofFocusDistance = 0;  // with nothing to focus on
    float shortFocalLength = 90;        // with something
    Ref<SceneObject> focusObject;

    void SetFocusPoint(const Ref<SceneObject>& focus, float speed);
    SceneObject* GetFocusPoint() const { return focusObject.get(); }
    void SetFocalLength(float length) { shortFocalLength = length; }
    void SetDofActive(bool active);
    void ResetDof();
    /// At once.
    void ForceResetDof();
    /// For this frame.
    void OverrideDofValues(float distance, float focalLength);

    /// The world is out of joint: a shake without end, and whatever comes with it.
    void staticEffect(bool turnOn);
    Ref<SceneObject> turnOnThisToo;

    void onCreate() override;
    void onEnable() override;
    void onStart() override { TakeSettings(); }
    void onFrame() override;

private:
    static constexpr float farFocalLength = 300, nearFocalLength = 90;
    void showFocus(float distance, float length);
    Routine fadeFog(Colour color, float fadeTime);
    float focusDistance = 0, focalLength = farFocalLength;
    float dofSpeed = 1;
    float chromaShakeTimer = 0;  // seconds
    bool overrideThisFrame = false;
};
