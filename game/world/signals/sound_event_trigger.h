#pragma once
#include "engine/audio/sound_name.h"
#include "game/world/signals/base_lock.h"

/// A volume that posts a sound event or sets an audio state when the player comes in, or when its
/// keys unlock.
class SoundEventTrigger : public BaseLock {
public:
    // Set by the scene.
    SoundName id;         // the event, posted on the player
    std::string stateId;  // the state group
    std::string setStateTo;
    bool onlyOnce = true;  // entering counts once
    bool resetOnlyOnceOnDisable = false;
    bool collisionOnly = false;    // the keys only arm it
    bool forcePlayOnLoad = false;  // posts the event when the level is up, too

    void Trigger();

    void onLateFrame() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerStay(Collider& other) override;
    void onTriggerExit(Collider& other) override;
    void onDisable() override;

    void doUnlock() override;

private:
    bool isArmed() const;

    bool didPlayOnLoad = false;
    bool triggered = false;
    int colliderCount = 0;  // of the player's: those that came in while it was armed
};

/// Sets an audio state when its keys unlock, and when they were unlocked in an earlier visit.
class AudioStateLock : public BaseLock {
public:
    std::string stateId, newState;

    void doUnlock() override;
    void forceOpen() override;
};
