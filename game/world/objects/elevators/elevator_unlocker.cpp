/*
 * Counts unlocked keys, turns two rings by a quarter when the count rises, and at four drops the
 * grate and then raises the elevator. onFrame runs this as a chain: checkKeys sets up a turn,
 * delayTime holds it back, turnRings moves one ring after the other, and open waits until they
 * rest.
 */
#include "game/world/objects/elevators/elevator_unlocker.h"

#include "game/core/base_key.h"
#include "game/core/sound_engine.h"

COMPONENT(ElevatorUnlocker, Component,
          FIELDS(keyList, tweenCurve, grateRoot, grateRing1, grateRing2, elevatorRoot, timeToRotate,
                 maxDelay, counter))

namespace {
constexpr int allKeys = 4;
}

void ElevatorUnlocker::onStart() {
    // With four at the start the end state is taken over whole: both tweens are 1 and end is set,
    // so neither the motion nor the sound comes again.
    counter = std::max(counter, countKeys());
    end = counter >= allKeys;
    if (end) dropTween = elevatorSpawnTween = 1;
    if (grateRoot) grateRoot->setOn(!end);
    if (!elevatorRoot) return;
    baseElevatorPos = elevatorRoot->position();
    elevatorRoot->setOn(end);
}

int ElevatorUnlocker::countKeys() const {
    return int(std::count_if(keyList.begin(), keyList.end(),
                             [](const Ref<BaseKey>& one) { return one && one->IsUnlocked(); }));
}

void ElevatorUnlocker::onFrame() {
    if (!isTurning()) checkKeys();
    if (delayTime > 0)
        delayTime -= Clock::frameTime();
    else
        turnRings();
    if (end && !isTurning()) open();
}

/// Those that come while the rings turn are counted afterwards.
void ElevatorUnlocker::checkKeys() {
    // Two keys found together, from 1 to 3, still make one turn. A key that is locked again does
    // not lower counter.
    if (const int count = countKeys(); count > counter) {
        counter = count;
        logInfo("GRATE: ", counter);
        const auto yaw = [](const Ref<SceneObject>& ring) {
            return ring ? toEuler(ring->localRotation()).y : 0;
        };
        first = {0, yaw(grateRing1)};
        second.startAngle = yaw(grateRing2);
        delayTime = maxDelay;
    }
    if (counter < allKeys || std::exchange(end, true)) return;
    SoundEngine::Event("FortressElevatorActivate", &object());
}

void ElevatorUnlocker::turnRings() {
    if (first.tween < 1) {
        if (first.tween == 0) SoundEngine::Event("FortressElevatorTurn", &object());
        turn(first, grateRing1);
        if (first.tween >= 1) second.tween = 0;
    }
    if (second.tween < 1) turn(second, grateRing2);
}

void ElevatorUnlocker::turn(Turn& how, const Ref<SceneObject>& ring) const {
    how.tween = std::min(how.tween + Clock::frameTime() / timeToRotate, 1.0f);
    // Measured from startAngle and not added up frame by frame, so no error gathers: from 90, a
    // curve value of 0.5 gives 135.
    const float angle = how.startAngle + 90 * clamp01(tweenCurve(how.tween));
    if (ring) ring->setLocalRotation(turnAbout(axis::up, angle));
}

void ElevatorUnlocker::open() {
    constexpr float dropTime = 2, dropDepth = 16, riseTime = 3, riseHeight = 20;
    const float time = Clock::frameTime();
    if (dropTween < 1) {
        dropTween = std::min(dropTween + time / dropTime, 1.0f);
        if (grateRoot) grateRoot->setLocalPosition(-axis::up * dropDepth * tweenCurve(dropTween));
    } else if (elevatorSpawnTween < 1) {
        elevatorSpawnTween = std::min(elevatorSpawnTween + time / riseTime, 1.0f);
        if (!elevatorRoot) return;
        // Runs the curve backwards, from 20 below up to the base place. The elevator is placed
        // before it is switched on, so it does not show at the top first.
        elevatorRoot->setPosition(baseElevatorPos -
                                  axis::up * riseHeight * tweenCurve(1 - elevatorSpawnTween));
        elevatorRoot->setOn(true);
    }
}
