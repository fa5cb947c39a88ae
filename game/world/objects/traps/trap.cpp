/*
 * Starts and stops traps by their keys, and counts waits and shots for those that fire in salvos.
 * onStep() goes through the virtual StartTrap() and StopTrap(), so derived traps can add to both
 * changes.
 */
#include "game/world/objects/traps/trap.h"

#include "game/core/base_key.h"

COMPONENT(Trap, Component, FIELDS(startKey, endKey))
COMPONENT(SalvoTrap, Trap, FIELDS(shootNumber, maxDelayTime))

bool Trap::hasStartSignal() const { return !startKey || startKey->IsUnlocked(); }

bool Trap::hasEndSignal() const { return endKey && endKey->IsUnlocked(); }

void Trap::StartTrap() {
    if (!hasEndSignal()) isActive = true;
}

void Trap::onStep() {
    if (isActive) {
        // A start key that is locked again doesn't stop the trap here.
        if (hasEndSignal()) StopTrap();
    } else if (hasStartSignal()) {
        StartTrap();
    }
}

// --- SalvoTrap

void SalvoTrap::StartTrap() {
    Trap::StartTrap();
    shotCount = 0;
    delayTimer = maxDelayTime;
    timer = timeToFirstShot();
}

void SalvoTrap::onStep() {
    Trap::onStep();
    const auto isDone = [this] { return shootNumber > 0 && shotCount >= shootNumber; };
    if (delayTimer > 0)
        countDown(delayTimer, Clock::stepTime);
    else if (isActive && !isDone() && countDown(timer, Clock::stepTime))
        doShot();
    // A held key keeps a finished salvo active, so Trap::onStep() can't start it again. Without a
    // start key the trap stops, and the next step begins a new salvo from shot 0.
    const bool isHeld = startKey && startKey->IsUnlocked();
    if (isActive && isDone() && !isHeld) StopTrap();
}
