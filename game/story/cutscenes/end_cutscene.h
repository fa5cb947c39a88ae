#pragma once
#include "engine/engine.h"

class Drawable;
class Light;
class ParticleSystem;

/// The end of whoever lies below this: cracks spread over him from the beginning, then he glows up and
/// dissolves. A key hole loses its power, flickers and goes out, and with it all colours.
class EndCutscene : public Component {
public:
    // --- Set by the scene
    Curve glowCurve, dissolveCurve;  // how much he glows, and how much of him is gone, from 0 to 1
    float glowTime = 1, dissolveTime = 1;                // seconds
    std::vector<Ref<ParticleSystem>> dripParticles;      // until he dissolves
    std::vector<Ref<ParticleSystem>> dissolveParticles;  // from then on
    Ref<SceneObject> keyHole;
    Colour pinkKeyColor, blueKeyColor;    // with its power, and without
    Ref<Light> keyHoleLight;              // shines as the key hole does; may be none
    std::vector<Ref<SceneObject>> world;  // loses its colours, too, and so does the ambient light

    // --- Told by the timeline
    void StartDissolve();
    void Anim_Drop();
    void LoseSoulPower();
    void LightsOut() { flashOff = true; }

    void onStart() override;
    void onFrame() override;

private:
    void stopDripping() const;
    void updateBody(float time);
    void updateKeyHole(float time);
    void flicker(float time);
    void drain(float time);
    void lightKeyHole(Colour colour) const;

    std::vector<Ref<Drawable>> renderers, worldRenderers;
    std::vector<std::pair<Ref<Light>, Colour>> worldLights;  // and their own colours
    Ref<Drawable> keyHoleMesh;
    float crackValue = 0.01f;
    bool startedDissolve = false;
    float glow = 0, dissolve = 0;  // 0 to 1
    float keyHoleFadeTween = 0;    // 1: its full power
    bool flashOff = false;
    float flashTween = 0;                 // 1: it has gone out
    float flashTimer = 0, flashFreq = 0;  // seconds since it last changed, and until it does
    bool flashState = false;
    float flashPower = 0, targetFlashPower = 0;
    float saturation = 0;  // 1: no colour is left
    Colour ambience;       // before that
};
