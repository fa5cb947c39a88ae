/*
 * Once doUnlock has come, leaves its parent, falls step by step and destroys itself after
 * killTime; a second doUnlock changes nothing.
 */
#include "game/world/objects/platforms/drop_platform.h"

COMPONENT(DropPlatform, BaseLock, FIELDS(fall, killTime))

void DropPlatform::doUnlock() {
    if (std::exchange(dropped, true)) return;
    object().setParent(nullptr);
    fall.begin(object());
}

void DropPlatform::onStep() {
    if (!dropped) return;
    fall.step(object());
    if (countDown(killTime, Clock::stepTime)) object().destroy();
}
