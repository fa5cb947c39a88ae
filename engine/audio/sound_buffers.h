#pragma once
#include <array>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/audio/sound_bank.h"

/// A bank's sounds as the sound card needs them. They are made beside the game: the short ones
/// soon, as a menu needs its clicks at once, and a tune when it is wanted.
class SoundBuffers {
public:
    /// The bank must live on. With `atOnce` nothing is made beside the game: whoever wants a sound
    /// waits for it.
    SoundBuffers(const SoundBank& bank, bool atOnce);
    ~SoundBuffers();

    /// Whether it is ready; if not, it is the next to be made.
    bool prepare(const BankSound& sound);
    /// Another take each time, for a sound with noise. 0 while it isn't ready.
    unsigned next(const BankSound& sound);

    /// Hands out the buffer of a sound without noise and forgets it. 0 while there is none.
    unsigned take(const BankSound& sound);

private:
    struct Takes {
        std::array<unsigned, 3> buffers{};
        int count = 1;
        std::atomic<bool> isReady = false;
        bool isWanted = false;
        int played = 0;
    };
    void make(const BankSound& sound);
    void makeAll();

    const SoundBank& bank;
    std::vector<Takes> sounds;  // by their numbers

    std::deque<const BankSound*> wanted;
    std::mutex guard;  // of `wanted` and `closing`
    std::condition_variable changed;
    bool closing = false;
    std::thread maker;
};
