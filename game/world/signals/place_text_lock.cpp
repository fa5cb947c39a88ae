#include "game/world/signals/place_text_lock.h"

COMPONENT(PlaceTextLock, BaseLock, FIELDS(textObject, maxTime))

void PlaceTextLock::onStart() {
    newKey = object().get<BaseKey>();
    if (newKey && newKey->IsUnlocked()) object().destroy();
}

void PlaceTextLock::doUnlock() {
    if (textObject) textObject->setOn(true);
    timer = maxTime;
    if (newKey) newKey->Unlock();
}

void PlaceTextLock::onFrame() {
    BaseLock::onFrame();
    if (countDown(timer, Clock::frameTime())) object().destroy();
}
