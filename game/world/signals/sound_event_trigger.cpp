/*
 * Turns the player's presence, unlocked keys or a finished load into calls of SoundEngine.
 * Entering, staying and unlocking all end in Trigger, which sets the flag that disarms the volume;
 * the load path posts its event directly and leaves that flag alone. colliderCount links the three
 * collider handlers, so that one visit gives one sound.
 */
#include "game/world/signals/sound_event_trigger.h"

#include "engine/physics/collider.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"

COMPONENT(SoundEventTrigger, BaseLock,
          FIELDS(id, stateId, setStateTo, onlyOnce, resetOnlyOnceOnDisable, collisionOnly,
                 forcePlayOnLoad) CALLS(Trigger))
COMPONENT(AudioStateLock, BaseLock, FIELDS(stateId, newState))

void SoundEventTrigger::Trigger() {
    logInfo("TRIGGER - Sound Event: ", id, " fromObj: ", object().name);
    // The collider handlers heed this flag through isArmed; an unlock or a direct call of Trigger
    // plays again regardless.
    if (onlyOnce) triggered = true;
    SoundEngine::Event(id);
    if (!setStateTo.empty()) SoundEngine::SetState(stateId, setStateTo);
}

void SoundEventTrigger::onLateFrame() {
    if (!forcePlayOnLoad || didPlayOnLoad) return;
    // Tried again in each late frame until both are up; only then is the one chance used.
    if (!SoundEngine::IsAudioEngineInitialised() || !Globals::instance) return;
    didPlayOnLoad = true;
    SoundEngine::Event(id, &Globals::instance->object());
}

// --- The player inside

bool SoundEventTrigger::isArmed() const {
    return IsUnlocked() && !triggered && SoundEngine::IsInitialised();
}

void SoundEventTrigger::onTriggerEnter(Collider& other) {
    if (other.object().tag != "Player") return;
    logInfo("Sound trigger entered by ", other.object().name, " unlocked: ", IsUnlocked(),
            " triggered: ", triggered, " sound: ", SoundEngine::IsInitialised());
    if (!isArmed()) return;
    // With onlyOnce off, a second collider of the player raises the count to 2 in silence.
    if (colliderCount++ > 0) return;
    logInfo("SOUND AREA: ENTER (", id, ")");
    Trigger();
}

/// He was there before the keys were unlocked.
void SoundEventTrigger::onTriggerStay(Collider& other) {
    // Colliders that came in unarmed weren't counted, so the count is still 0 here, and the first
    // one to stay starts the sound.
    if (other.object().tag != "Player" || colliderCount > 0 || !isArmed()) return;
    ++colliderCount;
    logInfo("SOUND AREA: INSIDE (", id, ")");
    Trigger();
}

void SoundEventTrigger::onTriggerExit(Collider& other) {
    // A collider that came in unarmed leaves without having been counted; the floor of 0 keeps the
    // next entry audible.
    if (other.object().tag == "Player") colliderCount = std::max(0, colliderCount - 1);
}

void SoundEventTrigger::onDisable() {
    colliderCount = 0;
    if (resetOnlyOnceOnDisable) triggered = false;
}

// --- The keys

void SoundEventTrigger::doUnlock() {
    BaseLock::doUnlock();
    if (collisionOnly) return;
    logInfo("Sound Event Triggered: ", id, " obj: ", object().name);
    Trigger();
}

void AudioStateLock::doUnlock() {
    BaseLock::doUnlock();
    SoundEngine::SetState(stateId, newState);
}

/// Keys without an id are only taken for unlocked.
void AudioStateLock::forceOpen() {
    if (shouldUnlock()) SoundEngine::SetState(stateId, newState);
}
