#pragma once
#include <filesystem>
#include <span>

#include "engine/engine.h"
#include "game/core/key_table.h"

/// The game's progress in one save slot: named flags and counters, where to respawn, what the hero
/// holds. Whatever must last wires itself to these keys. The inventory mirrors itself here too:
/// each item is a counter named by its id.
class GameSave {
public:
    struct IntKey {
        std::string id;
        int value = 0;
    };

    /// What a slot holds, as it is stored.
    struct GameSaveData {
        std::vector<std::string> boolKeys;  // those that are true
        std::vector<IntKey> intKeys;
        std::string spawnScene;
        std::string spawnDoor;
        float gameTime = 0;  // seconds
        std::string weapon;
        std::string arrows;
        bool night = false;
        std::string timeStamp;
        std::string deviceModel;

        void Print() const;
        /// The same as one text.
        std::string PrintLines() const;

        std::vector<std::uint8_t> ToBytes() const;
        /// Throws RecordError when they hold anything else.
        static GameSaveData FromBytes(std::span<const std::uint8_t> bytes);
    };

    /// The record of the slot being played, or none.
    static inline std::shared_ptr<GameSave> currentSave;

    // --- What is part of the game's state, but lives elsewhere
    /// Before the record is stored: whoever keeps such a thing writes it down.
    static inline Event<GameSaveData&> gathering;
    /// Once it has been read: he takes it from there.
    static inline Event<const GameSaveData&> wasRead;
    static inline bool nightTime = false;  // in the world now; LightNight shows it
    /// How many of each group of PotKeys are smashed, since a record was read.
    static inline std::unordered_map<std::string, int> smashedPots;

    std::string saveId;     // "slot1" is stored in the slot "SLOT1"
    GameSaveData saveData;  // last read from or written to the slot
    std::string spawnScene;
    std::string spawnId;  // a spawn point or door
    std::string spawnSceneT, spawnIdT;
    bool tempSpawn = false;  // the two above count
    KeyTable<int> countKeys;
    KeyTable<bool> boolKeys;
    std::string weaponId;
    std::string arrowId;
    int backupNumber = 0;
    bool didLoad = false;  // a load has found and read the slot
    /// What a load has found that read no record.
    enum class Found { nothing, damage, damageWithCopy, noAnswer } found = Found::nothing;

    GameSave() = default;
    explicit GameSave(std::string id) : saveId(std::move(id)) {}

    /// The current record; a new one without a slot when there is none.
    static std::shared_ptr<GameSave> GetSaveData();
    static std::shared_ptr<GameSave> CreateNewSave();

    /// A change is told to the service, and with `save` the record is written to its slot.
    void SetKeyState(std::string_view id, bool state, bool save = false);
    /// What is won before its end has been seen: it is in the slot from now on, also for who leaves,
    /// quits or loses the game meanwhile. An empty id is none.
    static void rememberVictory(std::string_view id);
    // Who asks, of whatever record, has a current one afterwards.
    /// An empty id counts as unlocked.
    bool IsKeyUnlocked(std::string_view id) const;
    int GetCountKey(std::string_view id) const;
    void SetCountKey(std::string_view id, int value);
    void AddToCountKey(std::string_view id, int quantity);
    void IncreaseCountKey(std::string_view id, int value) { AddToCountKey(id, value); }

    void SetSpawnPoint(std::string_view scene, std::string_view id);
    /// Goes before the other until the next level, and is never stored.
    void SetTempSpawnPoint(std::string_view scene, std::string_view id);
    void ClearTempSpawn() { tempSpawn = false; }
    const std::string& GetSpawnScene() const { return tempSpawn ? spawnSceneT : spawnScene; }
    const std::string& GetSpawnID() const { return tempSpawn ? spawnIdT : spawnId; }
    /// Before a respawn: tells the level's spawn points which of them is meant.
    void LoadSpawnPoint();

    /// As last loaded or saved; GameTimeTracker holds the running count.
    float GetGameTime() const { return saveData.gameTime; }
    /// "01:02:05"; whole days are left out.
    std::string GetGameTimeString() const;
    bool GetNightState() const { return saveData.night; }
    void SetNightState(bool value) { saveData.night = value; }
    const std::string& GetWeaponId() const { return weaponId; }
    const std::string& GetArrowId() const { return arrowId; }
    bool IsLoaded() const { return didLoad; }
    /// When the slot was written last, as texts that sort; empty where it can't be read. Loads nothing.
    std::string LastSaved() const;

    void Save();
    void AutoSave();
    static void SaveGameState();
    /// Empties the slot. When the current record is this slot's, there is none afterwards.
    void Erase();
    /// Reads the slot and makes its content that of the live inventory and equipment, and with
    /// `inGame` of day and night. The answer is whether this record was ever read.
    bool Load(bool inGame);

    // The same record as files of the data folder, for development; the game uses its slots.
    void SaveBinary();
    void writeIncrementalBackup(std::span<const std::uint8_t> dataToSave);
    void writeErrorToDisk(std::string_view intro, const std::exception& e) const;
    bool LoadBinary(bool inGame);
    /// Writes a second file first and replaces the first only when that one reads back.
    void SaveBinarySafe();
    bool LoadBinarySafe(bool inGame);
    void SaveJSON();
    bool LoadJSON(bool inGame);
    /// A record that somebody wrote down as XML: an element for each field, in lists one for each entry.
    bool LoadXML(bool inGame);

private:
    std::string slot() const;
    std::filesystem::path file(std::string_view ending) const;
    GameSaveData gather();
    bool readSlot();
    bool readFrom(std::span<const std::uint8_t> bytes);
    bool finishLoad(bool found, bool inGame);
    void absorb(bool inGame);
};
