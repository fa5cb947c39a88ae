/*
 * Decodes a whole sound file from memory into interleaved float samples, with stb_vorbis for .ogg
 * and SDL for anything else. Both readers fill the samples and return what is wrong, or an empty
 * text on success. readRecording then checks what they found and either returns it or logs the one
 * problem.
 */
#include "engine/audio/recording.h"

#include <SDL.h>

#include <cstdlib>
#include <memory>

#include "engine/core/assets.h"

#define STB_VORBIS_HEADER_ONLY
#include <stb_vorbis.h>

namespace {

// The decoder counts frames, each with one value per channel, and a negative count means failure.
// It allocates the values with malloc, hence std::free.
std::string readOgg(const std::string& content, Samples& samples) {
    short* values = nullptr;
    const int frames =
        stb_vorbis_decode_memory(reinterpret_cast<const unsigned char*>(content.data()),
                                 int(content.size()), &samples.channels, &samples.rate, &values);
    if (frames < 0) return "is no ogg file that can be read";
    const std::unique_ptr<short, void (*)(void*)> owner(values, std::free);
    samples.values.resize(std::size_t(frames) * std::size_t(samples.channels));
    // Brings 16 bits into the range from -1 to just below 1: -32768 becomes -1, 16384 becomes 0.5.
    for (std::size_t i = 0; i < samples.values.size(); ++i)
        samples.values[i] = float(values[i]) / 32768;
    return {};
}

std::string readWav(const std::string& content, Samples& samples) {
    SDL_AudioSpec found{};
    Uint8* bytes = nullptr;
    Uint32 size = 0;
    // The 1 tells SDL to close the memory stream itself, also on failure. The bytes it hands out
    // have to go back through SDL_FreeWAV.
    if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(content.data(), int(content.size())), 1, &found, &bytes,
                        &size))
        return SDL_GetError();
    const std::unique_ptr<Uint8, void (*)(Uint8*)> owner(bytes, SDL_FreeWAV);
    samples.channels = found.channels;
    samples.rate = found.freq;
    SDL_AudioCVT change;
    // Channels and rate are the same on both sides, so only the number format changes.
    if (SDL_BuildAudioCVT(&change, found.format, found.channels, found.freq, AUDIO_F32SYS,
                          found.channels, found.freq) < 0)
        return SDL_GetError();
    // SDL converts in place, so the buffer needs room for the larger result: 1000 bytes of 16-bit
    // samples become 2000 bytes, which are 500 floats.
    std::vector<Uint8> room(std::size_t(size) * std::size_t(std::max(1, change.len_mult)));
    std::copy_n(bytes, size, room.begin());
    change.buf = room.data();
    change.len = int(size);
    // Holds when the file has floats already and the conversion is skipped; otherwise SDL puts the
    // new length here.
    change.len_cvt = int(size);
    if (change.needed) SDL_ConvertAudio(&change);
    const auto* values = reinterpret_cast<const float*>(room.data());
    samples.values.assign(values, values + std::size_t(change.len_cvt) / sizeof(float));
    return {};
}

}  // namespace

Samples readRecording(const std::filesystem::path& file) {
    Samples samples;
    const auto content = assets::read(file);
    std::string problem = "can't be read";
    if (content && !content->empty())
        problem =
            file.extension() == ".ogg" ? readOgg(*content, samples) : readWav(*content, samples);
    if (problem.empty() && samples.channels != 1 && samples.channels != 2)
        problem = text::join("has ", samples.channels, " channels, expected 1 or 2");
    if (problem.empty() && (samples.values.empty() || samples.rate <= 0))
        problem = "holds no sound";
    // On a problem a fresh, empty Samples is returned below instead, since this one may be partly
    // filled.
    if (problem.empty()) return samples;
    logError(assets::shortName(file), ": ", problem);
    return {};
}
