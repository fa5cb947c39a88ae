#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/json.h"

/// The files that come with the game, each named by its path in the folder of its kind, without the
/// ending: the scene "examples/basin" is scenes/examples/basin.json below one of the roots.
namespace assets {

/// Where the program stands, with what was built or installed beside it.
std::filesystem::path programFolder();

/// Files of a later root hide those of an earlier one with the same name.
void addRoot(const std::filesystem::path& folder);

/// Empty when there is no such file. A name that leads out of its folder is never found.
std::filesystem::path find(std::string_view folder, std::string_view name,
                           std::string_view ending = ".json");
/// The whole content of any file; none when it is missing or can't be read.
std::optional<std::string> read(const std::filesystem::path& file);
/// A table; null after one clear line in the log when the file can't be read or holds none.
Json readJson(const std::filesystem::path& file);
/// "scenes/Title.json": how a file is called in log lines.
std::string shortName(const std::filesystem::path& file);

}  // namespace assets
