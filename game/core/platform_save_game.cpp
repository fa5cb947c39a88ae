/*
 * Routes save slots to a back-end made on first use, and offers a second one that keeps each slot
 * as a file. There every slot name goes through fileOf, so a name that isn't plain throws before
 * the disk is touched.
 */
#include "game/core/platform_save_game.h"

#include <stdexcept>
#include <string>

#include "engine/data/data_folder.h"
#include "game/platform/halvane_save_game.h"

SaveGameInterface& PlatformSaveGame::backEnd() {
    // A back-end put into m_interface before the first call stays in use.
    if (!m_interface) m_interface = std::make_unique<HalvaneSaveGame>();
    return *m_interface;
}

namespace {

/// A name with a path in it could lead anywhere.
std::filesystem::path fileOf(std::string_view slot) {
    if (!data::isPlainName(slot))
        throw std::invalid_argument("not the name of a slot: " + std::string(slot));
    return data::folder() / slot;
}

}  // namespace

std::filesystem::path PCSaveGame::PersistentDataPath() const { return data::folder(); }

std::optional<Bytes> PCSaveGame::ReadAllBytes(std::string_view filePath) {
    const auto content = data::read(fileOf(filePath));
    if (!content) throw std::runtime_error("can't read " + fileOf(filePath).string());
    return Bytes(content->begin(), content->end());
}

// Removing a slot that doesn't exist is no error; other failures of the file system throw.
void PCSaveGame::Delete(std::string_view filePath) { std::filesystem::remove(fileOf(filePath)); }

bool PCSaveGame::Exists(std::string_view filePath) {
    return std::filesystem::exists(fileOf(filePath));
}

void PCSaveGame::Save(Bytes saveGameBytes, std::string_view fileName) {
    if (!data::write(fileOf(fileName), data::asContent(saveGameBytes)))
        throw std::runtime_error("can't write " + fileOf(fileName).string());
}
