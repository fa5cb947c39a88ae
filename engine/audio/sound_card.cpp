#include "engine/audio/sound_card.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>

namespace {

constexpr int sourceCount = 64;

/// OpenAL looks along -z, the game along +z.
void set(ALuint source, ALenum what, Vec3 v) { alSource3f(source, what, v.x, v.y, -v.z); }

/// A hall of stone, not too large: tombs, corridors and courtyards all sound well in it.
ALuint makeRoomEffect() {
    ALuint effect = 0;
    alGenEffects(1, &effect);
    alEffecti(effect, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
    alEffectf(effect, AL_REVERB_DECAY_TIME, 2.2f);
    alEffectf(effect, AL_REVERB_DECAY_HFRATIO, 0.5f);
    alEffectf(effect, AL_REVERB_GAINHF, 0.6f);
    alEffectf(effect, AL_REVERB_REFLECTIONS_GAIN, 0.2f);
    alEffectf(effect, AL_REVERB_LATE_REVERB_GAIN, 1.2f);
    return effect;
}

Samples render(const BankSound& sound) {
    Samples samples = !sound.recorded.values.empty() ? sound.recorded
                      : !sound.tune.empty()          ? synth::render(sound.tune, sound.tempo)
                                                     : synth::render(sound.tone);
    synth::limit(samples);
    return samples;
}

}  // namespace

std::unique_ptr<SoundCard> SoundCard::open(const SoundBank& bank) {
    ALCdevice* device = alcOpenDevice(nullptr);
    if (!device) return nullptr;
    std::unique_ptr<SoundCard> card(new SoundCard(device, bank));
    if (!card->context || card->sources.empty()) return nullptr;
    card->preparing = std::thread([&bank, made = card.get()] { made->prepareSounds(bank); });
    return card;
}

SoundCard::SoundCard(ALCdevice* device, const SoundBank& bank)
    : device(device), context(alcCreateContext(device, nullptr)), buffers(bank.sounds.size()) {
    if (!context) return;
    alcMakeContextCurrent(context);
    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);

    sources.resize(sourceCount);
    alGenSources(sourceCount, sources.data());
    if (alGetError() != AL_NO_ERROR) sources.clear();
    taken.resize(sources.size());
    if (!alcIsExtensionPresent(device, ALC_EXT_EFX_NAME)) return;
    roomEffect = makeRoomEffect();
    alGenAuxiliaryEffectSlots(1, &room);
    alAuxiliaryEffectSloti(room, AL_EFFECTSLOT_EFFECT, ALint(roomEffect));
    sends.resize(sources.size());
    alGenFilters(ALsizei(sends.size()), sends.data());
    for (ALuint send : sends) alFilteri(send, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
}

SoundCard::~SoundCard() {
    closing = true;
    if (preparing.joinable()) preparing.join();
    if (context) {
        alDeleteSources(ALsizei(sources.size()), sources.data());
        for (const std::atomic<unsigned>& buffer : buffers)
            if (const ALuint one = buffer) alDeleteBuffers(1, &one);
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

/// Runs beside the game. The short sounds come first: a menu needs its clicks at once.
void SoundCard::prepareSounds(const SoundBank& bank) {
    std::vector<const BankSound*> order = bank.sounds;
    std::stable_sort(order.begin(), order.end(),
                     [](const BankSound* a, const BankSound* b) { return a->length < b->length; });
    std::vector<std::int16_t> whole;
    for (const BankSound* sound : order) {
        if (closing) return;
        const Samples samples = render(*sound);
        whole.resize(samples.values.size());
        std::transform(samples.values.begin(), samples.values.end(), whole.begin(),
                       [](float value) { return std::int16_t(value * 32767); });
        ALuint buffer = 0;
        alGenBuffers(1, &buffer);
        alBufferData(buffer, samples.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
                     whole.data(), ALsizei(whole.size() * sizeof(std::int16_t)), samples.rate);
        buffers[std::size_t(sound->number)] = buffer;
    }
}

bool SoundCard::isConnected() const {
    ALCint connected = ALC_TRUE;
    if (alcIsExtensionPresent(device, "ALC_EXT_disconnect"))
        alcGetIntegerv(device, ALC_CONNECTED, 1, &connected);
    return connected == ALC_TRUE;
}

SoundCard::Source SoundCard::start(const BankSound& sound, float at, const Heard& heard) {
    const ALuint buffer = buffers[std::size_t(sound.number)];
    if (!buffer) return none;
    for (std::size_t i = 0; i < sources.size(); ++i) {
        ALint state = AL_INITIAL;
        alGetSourcei(sources[i], AL_SOURCE_STATE, &state);
        if (taken[i] || state == AL_PLAYING) continue;
        alSourcei(sources[i], AL_BUFFER, ALint(buffer));
        alSourcei(sources[i], AL_LOOPING, sound.loop);
        alSourcef(sources[i], AL_SEC_OFFSET, at);
        change(Source(i), heard);
        alSourcePlay(sources[i]);
        taken[i] = true;
        return Source(i);
    }
    return none;
}

void SoundCard::change(Source index, const Heard& heard) {
    const ALuint source = sources[std::size_t(index)];
    alSourcef(source, AL_GAIN, heard.volume);
    alSourcef(source, AL_PITCH, heard.pitch);
    alSourcei(source, AL_SOURCE_RELATIVE, heard.everywhere);
    alSourcef(source, AL_ROLLOFF_FACTOR, heard.everywhere ? 0.0f : 1.0f);
    alSourcef(source, AL_ROOM_ROLLOFF_FACTOR, heard.everywhere ? 0.0f : 1.0f);
    alSourcef(source, AL_REFERENCE_DISTANCE, heard.near);
    alSourcef(source, AL_MAX_DISTANCE, heard.far);
    set(source, AL_POSITION, heard.everywhere ? Vec3(0) : heard.position);
    if (!room) return;
    const ALuint send = sends[std::size_t(index)];
    alFilterf(send, AL_LOWPASS_GAIN, clamp01(heard.echo));
    alSource3i(source, AL_AUXILIARY_SEND_FILTER, ALint(room), 0, ALint(send));
}

void SoundCard::release(Source source, bool cutOff) {
    if (cutOff) alSourceStop(sources[std::size_t(source)]);
    taken[std::size_t(source)] = false;
}

float SoundCard::position(Source source) const {
    float seconds = 0;
    alGetSourcef(sources[std::size_t(source)], AL_SEC_OFFSET, &seconds);
    return seconds;
}

void SoundCard::setListener(Vec3 position, Vec3 forward, Vec3 up) {
    alListener3f(AL_POSITION, position.x, position.y, -position.z);
    const float directions[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
    alListenerfv(AL_ORIENTATION, directions);
}

void SoundCard::beginChanges() { alDeferUpdatesSOFT(); }
void SoundCard::endChanges() { alProcessUpdatesSOFT(); }

void SoundCard::suspend(bool suspended) {
    suspended ? alcDevicePauseSOFT(device) : alcDeviceResumeSOFT(device);
}
