#pragma once
#include "engine/engine.h"

class Animator;
class Drawable;
class LineRenderer;

/// A giant eye. Its gaze jumps about, its pupil widens and narrows, and it can make the picture
/// tremble.
class TruthEye : public Component {
public:
    // --- Set by the scene
    Ref<SceneObject> lookTargetTwitch;      // jumps about its parent
    Ref<SceneObject> lookTargetTwitchLerp;  // follows that one; the eye looks at it
    float twitchLerp = 12;                  // how fast: share of the way a second
    float twitchMaxDist = 1;
    float twitchMinTime = 0.3f, twitchMaxTime = 2;  // seconds between two jumps
    Curve chromaCurve;                              // of the colours' shift, over a pulse
    float rotSpeed = 0.4f;

    // --- Clips may set these
    float dilation = 0;          // of the pupil, 0 to 1
    bool canAutoDilate = false;  // then the eye sets it by itself

    void SetRotSpeed(float value);
    void SetDilation(float value);
    void PulseChromatic();
    /// Its gaze is there at once.
    void Cut();

    void onStart() override;
    void onFrame() override;

private:
    void dilate();
    void twitch();
    void fadeChroma();

    Ref<Animator> anim;
    float dilationInternal = 0, targetDilation = 0;
    bool wasCutsceneDilating = true;
    float chromaTween = 0;  // 1 at a pulse
    float twitchTimer = 0, currTwitchWait = 0;
};

/// Dissolves a mesh as a clip tells it.
class TruthPreEye : public Component {
public:
    Ref<Drawable> mesh;
    float startDissolve = 0, endDissolve = 1;
    Curve curve;
    float tween = 0;  // set by the clip

    void onStart() override;
    void onFrame() override;
};

/// Lines of light that shoot from all sides into its centre, in its x-y plane.
class TruthParticleLines : public Component {
public:
    std::vector<Ref<LineRenderer>> lines;  // their points move with the object; used in turn
    float maxRadius = 10;
    float timeBetweenPulses = 0.25f;  // seconds
    float maxTime = 1;                // seconds of one line
    float maxWidth = 6;

    void onStart() override;
    void onFrame() override;

private:
    struct Ray {
        float life = 0;  // from 1 to 0
        Vec3 start{0};
    };
    void startLine();
    void move(Ray& ray, LineRenderer& line) const;

    std::vector<Ray> rays;
    float timer = 0;
    std::size_t index = 0;
};
