/*
 * Moves objects by the state of their lock. RotatingBridge and WaterLevelLower run tween towards 1
 * and turn it through a curve into an angle or a height, which is set afresh from tween and not
 * added up; their forceOpen jumps to the end. SplineMoveLock keeps a shared list of its instances,
 * through onCreate and onDestroy, so that ResetAll can reset them together.
 */
#include "game/world/objects/platforms/moving_locks.h"

#include "engine/core/living.h"

COMPONENT(RotatingBridge, BaseLock, FIELDS(curve, maxRotationTime))
COMPONENT(WaterLevelLower, BaseLock, FIELDS(maxHeight, raiseSpeed, curve, turnOffAfter))
COMPONENT(SplineMoveLock, BaseLock, CALLS(CheckLock))

// --- A quarter turn

void RotatingBridge::onStart() {
    if (unlocked) forceOpen();
}

void RotatingBridge::forceOpen() {
    tween = 1;
    turn();
}

void RotatingBridge::turn() {
    constexpr float quarter = 90;
    // The end doesn't ask the curve, so it is 90 degrees whatever the curve gives at 1.
    angle = tween < 1 ? curve(tween) * quarter : quarter;
    object().setRotation(turnAbout(axis::up, angle));
}

void RotatingBridge::onFrame() {
    BaseLock::onFrame();
    // A bridge that locks again half way stops where it is and doesn't turn back.
    if (!unlocked || tween >= 1) return;
    tween = std::min(tween + Clock::frameTime() / maxRotationTime, 1.0f);
    turn();
}

// --- Up and down

void WaterLevelLower::onStart() {
    startHeight = object().position().y;
    if (unlocked || invertLock) tween = 1;
}

void WaterLevelLower::forceOpen() {
    tween = 1;
    place();
}

void WaterLevelLower::place() {
    currentAdditionalHeight = curve(tween) * maxHeight;
    const Vec3 now = object().position();
    object().setPosition({now.x, startHeight + currentAdditionalHeight, now.z});
}

void WaterLevelLower::onFrame() {
    BaseLock::onFrame();
    if (unlocked && tween >= 1 && turnOffAfter) return object().setOn(false);
    // With a raiseSpeed of 4 the whole way takes 4 seconds, there or back.
    tween = moveTowards(tween, unlocked ? 1.0f : 0.0f, Clock::frameTime() / raiseSpeed);
    place();
}

// --- Along a line

void SplineMoveLock::onCreate() { moveLockList.push_back(this); }

void SplineMoveLock::onDestroy() {
    // Takes out dead entries along with its own.
    std::erase_if(moveLockList,
                  [this](const Ref<SplineMoveLock>& one) { return !one || one == this; });
}

void SplineMoveLock::onStart() {
    for (BaseLock* lock : object().getAll<BaseLock>())
        if (lock != this) finishedLock = lock;
}

void SplineMoveLock::CheckLock() {
    logInfo("CHECK LOCK:");
    const bool isFinished = finishedLock && finishedLock->IsUnlocked();
    if (object().isOnInScene() && (!unlocked || isFinished)) logInfo("STOP");
}

void SplineMoveLock::ResetAll() {
    for (SplineMoveLock& one : living(moveLockList)) one.forceReset();
}
