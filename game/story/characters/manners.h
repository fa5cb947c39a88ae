#pragma once
#include "engine/engine.h"

class AILookAtIK;
class Animator;
class Light;
class ParticleSystem;

// What people do while they are about their business. The operations are called by their clips.

/// Somebody with a pot for a head: it spills, and boils over when he is angry.
class Pothead : public Component {
public:
    // --- Set by the scene
    Ref<ParticleSystem> spillParticles, angryParticles;
    bool startUmbrella = false;  // he holds one up

    void Anim_Spill();
    void Anim_EndSpill();
    void Anim_StartAngry();
    void Anim_EndAngry();

    void onStart() override;
    void onFrame() override;

private:
    float timer = 0;  // seconds until it has run out
};

/// Swells when it is triggered, until it bursts.
class PotheadTank : public Component {
public:
    // --- Set by the scene
    Curve scaleCurveX, scaleCurveY;  // its width and height meanwhile
    float maxTime = 1;               // seconds
    Ref<SceneObject> poof;           // a copy is left behind

    void Trigger() { go = true; }

    void onStart() override;
    void onFrame() override;

private:
    Ref<Light> theLight;  // reaches as far as it is wide
    bool go = false;
    float tween = 0;
};

/// Somebody at a typewriter: its carriage runs to the end of the line and is pushed back. A smoker
/// looks at his pipe when he draws on it.
class HallCrow : public Component {
public:
    // --- Set by the scene
    float endLineTime = 3, endLineTimeRandom = 2;  // seconds for a line, and up to so many more
    Ref<SceneObject> typingRoll;                   // the carriage
    bool smoker = false;
    bool slowTyper = false;

    void Anim_Smoke(int value) { smokeDrag = value != 0; }
    void Anim_ResetTyping() { resettingTyping = true; }
    void Anim_StartTyping();
    void Anim_StartReset();

    void onStart() override;
    void onFrame() override;

private:
    void type(float time);
    void beginLine();
    void smoke(float time);

    Ref<Animator> anim;
    Ref<AILookAtIK> ik;
    float endLineTimer = 0, endLineMaxTime = 0;  // seconds into this line, and all of it
    bool resettingTyping = false;
    bool smokeDrag = false;
    float smokeTween = 0;
};

/// Glances at something for a while, then goes on looking where he looked.
class BardControl : public Component {
public:
    Ref<SceneObject> tempTarget;

    void Anim_LookAtPoint(float lookTime);

    void onStart() override;
    void onFrame() override;

private:
    Ref<AILookAtIK> lookIk;
    Ref<SceneObject> baseTarget;
    bool alwaysLookPlayer = false;
    float timer = 0;  // seconds of the glance that are left
};

/// Eats, and spills some of it.
class SoupEater : public Component {
public:
    Ref<ParticleSystem> particles;
    int minValue = 2, maxValue = 5;  // drops: from the first up to one less than the second

    void Emit();
    void PlayEatSound();
};
