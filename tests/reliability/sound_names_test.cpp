/*
 * Gathers the sound names that the game's code and data use and checks that the sound bank has an
 * event for each. findInCode scans source text behind a few markers, findInData walks parsed JSON,
 * and both add to one set. Areas and hit types are gathered apart and looked up among the choices
 * of LevelStart and the sounds of SwordHit.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/audio/sound_bank.h"
#include "engine/audio/sound_name.h"
#include "engine/core/assets.h"
#include "tests/support/test_world.h"

namespace {

using Names = std::set<std::string>;

std::vector<std::filesystem::path> filesIn(const char* folder) {
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file()) files.push_back(file.path());
    return files;
}

/// What the code posts, and what its fields are before a scene sets them.
void findInCode(std::string_view code, Names& names) {
    for (const std::string_view marker : {"SoundEngine::Event(", " sound(", "SoundName "})
        for (auto at = code.find(marker); at != code.npos; at = code.find(marker, at + 1)) {
            // Without a semicolon, npos - at is more than what is left, and substr takes the rest.
            const std::string_view statement = code.substr(at, code.find(';', at) - at);
            // Quotes are taken in pairs, and the search goes on behind each closing one, so
            // SoundName s = hit ? "Clash" : "Whoosh"; gives both names.
            for (auto open = statement.find('"'); open != statement.npos;) {
                const auto close = statement.find('"', open + 1);
                if (close == statement.npos) break;
                const std::string_view name = statement.substr(open + 1, close - open - 1);
                const bool isName =
                    !name.empty() && std::all_of(name.begin(), name.end(), [](char c) {
                        return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
                    });
                // A word has to begin with a capital to count as a sound's name. The cast is
                // needed because isupper is undefined for negative chars.
                if (isName && std::isupper(static_cast<unsigned char>(name[0])))
                    names.emplace(name);
                open = statement.find('"', close + 1);
            }
        }
}

/// The fields of components that hold a sound's name, and what clips let sound.
void findInData(const Json& data, Names& names, Names& places, Names& struck) {
    // The name follows the function's name in the list: ["PlaySound", "Step"] gives Step. Written
    // as i + 1 < size() because size() - 1 would wrap round on an empty list.
    for (std::size_t i = 0; i + 1 < data.list().size(); ++i)
        if (data.list()[i].text().ends_with("PlaySound")) names.insert(data.list()[i + 1].toText());
    for (const Json& element : data.list()) findInData(element, names, places, struck);
    const Type* type = types::find(data["type"].text());
    for (const auto& [member, value] : data.table()) {
        findInData(value, names, places, struck);
        const Field* field = type ? type->field(member) : nullptr;
        // Goes by the field's declared kind, whatever the field is called; each kind is one
        // object, so comparing addresses is enough.
        if (field && field->kind == &fieldKind<SoundName>) names.insert(value.toText());
        if (member == "soundLevelArea") places.insert(value.toText());
        if (member == "soundHitType") struck.insert(value.toText());
    }
}

}  // namespace

/// A name that nobody has given a sound would be guessed, or silent.
TEST(SoundNames, AllHaveASoundOfTheirOwn) {
    const TestWorld world;
    Names names, places, struck;
    for (const auto& file : filesIn("game")) findInCode(assets::read(file).value_or(""), names);
    for (const char* folder :
         {"assets/scenes", "assets/templates", "assets/animators", "assets/timelines"})
        for (const auto& file : filesIn(folder))
            findInData(assets::readJson(file), names, places, struck);
    // Guards against a search that finds next to nothing, after which the loops below would pass
    // without checking much.
    EXPECT_GT(names.size(), 50u);
    names.erase("");

    const SoundBank bank("game");
    for (const std::string& name : names)
        EXPECT_TRUE(bank.names(name)) << "assets/audio has no event " << name;
    const auto& known = bank.find("LevelStart")->choices;
    for (const std::string& place : places)
        EXPECT_TRUE(std::any_of(known.begin(), known.end(),
                                [&](const auto& one) { return one.first == place; }))
            << "LevelStart in assets/audio/game.json has no music for " << place;

    struck.erase("Enemy");  // whatever has no sound of its own
    for (const std::string& what : struck)
        EXPECT_TRUE(std::any_of(
            bank.find("SwordHit")->sounds.begin(), bank.find("SwordHit")->sounds.end(),
            [&](const BankSound& sound) {
                return !sound.when.empty() && std::ranges::count(sound.when[0].second, what) > 0;
            }))
            << "SwordHit in assets/audio/blade.json doesn't know " << what;
}
