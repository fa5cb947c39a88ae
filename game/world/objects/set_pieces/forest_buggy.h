#pragma once
#include "game/places/arrival_place.h"

class Animator;
class BaseKey;
class Body;
class LineRenderer;
class RangedActivationCheck;

/// A giant beetle on a rope, which carries the player from one level to another: he steps on, it
/// climbs down out of sight, and the one of the same id in the other level climbs up with him. It can
/// also wait below until a key calls it.
class ForestBuggy : public Component, public ArrivalPlace {
public:
    // --- Set by the scene
    std::string doorId;  // its own, and that of the other one
    std::string targetScene;
    Ref<SceneObject> start;                   // where it waits
    Ref<SceneObject> cameraSpawnPoint;        // of who arrives; none: `start`
    Ref<SceneObject> ropeStart;               // the rope's upper end
    Ref<BaseKey> fireKey;                     // it waits below while this is locked; may be none
    bool invertDirection = false;             // climbs down forwards
    Ref<RangedActivationCheck> rangeChecker;  // may be none

    // --- Set by the template
    Ref<BaseKey> startKey;      // unlocked while the player stands on it, where who arrives appears
    Ref<SceneObject> barriers;  // keep him on it
    Ref<SceneObject> leftHand, rightHand;
    Curve moveCurve;            // of one step
    float moveStepTime = 0.8f;  // seconds
    float stepDistance = 2.5f;
    float sagDistance = 2;  // it hangs so far below its grip

    bool isMoving = false;

    void Trigger();
    void Stop();

    // --- Told by its clips
    void Anim_SetHand(int value);
    void Anim_HalfGrab();

    Claim claim(const Arrival& arrival) const override;
    void takeIn(const Arrival& arrival) override;

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;

private:
    void placeBelow(float way);
    void holdPlayer();
    void hang(float sign);
    void climb();
    void wait();
    void leave();
    void walk();
    void sound(std::string_view name);

    Ref<Animator> anim;
    Ref<Body> body;
    Ref<LineRenderer> rope;
    Vec3 startPos{0}, camSpawnPos{0};
    Vec3 direction{0};  // down the rope
    Vec3 stepPoint{0};  // its grip at the last step
    float timer = 0;    // part of the present one

    bool spawnHere = false;  // the player arrives on it
    bool offscreen = false;  // waits below
    bool climbUp = false;    // else it leaves with the player
    bool usedOnce = false;   // since the player last stepped off
    bool didInit = false;
    float spawnLockTimer = 0;  // seconds for which player and camera are held
    float idleTimer = 0;       // until it may move again
    float startFadeTimer = 0;  // until the level ends

    bool walkingUp = false;
    Ref<SceneObject> currentHandBone;  // that holds the rope
    Vec3 ropePos{0};
};
