/*
 * Sends its sound event once, on the fifth step after a start.
 */
#include "game/core/constant_ranged_sound.h"

#include "game/core/sound_engine.h"

COMPONENT(ConstantRangedSound, Component, FIELDS(soundId))

void ConstantRangedSound::onStep() {
    if (waitFrames > 0 && --waitFrames == 0) SoundEngine::Event(soundId, &object());
}
