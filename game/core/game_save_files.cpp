// Save records as files of the data folder, beside the slots.

#include <chrono>

#include "engine/data/data_folder.h"
#include "game/core/game_save.h"
#include "game/core/platform_save_game.h"

namespace {

// The number 20 is used too, so the numbers 0 to 20 make a ring of 21 files.
constexpr int lastBackup = 20;  // then the first one is replaced

// Turns a false result into an exception, so that SaveBinary and writeIncrementalBackup meet a
// failed write in the same catch as other errors.
void write(const std::filesystem::path& file, std::span<const std::uint8_t> bytes) {
    if (!data::write(file, data::asContent(bytes)))
        throw std::runtime_error("can't write " + file.string());
}

// The names set here are the ones fromJson looks up, so a name changed in one has to change in the
// other. Both key lists start as explicit lists, which keeps them lists in the file even when no
// key was added.
Json toJson(const GameSave::GameSaveData& data) {
    Json json, boolKeys{Json::List()}, intKeys{Json::List()};
    for (const std::string& id : data.boolKeys) boolKeys.push(id);
    for (const auto& [id, value] : data.intKeys) {
        Json key;
        key.set("id", id);
        key.set("value", value);
        intKeys.push(std::move(key));
    }
    json.set("boolKeys", std::move(boolKeys));
    json.set("intKeys", std::move(intKeys));
    json.set("spawnScene", data.spawnScene);
    json.set("spawnDoor", data.spawnDoor);
    json.set("gameTime", data.gameTime);
    json.set("weapon", data.weapon);
    json.set("arrows", data.arrows);
    json.set("night", data.night);
    json.set("timeStamp", data.timeStamp);
    json.set("deviceModel", data.deviceModel);
    return json;
}

GameSave::GameSaveData fromJson(const Json& json) {
    GameSave::GameSaveData data;
    for (const Json& id : json["boolKeys"].list()) data.boolKeys.push_back(id.toText());
    for (const Json& key : json["intKeys"].list())
        data.intKeys.push_back({key["id"].toText(), key["value"].toInt()});
    data.spawnScene = json["spawnScene"].toText();
    data.spawnDoor = json["spawnDoor"].toText();
    data.gameTime = json["gameTime"].toFloat();
    data.weapon = json["weapon"].toText();
    data.arrows = json["arrows"].toText();
    data.night = json["night"].toBool();
    data.timeStamp = json["timeStamp"].toText();
    data.deviceModel = json["deviceModel"].toText();
    return data;
}

// Both are views into the XML that was searched, so that text has to outlive the element. The
// content is raw: signs such as &lt; are still written out.
struct Element {
    std::string_view name, content;
};

/// The elements that a piece of XML holds, one after another. What isn't closed ends it.
std::vector<Element> elementsIn(std::string_view xml) {
    std::vector<Element> found;
    std::size_t at = 0;
    // Walks over siblings only, since each element's content is jumped over. In "<a>1</a><b/>" the
    // first tag ends at 2, the content "1" lies at 3, and the search goes on at 4, where "</a>" is
    // skipped before b is found at 8.
    while ((at = xml.find('<', at)) != xml.npos) {
        const std::size_t end = xml.find('>', at);
        if (end == xml.npos) break;
        const std::string_view tag = xml.substr(at + 1, end - at - 1);
        at = end + 1;
        // Skips declarations, comments and the closing tag that the previous round stopped at.
        if (tag.empty() || std::string_view("?!/").find(tag[0]) != tag.npos) continue;
        // Ends the name at a blank or slash, which drops attributes: both "arrows/" and "arrows
        // x='1'" give "arrows".
        const std::string_view name = tag.substr(0, tag.find_first_of(" \t\r\n/"));
        Element& element = found.emplace_back(Element{name, {}});
        if (tag.back() == '/') continue;
        // The first closing tag of this name ends the element, so an element mustn't contain
        // another of its own name.
        const std::size_t close = xml.find("</" + std::string(name) + ">", at);
        // An unclosed element gets all the remaining text, and the break below then ends the
        // search, as nothing is left to look through.
        element.content = xml.substr(at, close == xml.npos ? close : close - at);
        if (close == xml.npos) break;
        at = close;
    }
    return found;
}

// Finds direct children only, and the first one wins when a name occurs twice. A missing element
// and an empty one both give an empty view.
std::string_view contentOf(std::string_view xml, std::string_view name) {
    for (const Element& element : elementsIn(xml))
        if (element.name == name) return element.content;
    return {};
}

std::string textOf(std::string_view xml, std::string_view name) {
    std::string text(contentOf(xml, name));
    constexpr std::pair<std::string_view, char> signs[] = {
        {"&lt;", '<'}, {"&gt;", '>'}, {"&quot;", '"'}, {"&apos;", '\''}, {"&amp;", '&'}};
    // "&amp;" has to come last: "&amp;lt;" stands for the text "&lt;" and would turn into "<" if
    // the ampersand were replaced first. Stepping past each replaced sign keeps a fresh '&' from
    // being read again.
    for (const auto& [written, meant] : signs)
        for (std::size_t at = 0; (at = text.find(written, at)) != text.npos; ++at)
            text.replace(at, written.size(), 1, meant);
    return text;
}

// Expects the content of the root element, not the whole file. Numbers that are missing or
// unreadable become 0, and night is true for the exact text "true" only.
GameSave::GameSaveData fromXml(std::string_view xml) {
    GameSave::GameSaveData data;
    for (const Element& key : elementsIn(contentOf(xml, "boolKeys")))
        data.boolKeys.emplace_back(key.content);
    for (const Element& key : elementsIn(contentOf(xml, "intKeys")))
        data.intKeys.push_back(
            {textOf(key.content, "id"), std::atoi(textOf(key.content, "value").c_str())});
    data.spawnScene = textOf(xml, "spawnScene");
    data.spawnDoor = textOf(xml, "spawnDoor");
    data.gameTime = std::strtof(textOf(xml, "gameTime").c_str(), nullptr);
    data.weapon = textOf(xml, "weapon");
    data.arrows = textOf(xml, "arrows");
    data.night = textOf(xml, "night") == "true";
    data.timeStamp = textOf(xml, "timeStamp");
    data.deviceModel = textOf(xml, "deviceModel");
    return data;
}

}  // namespace

void GameSave::SaveBinary() {
    const auto started = std::chrono::steady_clock::now();
    const auto target = file(".sav");
    logInfo("Save file: ", target.string());
    // Has to be stored before the first write, because writeErrorToDisk prints saveData.
    saveData = gather();
    const Bytes bytes = saveData.ToBytes();
    bool success = true;
    try {
        write(target, bytes);
    } catch (const std::exception& error) {
        logInfo("ERROR: exeption while saving: ", error.what());
        writeErrorToDisk("saving", error);
        success = false;
    }
    // Runs even when the main file failed, so the progress may still survive in a backup.
    writeIncrementalBackup(bytes);
    const std::chrono::duration<float> took = std::chrono::steady_clock::now() - started;
    logInfo("Saved file, took: ", took.count(), " seconds - success: ", success);
}

// Catches its own errors, so a failed backup doesn't change the success that SaveBinary logs.
void GameSave::writeIncrementalBackup(std::span<const std::uint8_t> dataToSave) {
    try {
        write(file(text::join("_backup", backupNumber, ".sav")), dataToSave);
    } catch (const std::exception& error) {
        logInfo("ERROR: exeption while backing up save via copy: ", error.what());
        writeErrorToDisk("saving_backup", error);
    }
    // Moves on after a failure as well: 19 leads to 20, and 20 leads back to 0.
    backupNumber = backupNumber < lastBackup ? backupNumber + 1 : 0;
}

void GameSave::writeErrorToDisk(std::string_view intro, const std::exception& e) const {
    data::write(PlatformSaveGame::PersistentDataPath() / "Save_Error.txt",
                text::join(intro, "\n", e.what(), "\n", saveData.PrintLines(), "End of file\n"));
}

bool GameSave::LoadBinary(bool inGame) {
    const auto content = data::read(file(".sav"));
    // A missing file skips readFrom but still reaches finishLoad, which has to set up the game's
    // state either way.
    return finishLoad(content && readFrom(data::asBytes(*content)), inGame);
}

// Writes the .bak file first, reads it back, and touches the real file only when the bytes match.
// If the second write breaks off, LoadBinarySafe can still fall back on the verified copy.
void GameSave::SaveBinarySafe() {
    const std::string target = file(".sav").string(), beside = file(".bak").string();
    logError("[OBELLAN] Save file (SAFE): ", target);
    saveData = gather();
    const Bytes bytes = saveData.ToBytes();
    try {
        PlatformSaveGame::Save(bytes, beside);
        // A read that gives nothing is unequal to the bytes, so it counts as a mismatch too.
        if (PlatformSaveGame::ReadAllBytes(beside) == bytes)
            return PlatformSaveGame::Save(bytes, target);
    } catch (const std::exception& error) {
        return logInfo("Couldnt save over ", target, ": ", error.what());
    }
    // Only a mismatch gets here, since a thrown error has already returned. The .sav file hasn't
    // been written in this call.
    logInfo("Safe Data cannot be read after save, FILE CORRUPTION!");
    data::write(PlatformSaveGame::PersistentDataPath() / "save_dump.txt",
                "Error during saving, dumping save data:\n" + saveData.PrintLines());
}

bool GameSave::LoadBinarySafe(bool inGame) {
    const auto readStored = [this](const std::filesystem::path& path) {
        const auto bytes = PlatformSaveGame::ReadAllBytes(path.string());
        return bytes && readFrom(*bytes);
    };
    // The order matters: the .bak file is opened only when the .sav file is missing or can't be
    // decoded.
    bool found = readStored(file(".sav"));
    if (!found) {
        logInfo("Failed to load file, try .bak file");
        found = readStored(file(".bak"));
    }
    if (found) logInfo("Load Binary (SAFE) Success!");
    return finishLoad(found, inGame);
}

void GameSave::SaveJSON() {
    saveData = gather();
    data::write(file(".json"), toJson(saveData).dump(4));
}

bool GameSave::LoadJSON(bool inGame) {
    std::string error;
    // A missing file is parsed as empty text. Anything that isn't a table leaves saveData as it
    // was and is reported to finishLoad as not found.
    const Json json = Json::parse(data::read(file(".json")).value_or(""), error);
    if (json.isTable()) saveData = fromJson(json);
    return finishLoad(json.isTable(), inGame);
}

bool GameSave::LoadXML(bool inGame) {
    // This path lies directly in the data folder, unlike those from file(), which go through
    // SAVEDATA.
    const auto place = PlatformSaveGame::PersistentDataPath() / ("Save_" + saveId + ".xml");
    const std::string xml = data::read(place).value_or("");
    const std::vector<Element> record = elementsIn(xml);
    // The first element is the root, since elementsIn skips the XML declaration. Its name isn't
    // checked.
    if (!record.empty()) saveData = fromXml(record.front().content);
    return finishLoad(!record.empty(), inGame);
}
