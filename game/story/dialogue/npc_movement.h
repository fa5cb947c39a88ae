#pragma once
#include "engine/scene/call_list.h"
#include "game/actors/movement/character_movement_control.h"

class AI_Pathfinder;
class Animator;
class BaseKey;
class ButtonTarget;
class Drawable;

/// Walks a talking character along his route, once: hidden until he is triggered, gone when he has
/// arrived. A BaseKey beside him remembers that.
class NPCMovement : public CharacterMovementControl {
public:
    struct WalkPoint {
        Ref<SceneObject> point;
        float range = 2;       // distance at which he has arrived; at least 2
        CallList eventToCall;  // what he does then
    };

    // --- Set by the scene
    std::vector<WalkPoint> points;
    bool externalActivation = false;  // a lock's "DoActivateTrigger" doesn't start him
    bool startVisible = false;
    bool stayActive = false;                  // he stays where he has arrived
    bool lockBodyMovementUntilStart = false;  // nobody can push him
    float npcAccel = 1;                       // of his steps, a second
    float npcRotationSpeed = 15;

    bool moving = false;
    int currentPointIndex = 0;

    void Trigger();
    void DoActivateTrigger();
    void StartMovement();
    void StopMovement();
    void Resume();
    /// Goes on to the next point after so many seconds, wherever he is.
    void Wait(float seconds) { waitTimer = seconds; }
    /// Triggers it, and goes on when it has done its work.
    void WaitForTarget(SceneObject* target);
    void SetMaxSpeed(float v) override { maxSpeed = v; }
    void SetVisible(bool visible);
    /// Until he has arrived, or is gone.
    void StopPlayer();
    void PlayerFaceNPC();

    void onStart() override;
    void onStep() override;
    void onDisable() override;

private:
    void watchFeet(float time);
    void followRoute(float time);
    void next();
    void letPlayerGo();
    void animateSpeed(float goal, float change);

    Ref<Animator> anim;
    Ref<AI_Pathfinder> path;
    Ref<BaseKey> endKey;
    Ref<ButtonTarget> trackTarget;
    float currentSpeedPercent = 0;
    bool wasInAir = false;
    float landTimer = 0, waitTimer = 0;  // seconds
};
