#pragma once
#include "engine/engine.h"

class Animator;
class BaseKey;
class Body;
class Drawable;
class TrapLaser;

/// An eye with a laser. It wakes when its start key is unlocked and looks at the player, and
/// collapses when its end key is. The key on its object is unlocked while it is awake: its laser can
/// wait for that.
class EyeLaser : public Component {
public:
    // Set by the scene.
    Ref<BaseKey> startKey, endKey;
    Ref<SceneObject> eyeBone;       // what looks at him, along its forward axis
    float rotationTime = 1;         // seconds for most of a turn
    float extraElevationAngle = 0;  // looks so many degrees higher than at his feet
    Colour glowColor = Colour::white;
    float maxGlow = 2;

    bool awake = false;
    bool alive = true;

    /// Called by its clip at the end of waking.
    void Anim_WokeUp();

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;

private:
    void wake();
    void watch();
    void sleep();
    void die();
    void freezeWreck();
    void followPlayer();
    void fallAsleep();
    void showEye();
    void updateGlow();

    Ref<Animator> anim;
    std::vector<Ref<Drawable>> renderers;
    std::vector<Ref<Body>> bodies;  // what it falls into
    Ref<BaseKey> startedKey;
    Ref<TrapLaser> laserBeam;
    Vec3 eyePlace{0};       // of the bone, below its parent
    bool action = false;    // looks at the player
    bool sleepanim = true;  // its lids are closed or closing
    float angle = 0, elevationAngle = 0;
    float startAngle = 0;  // where it looked when it woke
    float recoil = 0;
    bool recoiled = false;  // once each time it wakes
    float glowPower = 0;
    float deadTimer = 0;
};
