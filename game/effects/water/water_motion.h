#pragma once
#include "engine/engine.h"
#include "engine/render/material.h"

class Body;
class Drawable;

/// Drifting foam: moves the pattern of the holes in it.
class FoamControl : public Component {
public:
    float xSpeed = 0, ySpeed = 0;  // pictures a second
    float power = 1;               // 0: there is none left

    /// For one step each: the current carries it away, or it gathers again.
    void TurnOn();
    void TurnOff();

    void onStart() override;
    void onFrame() override;

private:
    Ref<Drawable> surface;
    Vec2 offset{0};
};

/// For a scene that tunes the rim of its water: gives its material and speeds a name.
class WaterRimControl : public Component {
public:
    Material waterRimMat;
    float overallSpeedMultiplier = 1, speed1 = 0, speed2 = 0, offset1 = 0, offset2 = 0;
};

/// Rings of water that shoot up one after another where something large has gone in.
class BigSplasher : public Component {
public:
    std::vector<Ref<SceneObject>> rings;
    float speed = 1;  // lives of a ring a second
    Curve curve;      // its height over its life
    float width = 5, height = 1;
    float randomHeightRange = 0.2f;   // share by which they differ
    float randomTimerRange = 0.025f;  // and how much sooner or later one follows, in lives

    void Play();
    /// The rings that are there end by themselves.
    void Stop() { playing = false; }

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    struct Ring {
        float tween = 0;    // of its life
        float yScaler = 0;  // how high it is among the others
    };
    std::vector<Ring> lives;
    std::size_t cap = 0;  // the latest one that has begun
    bool playing = false, started = false;
};

/// A floating thing that others push: it soon stops turning, and rocks in its own time.
class BouyMover : public Component {
public:
    void onStart() override;
    void onStep() override;

private:
    Ref<Body> body;
};

/// Tells the shaders where the player is, so that water and grass can give way.
class InteractionHolder : public Component {
public:
    void onFrame() override;
    void onDisable() override;
};
