/*
 * Gathers 16-bit stereo samples in memory, where the caller fills the room that more() hands out,
 * and writes them as one WAV file on destruction.
 */
#include "engine/audio/sound_recorder.h"

#include <cmath>
#include <fstream>

#include "engine/core/log.h"

std::span<std::int16_t> SoundRecorder::more(float seconds) {
    const std::size_t before = values.size();
    // Keeps the exact sum so that rounding errors don't add up: at 48000 Hz, calls for 1/144 s get
    // 333, 334 and 333 frames.
    frames += double(seconds) * rate;
    values.resize(2 * std::size_t(std::lround(frames)));
    // Valid until the next call only, which may move the values.
    return std::span(values).subspan(before);
}

SoundRecorder::~SoundRecorder() {
    std::ofstream out(file, std::ios::binary);
    const auto write = [&](auto... numbers) {
        (out.write(reinterpret_cast<const char*>(&numbers), sizeof(numbers)), ...);
    };
    const auto bytes = std::uint32_t(values.size() * sizeof(std::int16_t));
    const std::uint16_t plain = 1, channels = 2, frameBytes = 4, bits = 16;
    out << "RIFF";
    write(36 + bytes);
    out << "WAVEfmt ";
    write(std::uint32_t(16), plain, channels, std::uint32_t(rate), std::uint32_t(rate * frameBytes),
          frameBytes, bits);
    out << "data";
    write(bytes);
    out.write(reinterpret_cast<const char*>(values.data()), std::streamsize(bytes));
    if (out.flush())
        logInfo("Recording: ", file.string());
    else
        logError(file.string(), ": can't be written");
}
