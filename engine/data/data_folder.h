#pragma once
#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>

/// The one folder that holds what the game keeps for its player.
namespace data {

/// Made when it is missing.
void setFolder(const std::filesystem::path& folder);
/// By default a folder of the game's own in the user's data folder, by the desktop's conventions.
const std::filesystem::path& folder();

/// Keeps the folder for this run of the game; false when another copy of it has the folder. Two
/// would overwrite each other's saves.
bool claimFolder();

/// A name that stays in the folder it is joined to: no separator, no drive, not "." or "..".
bool isPlainName(std::string_view name);

/// The whole content, or none when the file is missing or can't be read.
std::optional<std::string> read(const std::filesystem::path& file);

/// Writes beside the old file and then takes its place: whenever the machine stops, the file has
/// the old or the new content, never half. Missing folders are made. False after an error line
/// when the content could not be stored; then the old content stands. The same failure again is
/// not said again. A link stays one: what it leads to is written. In a folder that this run keeps, the
/// first write of a file also removes what a killed run has left half written beside it.
bool write(const std::filesystem::path& file, std::string_view content);

/// Why the last write failed, for those who tell the player.
enum class Obstacle { none, diskFull, writeProtected, other };
Obstacle obstacle();

// A file's content as the record codec has it, and the other way round. Nothing is copied.
inline std::span<const std::uint8_t> asBytes(std::string_view content) {
    return {reinterpret_cast<const std::uint8_t*>(content.data()), content.size()};
}
inline std::string_view asContent(std::span<const std::uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}  // namespace data
