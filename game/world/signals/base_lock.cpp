/*
 * Turns the state of several keys into one open or closed state, frame by frame. The first frame
 * also asks the save record and may force the lock open. The keys' flags then decide: Unlock waits
 * out the delay and calls doUnlock once for each opening, and Lock calls doLock in each frame
 * whose keys say closed.
 */
#include "game/world/signals/base_lock.h"

#include "engine/core/living.h"
#include "game/core/game_save.h"

COMPONENT(BaseLock, Component, FIELDS(key, invertLock, useOrSwitch, baseUnlockDelay))

void BaseLock::onFrame() {
    if (!doneLoadCheck) doLoadCheck();
    if (shouldUnlock())
        Unlock(false);
    else
        Lock();
}

void BaseLock::doLoadCheck() {
    if (shouldUnlockImmediate()) {
        Unlock(true);
        forceOpen();
        if (hasOpenState) reportKeysWithoutId();
    }
    doneLoadCheck = true;
}

/// What they forced open may stay so, though nobody has unlocked them yet.
void BaseLock::reportKeysWithoutId() const {
    for (BaseKey& one : living(key))
        if (one.uniqueId.empty() && one.IsLocked())
            logInfo("Forced open: ", object().path(), ", its key has no id: ", one.object().path());
}

void BaseLock::Unlock(bool force) {
    if (unlocked) return;
    if (delayTimer < baseUnlockDelay) {
        delayTimer += Clock::frameTime();
        return;
    }
    unlocked = true;
    if (!force) doUnlock();
}

void BaseLock::Lock() {
    // An interruption starts the wait anew.
    delayTimer = 0;
    unlocked = false;
    doLock();
}

template <class Test>
bool BaseLock::testKeys(Test isUnlocked) const {
    // The first key that settles the matter ends the search: a locked one when all are needed, an
    // unlocked one when one is enough. Without keys the result is true in the first case and false
    // in the second.
    for (BaseKey& one : living(key))
        if (isUnlocked(one) == useOrSwitch) return useOrSwitch;
    return !useOrSwitch;
}

bool BaseLock::KeysAreUnlocked() const {
    return testKeys([](const BaseKey& one) { return one.active; });
}

bool BaseLock::KeysAreUnlockedImmediate() const {
    const std::shared_ptr<GameSave> save = GameSave::GetSaveData();
    return testKeys([&](const BaseKey& one) { return save->IsKeyUnlocked(one.uniqueId); });
}

bool BaseLock::shouldUnlockImmediate() const { return KeysAreUnlockedImmediate() != invertLock; }
