// How a save record gets into its slot and back.

#include "game/core/arrival.h"
#include "game/core/game_save.h"
#include "game/core/game_time_tracker.h"
#include "game/core/platform_save_game.h"
#include "game/core/stored_records.h"
#include "game/platform/halvane_save_game.h"

// The ten fields of GameSaveData are also listed by hand in gather, toJson, fromJson and fromXml,
// so a new one needs a line in each.
STORED_RECORD(GameSave::IntKey, "GameSave+IntKey", id, value)
STORED_RECORD(GameSave::GameSaveData, "GameSave+GameSaveData", boolKeys, intKeys, spawnScene,
              spawnDoor, gameTime, weapon, arrows, night, timeStamp, deviceModel)

namespace {

// Where absorb sends the player when the record names no level.
constexpr const char* firstLevel = "lvl_HallOfDoors";

}  // namespace

std::vector<std::uint8_t> GameSave::GameSaveData::ToBytes() const {
    return stored_records::codec.write(*this);
}

GameSave::GameSaveData GameSave::GameSaveData::FromBytes(std::span<const std::uint8_t> bytes) {
    return stored_records::codec.read<GameSaveData>(bytes);
}

// Only a to z are changed, whatever the locale: "save1" becomes "SAVE1". Ids that differ only in
// case therefore share a slot, while file() keeps their case.
std::string GameSave::slot() const {
    std::string name = saveId;
    for (char& c : name)
        if (c >= 'a' && c <= 'z') c = char(c - 'a' + 'A');
    return name;
}

// The ending may carry more than an extension: id "a1" with "_backup3.sav" gives
// SAVEDATA/Save_a1_backup3.sav.
std::filesystem::path GameSave::file(std::string_view ending) const {
    return PlatformSaveGame::PersistentDataPath() / text::join("SAVEDATA/Save_", saveId, ending);
}

// --- Writing

void GameSave::AutoSave() {
    logInfo("SAVING GAME... autosave on scene change");
    Save();
}

void GameSave::SaveGameState() {
    logInfo("SAVING GAME...");
    GetSaveData()->Save();
}

void GameSave::Save() {
    GameSaveData data = gather();
    logInfo("[BRQX] [Halvane] SaveBinaryCloud: ", slot());
    try {
        // A level that is tried by itself is played without a slot.
        if (!saveId.empty()) PlatformSaveGame::Save(data.ToBytes(), slot());
    } catch (const std::exception& error) {
        logInfo("Couldnt save slot name ", slot(), ": ", error.what());
    }
    // Happens even when the slot couldn't be written or there is none, so saveData holds the
    // latest gathered state. The move has to stay behind ToBytes, which still needs the data.
    saveData = std::move(data);
}

GameSave::GameSaveData GameSave::gather() {
    // Only keys that are true are stored. A false one is simply absent after loading, because
    // absorb clears the table and sets what the record lists.
    GameSaveData data;
    for (const auto& [id, state] : boolKeys)
        if (state) data.boolKeys.push_back(id);
    for (const auto& [id, value] : countKeys) data.intKeys.push_back({id, value});
    data.spawnScene = spawnScene;
    data.spawnDoor = spawnId;
    // A side effect of every save: the next arrival gets this spawn id as well.
    Arrival::next.spawnId = spawnId;
    if (GameTimeTracker::instance) data.gameTime = GameTimeTracker::instance->GetTime();

    data.weapon = weaponId;
    data.arrows = arrowId;
    data.night = nightTime;
    data.timeStamp = stored_records::timeStamp();
    data.deviceModel = stored_records::deviceModel();
    // Called last, when the fields above are already filled in.
    gathering(data);
    return data;
}

// Compares slot names rather than objects, so erasing through another GameSave with the same slot
// drops the current one too.
void GameSave::Erase() {
    const std::string name = slot();
    logInfo("ERASE FILE: ", name);
    if (PlatformSaveGame::Exists(name)) PlatformSaveGame::Delete(name);
    // The next save would bring the progress back. Whoever erases may hold this record by the
    // current one only, so it has to live until here.
    if (currentSave && currentSave->slot() == name) currentSave.reset();
}

// --- Reading

bool GameSave::Load(bool inGame) {
    logInfo("Load file: ", file(".sav").string());
    logInfo("[BRQX] [Halvane] Load File Cloud ", slot());
    const bool found = readSlot();
    if (!found) logInfo("[BRQX] [Halvane] Load Binary Cloud Failed:", slot());
    return finishLoad(found, inGame);
}

// On failure, the member found keeps the reason, while the result only says whether saveData was
// replaced.
bool GameSave::readSlot() {
    const std::string name = slot();
    logInfo("Loading file: ", name);
    if (!PlatformSaveGame::Exists(name)) {
        logInfo("File not found: ", name);
        // Keeps an empty slot apart from one that couldn't be reached, where progress may still
        // exist.
        found = HalvaneSaveGame::IsOutOfReach(name) ? Found::noAnswer : Found::nothing;
        return false;
    }
    // A slot that exists but yields nothing goes on as empty bytes, so that readFrom decides about
    // it as about any other content.
    const Bytes bytes = PlatformSaveGame::ReadAllBytes(name).value_or(Bytes());
    if (readFrom(bytes)) return true;
    found = stored_records::keepUnreadable(name, bytes) ? Found::damageWithCopy : Found::damage;
    return false;
}

// Decodes into a temporary, so asking for the time leaves saveData and the game's state alone. A
// missing slot and a damaged one both give an empty text.
std::string GameSave::LastSaved() const {
    const std::string name = slot();
    if (!PlatformSaveGame::Exists(name)) return "";
    try {
        const Bytes bytes = PlatformSaveGame::ReadAllBytes(name).value_or(Bytes());
        return GameSaveData::FromBytes(bytes).timeStamp;
    } catch (const std::exception&) {
        return "";  // who loads it tells why
    }
}

// Decoding finishes before the assignment, so a RecordError leaves the previous saveData whole.
// Other exceptions pass through to the caller.
bool GameSave::readFrom(std::span<const std::uint8_t> bytes) {
    try {
        saveData = GameSaveData::FromBytes(bytes);
    } catch (const RecordError& error) {
        logError("ERROR: exeption while loading file: ", error.what(),
                 " RecordError: ", error.what());
        return false;
    }
    logInfo("GAMESAVE: Found File Binary");
    return true;
}

bool GameSave::finishLoad(bool found, bool inGame) {
    // Stays true once any load has succeeded. A later load that finds nothing then absorbs the
    // saveData still held and returns true as well. It has to be set before absorb, which reads
    // it.
    didLoad = didLoad || found;
    absorb(inGame);
    if (didLoad)
        saveData.Print();
    else
        logInfo("GAMESAVE: Failed Load");
    return didLoad;
}

// Without a loaded record this still empties both key tables and picks the first level, but leaves
// door, weapon and arrows as they are.
void GameSave::absorb(bool inGame) {
    logInfo("AbsorbLoadedData");
    countKeys.clear();
    boolKeys.clear();
    spawnScene = firstLevel;
    if (didLoad) {
        if (GameTimeTracker::instance) logInfo("[", saveId, "] Load GameTime: ", saveData.gameTime);
        smashedPots.clear();
        // Called while both key tables are still empty and the scene is still the first level.
        wasRead(saveData);
        for (const auto& [id, value] : saveData.intKeys) countKeys[id] = value;
        for (const std::string& id : saveData.boolKeys) boolKeys[id] = true;
        // A damaged record may name any scene.
        const bool isLevel = saveData.spawnScene.starts_with("lvl");
        if (isLevel) spawnScene = saveData.spawnScene;
        // Only the prefix is tested: "menu" is logged and replaced by the first level, whereas an
        // empty name is replaced silently.
        if (!isLevel && !saveData.spawnScene.empty())
            logError("The save names \"", saveData.spawnScene, "\", which is no level; going to ",
                     spawnScene);
        spawnId = saveData.spawnDoor;
        weaponId = saveData.weapon;
        logInfo("GSAVE[", saveId, "] - WeaponId: ", weaponId);
        // An empty entry keeps the current arrows, unlike the weapon, which is taken over even
        // when empty.
        if (!saveData.arrows.empty()) arrowId = saveData.arrows;
    }
    // Stands outside the branch above, so in game the night follows saveData even when nothing was
    // loaded.
    if (inGame) {
        logInfo("GS Night (load): ", saveData.night);
        nightTime = saveData.night;
    }
}

// --- Listing

std::string GameSave::GameSaveData::PrintLines() const {
    std::string lines = "GAMESAVE: bool keys: \n";
    for (const std::string& id : boolKeys) lines += " - key[bool]: " + id + "\n";
    lines += "GAMESAVE: int keys: \n";
    for (const IntKey& key : intKeys)
        lines += " - key[int]: " + key.id + " Value: " + std::to_string(key.value) + "\n";
    return lines + "GAMESAVE: spawnScene: " + spawnScene + "\nGAMESAVE: spawnDoor: " + spawnDoor +
           "\n";
}

void GameSave::GameSaveData::Print() const {
    const std::string lines = PrintLines();
    // Relies on PrintLines ending with a line break. Without it, find would give npos, and npos +
    // 1 is 0, so the loop would start over forever.
    for (std::size_t at = 0, end; at < lines.size(); at = end + 1) {
        end = lines.find('\n', at);
        logInfo(std::string_view(lines).substr(at, end - at));
    }
}
