/*
 * Stands in for the platform's save storage, so that tests can look into the slots, count the
 * saves and put in records of their own. While a store lives, the game's static interface points
 * to it; files go to a temporary folder.
 */
#pragma once
#include <map>
#include <string>

#include "engine/data/data_folder.h"
#include "game/core/platform_save_game.h"
#include "tests/support/test_world.h"

/// Keeps the game's slots in memory for as long as it lives.
class MemoryStore {
public:
    MemoryStore() {
        data::setFolder(folder.path);
        PlatformSaveGame::m_interface = std::make_unique<BackEnd>(*this);
    }
    // The back end refers to this store, so it has to go before the slots and the folder do.
    ~MemoryStore() { PlatformSaveGame::m_interface.reset(); }

    std::map<std::string, Bytes, std::less<>> slots;
    int saves = 0;
    TemporaryFolder folder;

private:
    struct BackEnd : SaveGameInterface {
        explicit BackEnd(MemoryStore& store) : store(store) {}
        std::filesystem::path PersistentDataPath() const override { return store.folder.path; }
        std::optional<Bytes> ReadAllBytes(std::string_view slot) override {
            const auto found = store.slots.find(slot);
            return found == store.slots.end() ? std::nullopt : std::optional(found->second);
        }
        // Deleting leaves an empty entry. Exists therefore takes empty bytes for no slot, while
        // ReadAllBytes still returns them.
        void Delete(std::string_view slot) override { store.slots[std::string(slot)].clear(); }
        bool Exists(std::string_view slot) override {
            const auto bytes = ReadAllBytes(slot);
            return bytes && !bytes->empty();
        }
        void Save(Bytes bytes, std::string_view slot) override {
            store.slots[std::string(slot)] = std::move(bytes);
            ++store.saves;
        }
        MemoryStore& store;
    };
};

/// A stored record as another writer wrote it.
inline Bytes storedSample(const std::string& name) {
    // A missing sample throws here, so a test can't go on with an empty record.
    const auto content = data::read("tests/data/records/" + name).value();
    return {content.begin(), content.end()};
}
