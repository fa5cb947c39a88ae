#pragma once
#include "engine/audio/sound_name.h"
#include "engine/engine.h"

/// The sounds that a speaker makes where a line says "[sound]", in their order. They come from where
/// the player stands.
class SoundEventList : public Component {
public:
    std::vector<SoundName> eventList;
    SoundName firstSoundSpecialId;  // with his very first line; may be none

    void PlayNextEvent();
    void PlayFirstSound();

private:
    std::size_t index = 0;
};
