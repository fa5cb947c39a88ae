/*
 * Shows the text when the lock opens, then removes the whole object after maxTime; if newKey is
 * unlocked at the start, it goes at once.
 */
#include "game/world/signals/place_text_lock.h"

COMPONENT(PlaceTextLock, BaseLock, FIELDS(textObject, maxTime))

void PlaceTextLock::onStart() {
    need(*this, newKey, textObject);
    if (newKey->IsUnlocked()) object().destroy();
}

void PlaceTextLock::doUnlock() {
    textObject->setOn(true);
    timer = maxTime;
    newKey->Unlock();
}

void PlaceTextLock::onFrame() {
    BaseLock::onFrame();
    if (countDown(timer, Clock::frameTime())) object().destroy();
}
