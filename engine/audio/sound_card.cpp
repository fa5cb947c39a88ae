/*
 * Plays sounds on a fixed set of OpenAL sources, handed out by index. `start` finds a free one,
 * `change` keeps it up to date and `release` gives it back; `taken` marks those in use, while one
 * that was released may still ring out. Changes between `beginChanges` and `endChanges` take
 * effect together. When recording, the device renders only when `endChanges` asks, into the
 * recorder's memory. The context must be current before the buffers are made, and must outlive
 * them.
 */
#include "engine/audio/sound_card.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>

#include "engine/audio/sound_recorder.h"
#include "engine/core/log.h"

namespace {

constexpr int sourceCount = 64;
constexpr float loudest = 4;

/// OpenAL looks along -z, the game along +z.
void set(ALuint source, ALenum what, Vec3 v) { alSource3f(source, what, v.x, v.y, -v.z); }

/// Reverb of a stone hall of medium size, which suits tombs, corridors and courtyards.
ALuint makeRoomEffect() {
    ALuint effect = 0;
    alGenEffects(1, &effect);
    alEffecti(effect, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
    alEffectf(effect, AL_REVERB_DECAY_TIME, 2.2f);
    // High tones die away in half the time, 2.2 * 0.5 = 1.1 s.
    alEffectf(effect, AL_REVERB_DECAY_HFRATIO, 0.5f);
    alEffectf(effect, AL_REVERB_GAINHF, 0.6f);
    alEffectf(effect, AL_REVERB_REFLECTIONS_GAIN, 0.2f);
    alEffectf(effect, AL_REVERB_LATE_REVERB_GAIN, 1.2f);
    return effect;
}

/// Most systems take floating-point sound, and cut whatever is louder than they can play. By itself
/// OpenAL makes only whole numbers quieter in time.
ALCcontext* makeLimitedContext(ALCdevice* device) {
    const ALCint limited[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    return alcCreateContext(device, limited);
}

/// On a machine without a card its drivers write nine lines to the terminal: they are for the trace.
ALCdevice* openUsualDevice() {
    std::FILE* said = std::tmpfile();
    // Without a temporary file nothing is redirected, and the lines go to the terminal.
    const int terminal = said ? ::dup(STDERR_FILENO) : -1;
    if (terminal >= 0) ::dup2(::fileno(said), STDERR_FILENO);
    ALCdevice* device = alcOpenDevice(nullptr);
    if (terminal >= 0) {
        std::fflush(stderr);
        ::dup2(terminal, STDERR_FILENO);
        ::close(terminal);
        // The copied descriptor shares its position with the file, which stands at the end after
        // the writing.
        std::rewind(said);
        for (char line[400]; std::fgets(line, sizeof line, said);)
            logTrace("Sound card: ", std::string_view(line, std::strcspn(line, "\n")));
    }
    if (said) std::fclose(said);
    return device;
}

constexpr ALCint recordingRate = 44100;

/// Renders instead of playing, as much as is asked for.
ALCcontext* makeRecordingContext(ALCdevice* device) {
    const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT,
                             ALC_STEREO_SOFT,
                             ALC_FORMAT_TYPE_SOFT,
                             ALC_SHORT_SOFT,
                             ALC_FREQUENCY,
                             recordingRate,
                             0};
    return alcCreateContext(device, format);
}

}  // namespace

std::unique_ptr<SoundCard> SoundCard::open(const SoundBank& bank,
                                           const std::filesystem::path& recording) {
    ALCdevice* device = recording.empty() ? openUsualDevice() : alcLoopbackOpenDeviceSOFT(nullptr);
    if (!device) return nullptr;
    std::unique_ptr<SoundCard> card(new SoundCard(device, bank, recording));
    // The constructor can't return a failure: it leaves `context` or `sources` empty, and the
    // card's destructor then closes the device.
    return card->context && !card->sources.empty() ? std::move(card) : nullptr;
}

SoundCard::SoundCard(ALCdevice* device, const SoundBank& bank,
                     const std::filesystem::path& recording)
    : device(device),
      context(recording.empty() ? makeLimitedContext(device) : makeRecordingContext(device)) {
    if (!context) return;
    alcMakeContextCurrent(context);
    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
    // A recording has no worker: each sound is made when it is asked for, so none comes late
    // because the machine is slow.
    buffers = std::make_unique<SoundBuffers>(bank, !recording.empty());
    if (!recording.empty()) recorder = std::make_unique<SoundRecorder>(recording, recordingRate);

    sources.resize(sourceCount);
    alGenSources(sourceCount, sources.data());
    if (alGetError() != AL_NO_ERROR) sources.clear();
    taken.resize(sources.size());
    // Else whatever a bank makes louder than 1 would be cut to 1.
    if (alIsExtensionPresent("AL_SOFT_gain_clamp_ex"))
        for (ALuint source : sources) alSourcef(source, AL_MAX_GAIN, loudest);
    // Without effects `room` stays 0, and `change` leaves out the echo.
    if (!alcIsExtensionPresent(device, ALC_EXT_EFX_NAME)) return;
    roomEffect = makeRoomEffect();
    alGenAuxiliaryEffectSlots(1, &room);
    alAuxiliaryEffectSloti(room, AL_EFFECTSLOT_EFFECT, ALint(roomEffect));
    sends.resize(sources.size());
    alGenFilters(ALsizei(sends.size()), sends.data());
    for (ALuint send : sends) alFilteri(send, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
}

SoundCard::~SoundCard() {
    if (context) {
        // A buffer can't be deleted while a source holds it, so the sources go first. Then
        // `buffers` goes, whose worker needs the context until it has ended.
        alDeleteSources(ALsizei(sources.size()), sources.data());
        buffers.reset();
        if (room) {
            alDeleteFilters(ALsizei(sends.size()), sends.data());
            alDeleteAuxiliaryEffectSlots(1, &room);
            alDeleteEffects(1, &roomEffect);
        }
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
    }
    alcCloseDevice(device);
}

bool SoundCard::isConnected() const {
    // Stays true where OpenAL can't tell, so such a card counts as connected.
    ALCint connected = ALC_TRUE;
    if (alcIsExtensionPresent(device, "ALC_EXT_disconnect"))
        alcGetIntegerv(device, ALC_CONNECTED, 1, &connected);
    return connected == ALC_TRUE;
}

void SoundCard::forget(const BankSound& sound) {
    const ALuint buffer = buffers->take(sound);
    if (!buffer) return;
    for (std::size_t i = 0; i < sources.size(); ++i) {
        ALint played = 0;
        alGetSourcei(sources[i], AL_BUFFER, &played);
        // A released source may still hold the buffer, which can't be deleted until it lets go.
        // Taken ones are passed over, so the caller must have released them.
        if (taken[i] || ALuint(played) != buffer) continue;
        alSourceStop(sources[i]);
        alSourcei(sources[i], AL_BUFFER, 0);
    }
    alDeleteBuffers(1, &buffer);
}

SoundCard::Source SoundCard::start(const BankSound& sound, float at, const Heard& heard) {
    const ALuint buffer = buffers->next(sound);
    if (!buffer) return none;
    for (std::size_t i = 0; i < sources.size(); ++i) {
        ALint state = AL_INITIAL;
        alGetSourcei(sources[i], AL_SOURCE_STATE, &state);
        // Not being taken isn't enough: a short sound that was released may still be ringing out.
        if (taken[i] || state == AL_PLAYING) continue;
        alSourcei(sources[i], AL_BUFFER, ALint(buffer));
        alSourcei(sources[i], AL_LOOPING, sound.loop);
        alSourcef(sources[i], AL_SEC_OFFSET, at);
        // Before it plays, or its first moment would be heard with the settings of the source's
        // last sound.
        change(Source(i), heard);
        alSourcePlay(sources[i]);
        taken[i] = true;
        return Source(i);
    }
    return none;
}

void SoundCard::change(Source index, const Heard& heard) {
    const ALuint source = sources[std::size_t(index)];
    ALint state = AL_INITIAL;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (heard.standsStill && state == AL_PLAYING) alSourcePause(source);
    // Only a paused source goes on. One that has stopped at its end stays so, else a short sound
    // would repeat with each change.
    if (!heard.standsStill && state == AL_PAUSED) alSourcePlay(source);
    alSourcef(source, AL_GAIN, heard.volume);
    alSourcef(source, AL_PITCH, heard.pitch);
    alSourcei(source, AL_SOURCE_RELATIVE, heard.everywhere);
    // What is everywhere sits on the listener and has no rolloff, so distance doesn't count.
    alSourcef(source, AL_ROLLOFF_FACTOR, heard.everywhere ? 0.0f : 1.0f);
    alSourcef(source, AL_ROOM_ROLLOFF_FACTOR, heard.everywhere ? 0.0f : 1.0f);
    // Full volume up to `near`, falling evenly to nothing at `far`: with 10 and 45, half is left
    // at 27.5.
    alSourcef(source, AL_REFERENCE_DISTANCE, heard.near);
    alSourcef(source, AL_MAX_DISTANCE, heard.far);
    set(source, AL_POSITION, heard.everywhere ? Vec3(0) : heard.position);
    if (!room) return;
    const ALuint send = sends[std::size_t(index)];
    alFilterf(send, AL_LOWPASS_GAIN, clamp01(heard.echo));
    // The source copies the filter's settings when it is attached, so a new gain counts only after
    // attaching it again.
    alSource3i(source, AL_AUXILIARY_SEND_FILTER, ALint(room), 0, ALint(send));
}

// Without `cutOff` the sound plays to its end, and `start` passes the source over until then. A
// loop has no end, so it needs `cutOff`, or its source would stay busy.
void SoundCard::release(Source source, bool cutOff) {
    if (cutOff) alSourceStop(sources[std::size_t(source)]);
    taken[std::size_t(source)] = false;
}

float SoundCard::position(Source source) const {
    float seconds = 0;
    // This is the place in the buffer, not the time since the start: it begins again with each
    // round of a loop and moves faster at a higher pitch.
    alGetSourcef(sources[std::size_t(source)], AL_SEC_OFFSET, &seconds);
    return seconds;
}

void SoundCard::setListener(Vec3 position, Vec3 forward, Vec3 up) {
    alListener3f(AL_POSITION, position.x, position.y, -position.z);
    // Forward first, then up, the order that OpenAL expects; z is turned round as in `set`.
    const float directions[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
    alListenerfv(AL_ORIENTATION, directions);
}

void SoundCard::beginChanges() { alDeferUpdatesSOFT(); }

void SoundCard::endChanges(float seconds) {
    // Before the rendering, or this piece would still be made with the old settings.
    alProcessUpdatesSOFT();
    if (!recorder) return;
    const std::span<std::int16_t> room = recorder->more(seconds);  // silent so far
    // OpenAL counts a left and a right value as one frame: 1764 values are 882 frames, 0.02 s at
    // 44100. While suspended, the piece stays silent but still takes up its time in the recording.
    if (!isSuspended) alcRenderSamplesSOFT(device, room.data(), ALCsizei(room.size() / 2));
}

void SoundCard::suspend(bool suspended) {
    isSuspended = suspended;
    // When recording, nothing runs by itself that could be paused; `endChanges` looks at
    // `isSuspended` instead.
    if (!recorder) suspended ? alcDevicePauseSOFT(device) : alcDeviceResumeSOFT(device);
}
