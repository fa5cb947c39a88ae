#pragma once
#include <atomic>
#include <memory>
#include <thread>
#include <vector>

#include "engine/audio/sound_bank.h"

struct ALCdevice_struct;
struct ALCcontext_struct;

/// Plays a bank's sounds in the world. Knows nothing of events: the mixer tells it what to do.
class SoundCard {
public:
    /// How and from where a sound is heard.
    struct Heard {
        Vec3 position{0};
        bool everywhere = false;
        float near = 10, far = 45;
        float volume = 1, pitch = 1, echo = 0;
    };
    using Source = int;
    static constexpr Source none = -1;

    /// None when this machine can't play sound. The bank must live on.
    static std::unique_ptr<SoundCard> open(const SoundBank& bank);
    ~SoundCard();

    /// False once the card is gone for good.
    bool isConnected() const;

    /// From `at` seconds into the sound. None while the sound isn't ready yet, shortly after the
    /// start of the program, or when everything that can sound at once does.
    Source start(const BankSound& sound, float at, const Heard& heard);
    void change(Source source, const Heard& heard);
    /// Gives it back: it is cut off, or ends by itself.
    void release(Source source, bool cutOff);
    /// How far into its sound it is, in seconds.
    float position(Source source) const;

    void setListener(Vec3 position, Vec3 forward, Vec3 up);
    /// Changes between the two become heard together.
    void beginChanges();
    void endChanges();
    void suspend(bool suspended);

private:
    SoundCard(ALCdevice_struct* device, const SoundBank& bank);
    void prepareSounds(const SoundBank& bank);

    ALCdevice_struct* device;
    ALCcontext_struct* context;
    unsigned room = 0;  // the echo that sounds send a part of themselves to
    unsigned roomEffect = 0;
    std::vector<unsigned> sources;
    std::vector<char> taken;                     // by source
    std::vector<unsigned> sends;                 // what each source sends to the room
    std::vector<std::atomic<unsigned>> buffers;  // by sound number; 0 until ready
    std::atomic<bool> closing = false;
    std::thread preparing;
};
