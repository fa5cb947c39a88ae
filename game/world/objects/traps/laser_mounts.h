#pragma once
#include "game/effects/movers.h"

class BaseKey;
class TrapLaser;

/// Turns a laser after the player. Each time he is hurt it begins anew.
class LaserTracker : public Component {
public:
    // Set by the scene.
    Ref<TrapLaser> laser;
    Ref<BaseKey> startKey,
        endKey;              // follows him while the first one is unlocked and the other isn't
    float lerpSpeed = 0.1f;  // share of the way a step

    bool active = false;

    void Reset();

    void onStep() override;

private:
    void track(const SceneObject& player);
    void turnTo(float heading);

    static constexpr float rest = 180;
    float angle = rest;
    int pStartHealth = 0;  // the player's when the laser came on
};

/// A ring of lasers that turns faster with each of its switches that is unlocked. With the last one
/// they go out, the key on its object is unlocked, and the ring comes to rest.
class RotatorLaser : public Rotator {
public:
    // Set by the scene.
    std::vector<Ref<BaseKey>> linkedSwitches;
    float maxSpeed = 0;  // degrees a second

    void End();
    bool IsFinished() const { return finished; }

    void onStart() override;
    void onFrame() override;

private:
    float shareUnlocked() const;

    std::vector<Ref<TrapLaser>> lasers;  // all below it
    Ref<BaseKey> key;
    bool finished = false;
    float tween = 0;  // 1 to 0 while it comes to rest
    float startSpeed = 0;
};
