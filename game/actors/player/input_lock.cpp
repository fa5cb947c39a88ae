/*
 * Remembers the latest non-null script refused while the timer runs, and calls its Buffer once the
 * countdown reports the end.
 */
#include "game/actors/player/input_lock.h"

#include "game/input_camera/bufferable_input.h"

COMPONENT(InputLock, Component)

bool InputLock::Locked(BufferableInput* inputScript) {
    if (!IsLocked()) return false;
    if (inputScript) lastScript = inputScript;
    return true;
}

void InputLock::onStep() {
    if (!countDown(timer, Clock::stepTime)) return;
    if (lastScript) lastScript->Buffer();
    lastScript = nullptr;
}
