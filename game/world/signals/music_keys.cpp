/*
 * Lets keys follow music in two ways. SoundBeatTracker counts beats as the audio engine reports
 * them, and each SoundToggleKey compares that count once a step through the shared instance.
 * SoundBarSync instead passes bars on to its SoundSyncKeys, which unlock on them or, failing that,
 * by their own timer.
 */
#include "game/world/signals/music_keys.h"

#include "engine/core/living.h"
#include "game/core/sound_engine.h"

COMPONENT(SoundBeatTracker, BaseLock, FIELDS(eventName, beatCount) CALLS(Play, Stop))
COMPONENT(SoundToggleKey, BaseKey, FIELDS(startKey, actions, playSound))
COMPONENT(SoundSyncKey, Component, FIELDS(backupTimer, keyList) CALLS(Sync))
COMPONENT(SoundBarSync, Component, FIELDS(eventName, syncList) CALLS(Play))

// --- SoundBeatTracker

void SoundBeatTracker::onCreate() { instance = this; }

void SoundBeatTracker::onDestroy() {
    // Another tracker may have taken the place already, and must keep it.
    if (instance == this) instance = nullptr;
}

void SoundBeatTracker::Play() {
    beatCount = 0;
    logInfo("SEND MUSIC CUE WAIT");
    audio::stop(music);  // or its beats would count, too
    const auto count = [self = Ref<SoundBeatTracker>(this)](const MusicMoment&) {
        // The count is raised inside the log call, so this line does more than log.
        if (self) logInfo("BEAT: ", self->beatCount++);
    };
    music = audio::post(eventName, &object(), MusicSign::beat, count);
    // An id of 0 means that nothing was started; onStep then tries again.
    retry = music == 0;
    if (retry) logInfo("INVALID RETRY");
}

void SoundBeatTracker::Stop() {
    audio::stopAll(&object());
    object().destroy();
}

void SoundBeatTracker::doUnlock() {
    BaseLock::doUnlock();
    Play();
}

void SoundBeatTracker::onStep() {
    if (waitFrames > 0 && --waitFrames == 0 && KeysAreUnlocked()) Play();
    if (retry) Play();
}

// --- SoundToggleKey

void SoundToggleKey::onStep() {
    if (!SoundBeatTracker::instance || (startKey && startKey->IsLocked())) return;
    const int beat = SoundBeatTracker::instance->GetBeat();
    // The first beat seen is merely noted. incBeat() needs oldBeat as it was, so it comes before
    // the update.
    if (oldBeat != none && oldBeat != beat) incBeat();
    oldBeat = beat;
}

/// The pattern begins on an even beat.
void SoundToggleKey::incBeat() {
    // Tests the first change alone, by the beat that ends: 3 to 4 is skipped and 4 to 5 acts,
    // while 2 to 3 acts at once.
    if (!std::exchange(firstDone, true) && oldBeat % 2 != 0) return;
    if (actions.empty()) return;
    if (actions[index] == PistonAction::Move) flip();
    index = (index + 1) % actions.size();
}

void SoundToggleKey::flip() {
    if (playSound) SoundEngine::Event("PistonMove", &object());
    if (IsLocked())
        Unlock();
    else
        Lock();
}

// --- Bars

void SoundSyncKey::onStart() { need(*this, theKey); }

bool SoundSyncKey::isReady() const {
    return std::none_of(keyList.begin(), keyList.end(),
                        [](const Ref<BaseKey>& one) { return one && one->IsLocked(); });
}

void SoundSyncKey::Sync() {
    if (isReady()) theKey->Unlock();
}

void SoundSyncKey::onStep() {
    if (!isReady()) return;
    // Runs while the others are all unlocked, and isn't refilled when one locks again.
    backupTimer -= Clock::stepTime;
    if (backupTimer <= 0 && theKey->IsLocked()) theKey->Unlock();
}

void SoundBarSync::Play() {
    logInfo("SEND MUSIC CUE WAIT");
    const auto sync = [self = Ref<SoundBarSync>(this)](const MusicMoment&) {
        if (!self) return;
        for (SoundSyncKey& one : living(self->syncList)) one.Sync();
    };
    audio::post(eventName, &object(), MusicSign::bar, sync);
}
