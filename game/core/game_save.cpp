/*
 * Keeps the game's progress in memory: flags and counters by key, and the stored and temporary
 * spawn points. GetSaveData hands out the shared current record and makes an empty one when there
 * is none, so callers needn't check for null. A changed flag can be saved at once and is reported
 * to telemetry, while counters just change in the record.
 */
#include "game/core/game_save.h"

#include <cinttypes>
#include <cstdio>
#include <limits>

#include "game/core/arrival.h"
#include "game/platform/halvane_plugin_manager.h"

std::shared_ptr<GameSave> GameSave::GetSaveData() {
    return currentSave ? currentSave : CreateNewSave();
}

std::shared_ptr<GameSave> GameSave::CreateNewSave() {
    currentSave = std::make_shared<GameSave>();
    return currentSave;
}

// --- Flags and counters

void GameSave::SetKeyState(std::string_view id, bool state, bool save) {
    // A flag that was never true needs no entry to be false.
    const bool* present = boolKeys.find(id);
    // Setting a flag to what it already is ends here, without save or telemetry.
    if (state == (present && *present)) return;
    boolKeys[id] = state;
    if (save) AutoSave();
    HalvanePluginManager::CheckTelemetry(id);
}

void GameSave::rememberVictory(std::string_view id) {
    if (!id.empty()) GetSaveData()->SetKeyState(id, true, true);
}

bool GameSave::IsKeyUnlocked(std::string_view id) const {
    // Called for its effect: there is a current record afterwards. The lookup itself stays in this
    // record.
    GetSaveData();
    const bool* state = boolKeys.find(id);
    return id.empty() || (state && *state);
}

int GameSave::GetCountKey(std::string_view id) const {
    GetSaveData();
    const int* value = countKeys.find(id);
    return value ? *value : 0;
}

void GameSave::SetCountKey(std::string_view id, int value) { countKeys[id] = value; }

void GameSave::AddToCountKey(std::string_view id, int quantity) {
    int& count = countKeys[id];
    // Summed in 64 bits and then clamped, so 2147483647 plus 1 stays 2147483647 instead of
    // overflowing.
    const std::int64_t sum = std::int64_t(count) + quantity;
    count = int(std::clamp<std::int64_t>(sum, std::numeric_limits<int>::min(),
                                         std::numeric_limits<int>::max()));
}

// --- Spawn points

void GameSave::SetSpawnPoint(std::string_view scene, std::string_view id) {
    logInfo("SetSpawnPoint: ", id);
    spawnScene = scene;
    spawnId = id;
}

void GameSave::SetTempSpawnPoint(std::string_view scene, std::string_view id) {
    logInfo("SetTempSpawnPoint: ", id);
    spawnSceneT = scene;
    spawnIdT = id;
    tempSpawn = true;
}

void GameSave::LoadSpawnPoint() {
    // A reference, so the assignments below change the arrival itself. With both ids empty it
    // keeps its old value.
    std::string& spawn = Arrival::next.spawnId;
    logInfo("Load spawn LevelSpawn.currentSpawnID: ", spawn);
    if (tempSpawn) {
        if (!spawnIdT.empty())
            spawn = spawnIdT;
        else if (!spawnId.empty())
            spawn = spawnId;
        logInfo("Temp spawn LevelSpawn.currentSpawnID: ", spawn, " spawnIdT: ", spawnIdT);
    }
    // The stored spawn point wins here; the door and scene are still those of the temporary one.
    if (!spawnId.empty()) {
        spawn = spawnId;
        logInfo("Override spawn LevelSpawn.currentSpawnID: ", spawn, " with: ", spawnId);
    }
}

std::string GameSave::GetGameTimeString() const {
    // A damaged record may hold any number.
    const auto seconds = GetGameTime() > 0 ? std::int64_t(std::min(GetGameTime(), 1e9f)) : 0;
    char shown[16];
    // Hours wrap at 24: 93784 seconds are 26 hours, 3 minutes and 4 seconds, and show as
    // "02:03:04".
    std::snprintf(shown, sizeof shown, "%02d:%02d:%02d", int(seconds / 3600 % 24),
                  int(seconds / 60 % 60), int(seconds % 60));
    return shown;
}
