// What a playthrough can ask of the save record, as it was last saved:
//
//     expect record currency 3      a counter
//     expect record some_door       a flag that is true
//     wait record spawnDoor Door    where the player comes back; likewise spawnScene, weapon, arrows
#include "engine/app/playthrough.h"
#include "game/core/game_save.h"

namespace {

std::string recorded(const GameSave::GameSaveData& data, std::string_view name) {
    if (name == "spawnDoor") return data.spawnDoor;
    if (name == "spawnScene") return data.spawnScene;
    if (name == "weapon") return data.weapon;
    if (name == "arrows") return data.arrows;
    for (const GameSave::IntKey& key : data.intKeys)
        if (key.id == name) return std::to_string(key.value);
    const bool isSet =
        std::find(data.boolKeys.begin(), data.boolKeys.end(), name) != data.boolKeys.end();
    return text::join(isSet);
}

[[maybe_unused]] const bool conditionTold = [] {
    Playthrough::addCondition("record", [](const Playthrough::Words& words) {
        if (!GameSave::currentSave || words.empty()) return false;
        return recorded(GameSave::currentSave->saveData, words[0]) ==
               (words.size() > 1 ? words[1] : "True");
    });
    return true;
}();

}  // namespace
