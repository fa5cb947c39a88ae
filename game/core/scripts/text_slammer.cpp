/*
 * Compares one running clock with the next entry of timers and switches on at most one piece a
 * frame; the entry after the last piece switches the whole object off.
 */
#include "game/core/scripts/text_slammer.h"

COMPONENT(TextSlammer, Component, FIELDS(objectList, timers) CALLS(StartSlam))

void TextSlammer::onFrame() {
    if (!started) return;
    mainTimer += Clock::frameTime();
    // IsFinished has to come first, as timers[index] would lie beyond the end.
    if (IsFinished() || mainTimer <= timers[index]) return;
    if (index >= objectList.size())
        object().setOn(false);
    else if (objectList[index])
        objectList[index]->setOn(true);
    ++index;
}
