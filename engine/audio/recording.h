#pragma once
#include <filesystem>

#include "engine/audio/tone.h"

/// A sound file: .wav or .ogg, in one or two channels. Empty after one line in the log when it
/// can't be read.
Samples readRecording(const std::filesystem::path& file);
