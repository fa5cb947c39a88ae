#pragma once
#include "engine/engine.h"

class Animator;
class CookieGenerator;
class Drawable;
class Light;
class ParticleSystem;

// What the old crow's scenes consist of.

/// A crack in the world: opens as soon as it is there, bursts in white, and then only flickers.
class CrackDoor : public Component {
public:
    // --- Set by the scene
    Curve openCurve;    // how much of it is still shut, 1 to 0
    float maxTime = 1;  // seconds until it is open
    Ref<SceneObject> activateObj;
    Ref<SceneObject> spirits, endDoor, rotateTrans;  // for PlaceSpirits
    float wobbleFreq = 0;  // above 0: jumps at least every so many seconds
    float minValue = 0.01f, maxValue = 0.08f;
    Ref<CookieGenerator> cookieGen;  // draws its light on the ground; may be none

    bool didBurst = false;

    void Trigger() {}
    /// Round the player, who turns as `rotateTrans` stands.
    void PlaceSpirits();

    void onStart() override;
    void onFrame() override;

private:
    void burst();
    void wobble(float time);
    void cut(float amount);

    Ref<Drawable> mRend;
    Ref<Light> theLight;
    float tween = 0;
    float crackShakeTimer = 0, sineValue = 0;
};

/// The crow strikes the player down.
class CrowSmack : public Component {
public:
    Ref<SceneObject> impact;

    void Smacked();
    void SmackImpact();
};

/// A crow's spirit dissolves; what remains is his crown, which hops to whoever wears it next.
class CrowSpiritGlow : public Component {
public:
    // --- Set by the scene
    Ref<Drawable> mesh;
    Ref<SceneObject> dissolvePoint;  // from where it spreads
    float dissolveSpeed = 1;         // units a second
    Ref<ParticleSystem> pSys;        // while it dissolves; may be none
    Ref<SceneObject> crown, crownParent;
    Curve crownLerpCurve, crownJumpCurve;  // its way, and how high it hops

    void StartDissolve() { doDissolve = true; }
    void CrownEnd();

    void onEnable() override;
    void onFrame() override;

private:
    void updateMaterial();
    void updateDissolve(float time);
    void updateCrown(float time);

    float dissolve = 20;  // units around the point that are left
    bool doDissolve = false, didEnd = false;
    float endTimer = 0;
    bool crownPhase = false;
    float crownStartTween = 0;
    Pose startCrown;
};
