#pragma once
#include <filesystem>
#include <memory>
#include <vector>

#include "engine/audio/sound_buffers.h"

struct ALCdevice_struct;
struct ALCcontext_struct;

/// Plays a bank's sounds by OpenAL, controlled by the mixer.
class SoundCard {
public:
    /// How and from where a sound is heard.
    struct Heard {
        Vec3 position{0};
        bool everywhere = false;
        float near = 10, far = 45;
        float volume = 1, pitch = 1, echo = 0;
        bool standsStill = false;
    };
    using Source = int;
    static constexpr Source none = -1;

    /// None when this machine can't play sound. The bank must live on. With a file, what would be
    /// heard is written there instead (WAV).
    static std::unique_ptr<SoundCard> open(const SoundBank& bank,
                                           const std::filesystem::path& recording = {});
    ~SoundCard();

    /// False once the card is gone for good.
    bool isConnected() const;

    /// Whether the sound can start; asking makes it ready soon.
    bool prepare(const BankSound& sound) { return buffers->prepare(sound); }
    /// Its memory is needed; it is made anew when it is wanted again. Nothing may play it.
    void forget(const BankSound& sound);
    /// From `at` seconds into the sound. None while the sound isn't ready yet, or when everything
    /// that can sound at once does.
    Source start(const BankSound& sound, float at, const Heard& heard);
    void change(Source source, const Heard& heard);
    /// Gives it back: it is cut off, or ends by itself.
    void release(Source source, bool cutOff);
    /// How far into its sound it is, in seconds.
    float position(Source source) const;

    void setListener(Vec3 position, Vec3 forward, Vec3 up);
    /// Changes between the two become heard together, for so many seconds.
    void beginChanges();
    void endChanges(float seconds);
    void suspend(bool suspended);

private:
    SoundCard(ALCdevice_struct* device, const SoundBank& bank,
              const std::filesystem::path& recording);

    ALCdevice_struct* device;
    ALCcontext_struct* context;
    bool isSuspended = false;
    unsigned room = 0;  // the echo that sounds send a part of themselves to
    unsigned roomEffect = 0;
    std::vector<unsigned> sources;
    std::vector<char> taken;      // by source
    std::vector<unsigned> sends;  // what each source sends to the room
    std::unique_ptr<SoundBuffers> buffers;
    std::unique_ptr<class SoundRecorder> recorder;
};
