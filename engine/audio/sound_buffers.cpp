/*
 * Makes OpenAL buffers out of a bank's sounds, on a worker thread or, without one, inside
 * `prepare`. The worker first serves what `prepare` has queued, then goes through the sounds
 * without a tune from the shortest to the longest. A sound's `isReady` is set last and hands its
 * buffers over to the game's side, which then plays the takes in turn or takes the buffer away, so
 * that it can be made anew.
 */
#include "engine/audio/sound_buffers.h"

#include <AL/al.h>

#include "engine/audio/loudness.h"

namespace {

Samples render(const BankSound& sound, int take) {
    Samples samples = !sound.recorded.values.empty() ? sound.recorded
                      : !sound.tune.empty()          ? synth::render(sound.tune, sound.tempo)
                      : sound.loop                   ? synth::renderLoop(sound.tone)
                                                     : synth::render(sound.tone, take);
    synth::level(samples);
    return samples;
}

unsigned upload(const Samples& samples) {
    std::vector<std::int16_t> whole(samples.values.size());
    // Nothing is clamped here, so values must lie within -1 and 1: 1 becomes 32767, -0.5 becomes
    // -16383.
    std::transform(samples.values.begin(), samples.values.end(), whole.begin(),
                   [](float value) { return std::int16_t(value * 32767); });
    ALuint buffer = 0;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, samples.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
                 whole.data(), ALsizei(whole.size() * sizeof(std::int16_t)), samples.rate);
    return buffer;
}

}  // namespace

SoundBuffers::SoundBuffers(const SoundBank& bank, bool atOnce)
    : bank(bank), sounds(bank.sounds.size()) {
    if (!atOnce) maker = std::thread([this] { makeAll(); });
}

SoundBuffers::~SoundBuffers() {
    {
        // Set under the lock, or the worker could look at `closing` just before the change and
        // then sleep through the wake-up.
        const std::lock_guard lock(guard);
        closing = true;
    }
    changed.notify_one();
    // The worker finishes the sound it is at. Only then can no buffer be added to those deleted
    // below.
    if (maker.joinable()) maker.join();
    for (const Takes& takes : sounds)
        for (const ALuint buffer : takes.buffers)
            if (buffer) alDeleteBuffers(1, &buffer);
}

void SoundBuffers::make(const BankSound& sound) {
    Takes& takes = sounds[std::size_t(sound.number)];
    if (takes.isReady) return;
    const bool differs = !sound.loop && sound.tune.empty() && sound.tone.hasNoise();
    takes.count = differs ? int(takes.buffers.size()) : 1;
    for (int take = 0; take < takes.count; ++take)
        takes.buffers[std::size_t(take)] = upload(render(sound, take));
    takes.isReady = true;
}

void SoundBuffers::makeAll() {
    std::vector<const BankSound*> shortOnes;
    for (const BankSound* sound : bank.sounds)
        if (sound->tune.empty()) shortOnes.push_back(sound);
    // Longest first, because the next one is taken from the back: of 2, 0.1 and 0.5 s, 0.1 goes
    // first.
    std::stable_sort(shortOnes.begin(), shortOnes.end(),
                     [](const BankSound* a, const BankSound* b) { return a->length > b->length; });
    while (true) {
        const BankSound* next = nullptr;
        {
            std::unique_lock lock(guard);
            changed.wait(lock, [&] { return closing || !wanted.empty() || !shortOnes.empty(); });
            if (closing) return;
            if (!wanted.empty()) {
                next = wanted.front();
                wanted.pop_front();
            }
        }
        if (!next) {
            next = shortOnes.back();
            shortOnes.pop_back();
        }
        // Outside the lock, so that queueing a sound doesn't wait for a rendering.
        make(*next);
    }
}

bool SoundBuffers::prepare(const BankSound& sound) {
    Takes& takes = sounds[std::size_t(sound.number)];
    if (!maker.joinable()) make(sound);
    if (takes.isReady) return true;
    // One place in the queue is enough, however often the sound is asked for; `take` clears the
    // mark.
    if (std::exchange(takes.isWanted, true)) return false;
    const std::lock_guard lock(guard);
    wanted.push_back(&sound);
    changed.notify_one();
    return false;
}

unsigned SoundBuffers::next(const BankSound& sound) {
    if (!prepare(sound)) return 0;
    Takes& takes = sounds[std::size_t(sound.number)];
    // Three takes go 0, 1, 2, 0.
    return takes.buffers[std::size_t(takes.played++ % takes.count)];
}

unsigned SoundBuffers::take(const BankSound& sound) {
    Takes& takes = sounds[std::size_t(sound.number)];
    if (!takes.isReady) return 0;
    takes.isReady = takes.isWanted = false;
    return std::exchange(takes.buffers[0], 0);
}
