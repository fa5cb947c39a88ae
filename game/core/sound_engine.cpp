/*
 * Settles which object is to sound and hands each request on to the audio engine by name. Event
 * turns to the player and then to the object of Globals, Switch and Trigger to the player alone,
 * and without him they do nothing.
 */
#include "game/core/sound_engine.h"

#include "engine/audio/audio.h"
#include "game/core/globals.h"
#include "game/core/sound_events.h"

void SoundEngine::Event(std::string_view name, SceneObject* on) {
    if (name.empty()) return;
    if (!on) on = player.get();
    if (!on && Globals::instance) on = &Globals::instance->object();
    // There may still be no object here; the event is posted all the same.
    if (showSoundEvents) logInfo("Sound: ", name, " on ", on ? on->name : "nothing");
    audio::post(name, on);
}

void SoundEngine::Switch(std::string_view name, std::string_view state, SceneObject* on) {
    if (!on) on = player.get();
    if (on) audio::setSwitch(name, state, on);
}

void SoundEngine::Trigger(std::string_view name, SceneObject* on) {
    if (!on) on = player.get();
    if (on) audio::trigger(name, on);
}

void SoundEngine::SetState(std::string_view name, std::string_view state, bool) {
    audio::setState(name, state);
}

void SoundEngine::SetFloat(std::string_view name, float value, SceneObject* on) {
    audio::setParameter(name, value, on);
}

void SoundEngine::SetPosition(SceneObject& object, Vec3 position, Vec3 forward) {
    audio::setPosition(&object, position, forward);
}

bool SoundEngine::IsAudioEngineInitialised() { return audio::isReady(); }
