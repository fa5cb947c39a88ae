#pragma once
#include "engine/render/drawable.h"

class Light;
class VeilgateCracked;

/// The sealing of a crack in the world. A timeline moves `alpha` and `shakeAmount`; light, darkness
/// and the singularity follow.
class CrackSeal : public Component {
public:
    float alpha = 1;        // 1: as before, 0: all is dark
    float shakeAmount = 0;  // power of the shake
    Colour ambientColor;    // at alpha 0
    Ref<SceneObject> singularity;
    Curve singulartyCurve;  // its size over 1 - alpha
    Ref<Light> mainLight;
    float baseLightIntensity = 3.5f;
    Ref<Drawable> blackout;
    std::vector<Ref<VeilgateCracked>> cracks;

    void ClearSingularity();
    /// The cracks close.
    void CollapseSingularity();

    void onCreate() override;
    void onStep() override;
    void onLateFrame() override;

private:
    void shrink();
    Colour startAmbientColor;
    float collapseValue = 1;
    bool collapse = false;
};

/// Cracks that run out from where something has struck, farther with every blow.
class PulseCrack : public Component {
public:
    std::vector<Material> matList;  // one for each blow; the last one serves the rest
    Ref<SceneObject> hitPos;
    Curve curve;        // how far the pulse is, over its time
    float maxTime = 1;  // seconds of a pulse
    bool final = false;

    void Trigger();
    void ShakeX();
    void ShakeY();
    void EndShake();

    void onStart() override;
    void onFrame() override;

private:
    void pulse();
    void tremble();

    std::vector<Ref<Drawable>> renderers;
    Ref<SceneObject> root;  // of what trembles
    bool triggered = false;
    float tween = 0, endTween = 0;
    int index = 0;  // blows so far
};
