#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

using Bytes = std::vector<std::uint8_t>;

/// Keeps whole byte arrays under a slot's name.
class SaveGameInterface {
public:
    virtual ~SaveGameInterface() = default;

    /// The folder in which the game may keep files of its own.
    virtual std::filesystem::path PersistentDataPath() const = 0;
    /// None when there is no such slot.
    virtual std::optional<Bytes> ReadAllBytes(std::string_view slot) = 0;
    virtual void Delete(std::string_view slot) = 0;
    virtual bool Exists(std::string_view slot) = 0;
    virtual void Save(Bytes saveGameBytes, std::string_view slot) = 0;
};

/// The game's one road to what it keeps for its player: the slots "SLOT1", "SLOT2" and "CONFIG".
/// What was saved reads back at once and reaches the service later.
class PlatformSaveGame {
public:
    /// Made when it is first needed; kept until the game ends.
    static inline std::unique_ptr<SaveGameInterface> m_interface;

    static std::filesystem::path PersistentDataPath() { return backEnd().PersistentDataPath(); }
    static std::optional<Bytes> ReadAllBytes(std::string_view slot) {
        return backEnd().ReadAllBytes(slot);
    }
    static void Delete(std::string_view slot) { backEnd().Delete(slot); }
    static bool Exists(std::string_view slot) { return backEnd().Exists(slot); }
    static void Save(Bytes saveGameBytes, std::string_view slot) {
        backEnd().Save(std::move(saveGameBytes), slot);
    }

private:
    static SaveGameInterface& backEnd();
};

/// Another back-end: each slot is a file of the data folder. What the file system refuses is an
/// exception for the caller.
class PCSaveGame : public SaveGameInterface {
public:
    std::filesystem::path PersistentDataPath() const override;
    std::optional<Bytes> ReadAllBytes(std::string_view filePath) override;
    void Delete(std::string_view filePath) override;
    bool Exists(std::string_view filePath) override;
    void Save(Bytes saveGameBytes, std::string_view fileName) override;
};
