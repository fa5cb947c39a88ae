/*
 * Looks up files below a list of root folders and reads them whole, as text or as a JSON table.
 * The list is shared: addRoot fills it, find searches it from the back, and shortName uses it to
 * shorten paths for the log. Roots therefore have to be added before a lookup can succeed. A
 * failed lookup or read comes back as an empty value.
 */
#include "engine/core/assets.h"

#include <fstream>
#include <vector>

#include "engine/core/log.h"

namespace assets {
namespace {

// Built on first use, so a root can be added even during static initialisation.
std::vector<std::filesystem::path>& roots() {
    static std::vector<std::filesystem::path> all;
    return all;
}

}  // namespace

std::filesystem::path programFolder() {
    std::error_code error;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
    return error ? std::filesystem::current_path() : program.parent_path();
}

void addRoot(const std::filesystem::path& folder) {
    // A root that is added again moves to the back, where find looks first.
    std::erase(roots(), folder);
    roots().push_back(folder);
}

std::filesystem::path find(std::string_view folder, std::string_view name,
                           std::string_view ending) {
    const std::filesystem::path below(name);
    for (const auto& step : below)
        if (step == ".." || below.is_absolute()) return {};
    if (name.empty()) return {};
    for (auto root = roots().rbegin(); root != roots().rend(); ++root) {
        std::filesystem::path file = *root / folder / below;
        // Appended, not swapped for an extension: "level.1" becomes "level.1.json".
        file += ending;
        std::error_code ignored;
        if (std::filesystem::is_regular_file(file, ignored)) return file;
    }
    return {};
}

std::optional<std::string> read(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) return std::nullopt;
    std::string content;
    char block[16384];
    // The last block comes up short and sets the fail state, so its bytes are appended before the
    // test.
    do {
        stream.read(block, sizeof block);
        content.append(block, std::size_t(stream.gcount()));
    } while (stream);
    if (stream.bad()) return std::nullopt;  // a folder, for one
    return content;
}

Json readJson(const std::filesystem::path& file) {
    const auto content = read(file);
    // Stands unless parse clears it; from here on an empty error means success.
    std::string error = "can't be read";
    Json value;
    if (content) value = Json::parse(*content, error);
    if (error.empty() && !value.isTable())
        error = text::join("expected a table, found ", value.kindName());
    if (error.empty()) return value;
    logError(shortName(file), ": ", error);
    return {};
}

std::string shortName(const std::filesystem::path& file) {
    for (const auto& root : roots()) {
        const auto below = file.lexically_relative(root);
        if (!below.empty() && *below.begin() != "..") return below.generic_string();
    }
    return file.generic_string();
}

}  // namespace assets
