#pragma once
#include "game/world/signals/base_lock.h"

class Animator;
class ButtonTarget;
class GameRoom;

/// Locks that make one plain thing happen to other objects. None of them takes it back when the
/// keys are locked again; each does it anew when they are unlocked once more.

/// Switches objects on or off.
class DecisionLock : public BaseLock {
public:
    std::vector<Ref<SceneObject>> objectList;
    bool turnOn = false;      // the state that they get
    bool onLoadOnly = false;  // only when the keys are unlocked at the start

    void forceOpen() override { doUnlock(); }
    void doUnlock() override;

    void onStart() override;

protected:
    virtual bool isUnlockedAtStart() const { return KeysAreUnlocked(); }
    void switchObjects() const;
};

/// The same with more to choose.
class ActivationLock : public DecisionLock {
public:
    bool checkOnDisable = false;      // once more when this component is switched off
    bool immediateKeyChecks = false;  // the start asks the save record, not the keys
    bool ignoreKeyIds = false;        // what was opened before counts as opened just now

    bool shouldUnlockImmediate() const override;

    void onDisable() override;

protected:
    bool isUnlockedAtStart() const override;
};

/// Tells the animator on its object once, and is gone. One that was open before only plays its state.
class AnimationLock : public BaseLock {
public:
    std::string unlockTrigger;  // a trigger; with a transition time a number that goes from 0 to 1
    float transitionTime = 0;   // seconds
    std::string openState;      // that the animator is in when it was open before; may be none

    float tween = 0;
    bool activeTween = false;

    void forceOpen() override;
    void doUnlock() override;

    void onStart() override;
    void onFrame() override;

private:
    Ref<Animator> anim;
};

/// Starts whatever on these objects waits for "DoActivateTrigger".
class TriggerLock : public BaseLock {
public:
    std::vector<Ref<SceneObject>> receiveSignal;

    void doUnlock() override;
};

/// Works a target as the player would.
class KeyButtonTrigger : public BaseLock {
public:
    Ref<ButtonTarget> target;

    void doUnlock() override;
};

/// Calls an operation of an object by its name.
class MessageTrigger : public BaseLock {
public:
    Ref<SceneObject> target;
    std::string message;

    void doUnlock() override;
};

/// Puts one copy of a template in its place, also when it was open before.
class SpawnOnUnlock : public BaseLock {
public:
    Ref<SceneObject> templateToSpawn;
    Ref<GameRoom> room;  // that it belongs to; none: the current one
    SaveKey keyId;       // for a CollectableKey

    bool didUnlock = false;

    void forceOpen() override { doUnlock(); }
    void doUnlock() override;
};
