#pragma once
#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

/// Collects sound in two channels and writes it to a .wav file in the end.
class SoundRecorder {
public:
    SoundRecorder(std::filesystem::path file, int rate) : file(std::move(file)), rate(rate) {}
    ~SoundRecorder();

    /// Room for the next seconds, to be filled.
    std::span<std::int16_t> more(float seconds);

private:
    const std::filesystem::path file;
    const int rate;
    double frames = 0;  // that should be there by now
    std::vector<std::int16_t> values;
};
