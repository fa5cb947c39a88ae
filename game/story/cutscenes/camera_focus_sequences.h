#pragma once
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/world/signals/base_lock.h"

class ButtonTarget;
class CameraFocusObject;
class GameRoom;

// Locks that show the player something with the camera when their keys are unlocked, and let him
// wait meanwhile. What was unlocked in an earlier visit isn't shown again.

/// Plays a strength over time into the focus on the same object.
class CameraFocusObject_Unlock : public BaseLock {
public:
    Curve focusStrength;
    float maxTime = 3;  // seconds
    bool lockPlayerInput = false;

    void doLoadCheck() override;
    void doUnlock() override;
    void onStart() override;
    void onFrame() override;
    void onDisable() override;

private:
    Ref<CameraFocusObject> focus;
    float timer = 1;  // from 0 to 1 while it plays
    bool played = false;
};

/// Cuts to a place, perhaps in another room, and back.
class CameraFocusTrigger : public BaseLock {
public:
    Ref<GameRoom> targetRoom;
    float focusTime = 3;      // seconds for which the place is shown
    float blackOutTime = 0;   // more seconds in the dark
    Ref<SceneObject> p1, p2;  // both set: the camera goes from one to the other
    Curve movementCurve;
    std::vector<Ref<BaseKey>> specialKeys;  // all unlocked: it is shown for `specialTime`
    float specialTime = 3;

    void doLoadCheck() override;
    void Unlock(bool force) override;
    void doUnlock() override;
    void onStart() override;
    void onFrame() override;
    void onDisable() override;

private:
    enum class Phase { fadingOut, showing, fadingBack, back, done };
    void next();
    void show();
    void comeBack();
    void move();
    void fade(bool out) const;
    static void followPlayer(bool on);
    void letGo();

    Ref<GameRoom> thisRoom;
    Ref<BaseKey> finishedKey;  // on the same object: unlocked at the end
    Vec3 focusPos{0}, oldCamPos{0};
    float movementTween = 0, timer = 0;
    Phase phase = Phase::fadingOut;
    bool isAway = false;  // the player is hidden and the rig stands still
};

/// Glides from the player to its object, and then lets the camera ease back.
class CameraFocusTriggerMove : public BaseLock {
public:
    float focusTime = 3;  // seconds of the way
    Curve movementCurve;
    bool pauseInput = true;
    bool movingTarget = false;

    void forceOpen() override;
    void Unlock(bool force) override;
    void doUnlock() override;
    void onFrame() override;
    void onDisable() override;

private:
    void move();
    void letGo();
    Vec3 place{0};  // of what is shown
    float movementTween = 0, timer = 0;
    bool isMoving = false;
    bool isOver = false;
};

/// Draws the camera to its object, lets somebody speak there, and lets it go again.
class CameraFocusCutscene : public BaseLock {
public:
    Ref<ButtonTarget> targetSpeech;
    float speechDelay = 0;  // seconds after the camera is there
    float moveTime = 1;     // seconds of the way there and back, in real time
    Curve movementCurve;
    float maxStrength = 1;
    Ref<BaseKey> finishedKey;

    void doUnlock() override;
    void onStart() override;
    void onFrame() override;
    void onDisable() override;

private:
    enum class Phase { idle = 0, there = 1, back = 3 };
    void speak();
    void setPhase(Phase next);
    void letGo();
    CameraMovementControl::CamFocusPoint camFocusPoint;
    float movementTween = 0;
    Phase phase = Phase::idle;
    bool didUnlock = false, didTrigger = false;
};
