#pragma once
#include "engine/engine.h"

class Animator;
class SpringBone;

/// Turns with the wind of the level. Those that derive from it show how strong it is.
class WindObject : public Component {
public:
    float windStrength = 1;    // times that of the level
    bool rotateToWind = true;  // about the upright axis
    float offsetAngle = 0;

    void onFrame() override;

protected:
    float useWindStrength = 1;  // the level's wind times the factor above
};

/// A flag hangs down as far as there is no wind. Its animator has a layer "still" for that, and takes
/// "offset" and "noise".
class FlagControl : public WindObject {
public:
    float windNoise = 1;

    void onStart() override;
    void onFrame() override;

private:
    Ref<Animator> anim;
};

/// A plant that sways by its animator's "wind_strength", by night more gently.
class WindAnimationObject : public WindObject {
public:
    bool turnOffAnimsAtNight = false;
    float dayWind = 1, nightWind = 0.5f;

    void onStart() override;
    void onFrame() override;

private:
    Ref<Animator> anim;
    bool night = false;
};

/// Bends in the direction of the wind: its animator takes "north_south", "east_west" and "wind".
class CardinalWindObject : public WindObject {
public:
    float minAnimSpeed = 0.9f, maxAnimSpeed = 1.5f;
    float windTurbulanceRange = 0;  // a lull takes up to this share of the wind
    float windTurbulanceFreq = 1;   // seconds between two
    float swayTweenInTime = 0;      // seconds until its spring bone swings freely
    float m_distanceToCull = 20;    // rests farther away from the camera

    void onStart() override;
    void onFrame() override;

private:
    bool isFar() const;
    void bend();
    void changeTurbulence();

    Ref<Animator> anim;
    Ref<SpringBone> dBone;
    float dBoneDampTarget = 0, dBoneTween = 0;
    float windTurbTimer = 0;
    float windTurbulanceModifier = 1, useWindTurbulanceModifier = 1;
};
