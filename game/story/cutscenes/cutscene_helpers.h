#pragma once
#include "engine/engine.h"
#include "game/world/signals/base_lock.h"

class Animator;
class CameraBrain;
class LookAtSolver;
class ShortcutDoor;
class Timeline;
struct TimelineTrack;

// Small things that timelines and their scenes lean on.

/// Gives a cutscene's timeline what lives outside of its scene: the game's camera for the track
/// "Camera", and the player's animator for the tracks that nobody is bound to.
class CameraRigInitialiser : public Component {
public:
    void FixCameraRigBindings();
    void SetCamTrackActive(bool value);
    void UnbindPlayerAnim();
    void UnbindAnimator(std::string_view nameId);
    void BindPlayerAnimator();

    void onFrame() override;

private:
    Ref<Timeline> dir;
    Ref<CameraBrain> brain;
};

/// Sends "Trigger" to the target some time after its keys were unlocked; never for keys of an
/// earlier visit.
class DelayedTrigger : public BaseLock {
public:
    float delayTime = 0;  // seconds
    Ref<SceneObject> target;

    void onStart() override;
    void onStep() override;
};

/// Fires an animator's trigger some time later, in real time.
class DelayedAnimation : public Component {
public:
    float delay = 0;      // seconds
    bool player = false;  // the player's animator
    Ref<Animator> animator;

    void Trigger(std::string_view name);

    void onFrame() override;

private:
    std::string animName;
    float timer = 0;
};

/// Sends a message whenever it is switched on.
class CutsceneEvent : public Component {
public:
    Ref<SceneObject> target;
    std::string eventName;

    void onEnable() override;
};

/// Lets a timeline's fields focus the picture.
class DofAnimator : public Component {
public:
    float distance = 0, focalLength = 0;
    bool active = false;

    void onLateFrame() override;
};

/// Puts the player somewhere; the camera stays.
class ForcePlayerLocation : public Component {
public:
    Ref<SceneObject> newPos;
    bool forceRotation = true;

    void ForcePos();
};

class RemoteActivator : public Component {
public:
    Ref<SceneObject> target;

    void TurnOn();
    void TurnOff();
};

/// Keeps all doors from rising out of the ground.
class RebellionCutscene : public Component {
public:
    std::vector<Ref<ShortcutDoor>> allDoors;

    void CloseAll();
};

class LookAtObject : public Component {
public:
    Ref<SceneObject> lookAtObject;

    void onFrame() override;
};

/// Lets a head in a cutscene turn to its target and away again.
class IKCutscene : public Component {
public:
    Ref<SceneObject> target;
    float lerpSpeed = 1;  // share of the way a second

    void SetTarget(SceneObject* t);
    void SetWeight(float w) { targetWeight = w; }

    void onStart() override;
    void onFrame() override;

private:
    Ref<LookAtSolver> lookIk;
    float targetWeight = 1, weight = 0;
};

/// A part of a bus: it rattles, or rolls as far as the bus drives.
class BusPart : public Component {
public:
    bool shake = false;
    float rotSpeed = 0;  // units to each side; degrees a unit

    void onStart() override;
    void onFrame() override;

private:
    Vec3 initialPos{0}, oldPos{0};
    float angle = 0;
};
