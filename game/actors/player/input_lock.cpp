#include "game/actors/player/input_lock.h"

#include "game/weapons/bufferable_input.h"

COMPONENT(InputLock, Component)

bool InputLock::Locked(BufferableInput* inputScript) {
    if (!IsLocked()) return false;
    if (inputScript) lastScript = inputScript;
    return true;
}

void InputLock::onFrame() {
    if (!countDown(timer, Clock::frameTime())) return;
    if (lastScript) lastScript->Buffer();
    lastScript = nullptr;
}
