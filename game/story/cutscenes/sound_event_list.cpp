/*
 * Plays a list of sounds one by one, a step for each PlayNextEvent; past the end, a call only logs
 * the index.
 */
#include "game/story/cutscenes/sound_event_list.h"

#include "game/core/sound_engine.h"

COMPONENT(SoundEventList, Component, FIELDS(eventList, firstSoundSpecialId))

void SoundEventList::PlayNextEvent() {
    logInfo("Sound Speech Event: ", int(index));
    if (index < eventList.size()) SoundEngine::Event(eventList[index++]);
}

void SoundEventList::PlayFirstSound() {
    if (!firstSoundSpecialId.empty()) SoundEngine::Event(firstSoundSpecialId);
}
