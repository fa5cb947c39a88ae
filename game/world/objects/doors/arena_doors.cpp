/*
 * Slides a door between its shut place and an offset, with flags for the direction and a tween for
 * the progress. The base class does the moving, and calls didLock or didUnlock at the end of each
 * run. DoorTimed compares its lock with the last direction every step. KillDoor goes through a
 * fixed course: wait for the start key, shut, wait for the lock to open, pause, then open. Its
 * camera gains focus as a move starts and loses it when the move ends.
 */
#include "game/world/objects/doors/arena_doors.h"

#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/input_camera/camera/other_cameras.h"
#include "game/input_camera/screen_shake.h"
#include "game/world/objects/doors/door_lock.h"

COMPONENT(ArenaDoor, Component,
          FIELDS(doorEndPos, lockCurve, unlockCurve, lockTime, unlockTime, blocker))
COMPONENT(DoorTimed, ArenaDoor)
COMPONENT(KillDoor, ArenaDoor,
          FIELDS(lockOnLoad, startKey, unlockDelay, useCameraOnLock, useCameraOnUnlock,
                 overheadCamera, playerSpawnPos))

// --- What they share

void ArenaDoor::findParts() {
    // The lock must be found first, since the basic findDoor takes the door from it.
    lockComponent = object().getInChildren<BaseLock>(true);
    doorObject = findDoor();
}

SceneObject* ArenaDoor::findDoor() const {
    return lockComponent ? &lockComponent->object() : nullptr;
}

void ArenaDoor::place(float share) const {
    // Share 0 is the shut place at the local origin, 1 the full offset.
    if (doorObject) doorObject->setLocalPosition(doorEndPos * share);
}

void ArenaDoor::standOpen() { place(1); }

void ArenaDoor::blockEverything(bool everything) const {
    if (!blocker) return;
    blocker->setLayer(everything ? "World" : "EnemyBlocker");
    logInfo("LAYER: ", layers::name(blocker->layer()));
}

/// A door that turns round half way does so where it is.
void ArenaDoor::startLocking() {
    logInfo("START LOCK ANIMATION");
    // Caught at 0.3 of its opening, the door starts shutting at 0.7. As the default curves mirror
    // each other, that is the same place; curves set by the scene must do so too, or the door
    // jumps.
    tween = std::exchange(unlocking, false) ? 1 - tween : 0;
    // The done flag is set at the start of the move, so it tells the last direction chosen, not
    // that the door has arrived.
    locking = doneLock = true;
    doneUnlock = false;
    blockEverything(true);
}

void ArenaDoor::startUnlocking() {
    tween = std::exchange(locking, false) ? 1 - tween : 0;
    unlocking = doneUnlock = true;
    doneLock = false;
}

void ArenaDoor::move() {
    if (!locking && !unlocking) return;
    const float duration = locking ? lockTime : unlockTime;
    // A duration of zero or less finishes the move in one frame.
    tween = duration > 0 ? std::min(tween + Clock::frameTime() / duration, 1.0f) : 1;
    place(locking ? lockCurve(tween) : unlockCurve(tween));
    if (tween >= 1) finishMove();
}

void ArenaDoor::finishMove() {
    // The flag is cleared before didLock runs, so the subclass sees a door at rest.
    if (std::exchange(locking, false)) {
        ScreenShake::ShakeXY(4, 20, 12, 0);
        didLock();
    } else {
        unlocking = false;
        ScreenShake::ShakeXY(2, 8, 8, 0);
        didUnlock();
    }
}

// --- Follows its lock

void DoorTimed::onStart() {
    need(*this, lockComponent);
    findParts();
    // The tween still has its initial 1, so the first frame puts the door at the end of lockCurve,
    // by default shut, and finishes there.
    doneLock = locking = true;  // it falls shut at once
}

void DoorTimed::onStep() {
    // The done flag makes each change of the lock start one move, however long the lock then stays
    // as it is.
    if (lockComponent->IsUnlocked() && !unlocking && !doneUnlock) {
        logInfo("START UNLOCK");
        startUnlocking();
        blockEverything(false);
    } else if (lockComponent->IsLocked() && !locking && !doneLock) {
        logInfo("START LOCKING");
        startLocking();
    }
}

// --- Shuts the player in

void KillDoor::onStart() {
    need(*this, lockComponent);
    findParts();
    theCamera = object().getInChildren<SwitchCamera>(true);
    if (lockComponent->shouldUnlock()) {  // the fight was won
        // With started and doneUnlock both set, neither the start key nor waitForVictory sets
        // anything going again.
        started = doneUnlock = doneLock = true;
        standOpen();
        blockEverything(false);
    } else if (lockOnLoad) {
        standOpen();
        blockEverything(false);
    }
}

SceneObject* KillDoor::findDoor() const {
    // The moving part may be a child with its own DoorLock; without one, the object of the lock
    // itself moves.
    const DoorLock* door = object().getInChildren<DoorLock>(true);
    return door ? &door->object() : ArenaDoor::findDoor();
}

void KillDoor::onFrame() {
    if (!started && lockOnLoad && lockComponent->IsLocked() && startKey && startKey->IsUnlocked())
        started = shouldLock = true;
    // shouldLock stays set until didLock, so the check of locking keeps this from starting anew in
    // each frame of the move.
    if (shouldLock && lockComponent->IsLocked() && !locking) shutIn();
    if (locking || unlocking)
        move();
    else
        waitForVictory();
    // Runs out one second after waitForVictory has set it; only then does the door begin to move.
    if (!countDown(waitTimer, Clock::frameTime())) return;
    startUnlocking();
    showWithCamera(useCameraOnUnlock);
}

void KillDoor::shutIn() {
    logInfo("START LOCKING");
    startLocking();
    // The player is placed for the picture only when the door's own camera is wanted, and before
    // that camera takes over.
    if (useCameraOnLock && !overheadCamera && playerSpawnPos && PlayerGlobal::instance) {
        PlayerGlobal::instance->SetPosition(playerSpawnPos->position());
        PlayerGlobal::instance->SetRotation(playerSpawnPos->rotation());
    }
    showWithCamera(useCameraOnLock);
}

void KillDoor::waitForVictory() {
    constexpr float breath = 1;  // seconds before it moves
    if (doneUnlock || lockComponent->IsLocked()) return;
    // The lock opened before the door ever shut, so there is nothing to open. Setting started
    // keeps the start key from shutting it later.
    if (lockOnLoad && !doneLock) {  // won from outside: it still stands open
        started = doneUnlock = true;
        return;
    }
    // The scene's value itself is used up here. With 2 seconds, the door moves 3 seconds after the
    // victory.
    if (unlockDelay > 0 && !countDown(unlockDelay, Clock::frameTime())) return;
    // Set before the pause, so that the next frames do not start the pause over again.
    doneUnlock = true;
    waitTimer = breath;
    // The player can pass the blocker from now on, a second before the door moves; enemies are
    // still stopped.
    blockEverything(false);
}

void KillDoor::didLock() {
    shouldLock = false;
    hideFromCamera(useCameraOnLock);
}

void KillDoor::didUnlock() { hideFromCamera(useCameraOnUnlock); }

void KillDoor::showWithCamera(bool wanted) const {
    if (wanted && !overheadCamera && theCamera) theCamera->GainFocus(0, 0);
}

void KillDoor::hideFromCamera(bool wanted) const {
    constexpr float fade = 0.4f, wait = 1;
    if (wanted && !overheadCamera && theCamera) theCamera->LoseFocus(fade, wait);
}
