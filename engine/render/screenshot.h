#pragma once
#include <filesystem>

namespace screen {
/// Writes the last frame as PNG. On failure logs why and answers false.
bool savePicture(const std::filesystem::path& file);
}  // namespace screen
