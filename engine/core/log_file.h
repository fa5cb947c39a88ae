#pragma once
#include <string>

namespace logging {
/// From now on all lines go into this file, made anew, and only errors to the terminal, too. False
/// when the file can't be written; then nothing changes.
bool moveTo(const std::string& file);
}  // namespace logging
