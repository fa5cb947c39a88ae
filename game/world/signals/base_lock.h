#pragma once
#include "game/core/base_key.h"

/// Watches keys and opens while they are unlocked. What opens is up to the class that derives from
/// it: a door, a platform, a battle. It stores nothing: its keys do.
///
/// A lock whose keys are unlocked in the save record is forced open in its first frame, so that
/// nothing that was opened in an earlier visit opens again before the player's eyes.
class BaseLock : public Component {
public:
    std::vector<Ref<BaseKey>> key;  // empty places don't count
    bool invertLock = false;        // open while the keys are not unlocked
    bool useOrSwitch = false;       // one key is enough
    float baseUnlockDelay = 0;      // seconds for which the keys must stay unlocked before it opens

    bool unlocked = false;
    float delayTimer = 0;  // seconds for which they have
    bool doneLoadCheck = false;

    virtual void doLoadCheck();
    /// Puts what the lock drives into its open end state, without any show.
    virtual void forceOpen() { hasOpenState = false; }
    virtual bool shouldUnlockImmediate() const;
    virtual void Unlock(bool force);
    /// Starts the opening: once each time the lock opens, unless it is forced.
    virtual void doUnlock() {}
    /// Comes in every frame in which the lock is closed.
    virtual void doLock() {}

    /// By the keys' present flags.
    bool KeysAreUnlocked() const;
    /// By the save record, in which a key without an id counts as unlocked.
    bool KeysAreUnlockedImmediate() const;
    bool shouldUnlock() const { return KeysAreUnlocked() != invertLock; }
    /// The lock itself, not its keys.
    bool IsLocked() const { return !unlocked; }
    bool IsUnlocked() const { return unlocked; }
    void Lock();

    void onFrame() override;

private:
    template <class Test>
    bool testKeys(Test isUnlocked) const;
    void reportKeysWithoutId() const;
    bool hasOpenState = true;  // there is something to force
};
