#pragma once
#include "engine/audio/audio.h"
#include "engine/audio/sound_name.h"
#include "game/world/signals/base_lock.h"

// Keys that follow the music.

/// Starts a piece of music when its lock opens, and counts its beats.
class SoundBeatTracker : public BaseLock {
public:
    static inline Ref<SoundBeatTracker> instance;

    SoundName eventName;  // set by the scene

    int beatCount = 0;  // since the music began

    void Play();
    void Stop();
    int GetBeat() const { return beatCount; }

    void doUnlock() override;

    void onCreate() override;
    void onStep() override;
    void onDestroy() override;

private:
    int waitFrames = 120;  // steps until a level that was opened before has its music
    PlayingId music = 0;
    bool retry = false;
};

/// Is unlocked and locked to a pattern of beats.
class SoundToggleKey : public BaseKey {
public:
    enum class PistonAction { Wait, Move };

    // Set by the scene.
    Ref<BaseKey> startKey;  // the pattern rests while it is locked; may be none
    std::vector<PistonAction> actions;
    bool playSound = true;

    void onStep() override;

private:
    void incBeat();
    void flip();
    static constexpr int none = -1;
    int oldBeat = none;  // in the latest step
    bool firstDone = false;
    std::size_t index = 0;
};
ENUM_NAMES(SoundToggleKey::PistonAction, "Wait", "Move")

/// Unlocks the key on its object on the first bar after all others are unlocked. When no bar comes
/// it does so after a few seconds.
class SoundSyncKey : public Component {
public:
    // Set by the scene.
    float backupTimer = 5;  // seconds
    std::vector<Ref<BaseKey>> keyList;

    /// A bar begins.
    void Sync();

    void onStart() override;
    void onStep() override;

private:
    bool isReady() const;
    Ref<BaseKey> theKey;
};

/// Starts a piece of music, and tells each bar to its keys.
class SoundBarSync : public Component {
public:
    // Set by the scene.
    SoundName eventName;
    std::vector<Ref<SoundSyncKey>> syncList;

    void Play();
};
