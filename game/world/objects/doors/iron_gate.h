#pragma once
#include "game/core/button_target.h"
#include "game/world/signals/base_lock.h"

class Animator;
class Body;
class ButtonPromptArea;
class GameRoom;
class MeshRenderer;
class Shine;
class SoundEventTrigger;

/// One spike before an iron gate: shuffles aside and drops.
class IronSpike : public Component {
public:
    // Set by the scene.
    Vec3 endPos{0};   // how far aside
    Curve dropCurve;  // its height on the way

    float maxDropTime = 0, timer = 0, alignTimer = 0;  // seconds

    void Drop(float seconds);
    bool IsFinished() const { return dropped && timer <= 0; }

    void onStart() override;
    void onFrame() override;

private:
    Vec3 startPos{0};
    bool dropped = false;
};

/// The padlock of an iron gate: bursts off, lies there for a moment and dissolves.
class IronLock : public Component {
public:
    // Set by the scene.
    Ref<SceneObject> burstEffect;
    Ref<SoundEventTrigger> soundTrigger;

    void PopLock();

    void onStart() override;
    void onFrame() override;

private:
    void dissolve(float time);
    Ref<Body> body;
    Ref<MeshRenderer> mesh;
    float delayTimer = 0, killTimer = 0;  // seconds until it dissolves, and until it is gone
    Ref<GameRoom> currentRoom;            // in which it burst
};

/// A barred gate. When its lock opens, the padlock bursts off, the spikes below it drop, then the
/// whole gate moves out of the way. One that was opened before isn't there any more.
class IronGate : public BaseLock {
public:
    // Set by the scene.
    float unlockTime = 1;                         // seconds of the gate's own way
    Curve unlockCurve = Curve::ease(0, 1, 1, 0);  // how much of it is left
    Vec3 endPos{0};                               // the way, backwards
    float spikeDropTime = 1;                      // seconds
    Ref<IronLock> mainLock;                       // may be none

    float popLockTimer = 0;  // seconds until the spikes drop
    float timer = 0;         // seconds left of its way
    bool dropped = false;    // the spikes have, and it moves

    void PopLock();

    /// Only once, whatever its keys do later.
    void doUnlock() override {
        if (!std::exchange(popped, true)) PopLock();
    }

    void onStart() override;
    void onFrame() override;

private:
    void unlockGate();
    void move();
    std::vector<Ref<IronSpike>> spikes;
    Vec3 startPos{0};
    bool popped = false;
};

/// The lever of an iron gate. It can be pulled once the lock on its object is open, and then unlocks
/// the key there.
class IronPullSwitch : public ButtonTarget {
public:
    // Set by the scene.
    float unlockDelay = 1;      // seconds from the pull to the key
    bool targetHasLock = true;  // its gate has a padlock

    bool prepped = false;  // it can be pulled
    float delay = 0;

    void Trigger() override;
    bool IsPreppingToPop() const { return delay > 0; }

    void onStart() override;
    void onStep() override;

private:
    void SetPrepped();
    void offer(bool on) const;
    void pull() const;
    Ref<Animator> anim;
    Ref<BaseLock> lockComponent;
    Ref<BaseKey> keyComponent;
    Ref<ButtonPromptArea> area;
    Ref<Shine> shineScript;
};
