#include <gtest/gtest.h>

#include <regex>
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
void findInCode(const std::string& code, Names& names) {
    static const std::regex statement(R"((SoundEngine::Event\(|\bsound\(|SoundName )[^;]*;)");
    static const std::regex name(R"re("([A-Z]\w+)")re");
    for (std::sregex_iterator found(code.begin(), code.end(), statement), end; found != end;
         ++found) {
        const std::string text = found->str();
        for (std::sregex_iterator one(text.begin(), text.end(), name); one != end; ++one)
            names.insert((*one)[1]);
    }
}

/// The fields of components that hold a sound's name, and what clips let sound.
void findInData(const Json& data, Names& names, Names& places) {
    for (std::size_t i = 0; i + 1 < data.list().size(); ++i)
        if (data.list()[i].text().ends_with("PlaySound")) names.insert(data.list()[i + 1].toText());
    for (const Json& element : data.list()) findInData(element, names, places);
    const Type* type = types::find(data["type"].text());
    for (const auto& [member, value] : data.table()) {
        findInData(value, names, places);
        const Field* field = type ? type->field(member) : nullptr;
        if (field && field->kind == &fieldKind<SoundName>) names.insert(value.toText());
        if (member == "soundLevelArea") places.insert(value.toText());
    }
}

}  // namespace

/// A name that nobody has given a sound would be guessed, or silent.
TEST(SoundNames, AllHaveASoundOfTheirOwn) {
    const TestWorld world;
    Names names, places;
    for (const auto& file : filesIn("game")) findInCode(assets::read(file).value_or(""), names);
    for (const char* folder :
         {"assets/scenes", "assets/templates", "assets/animators", "assets/timelines"})
        for (const auto& file : filesIn(folder)) findInData(assets::readJson(file), names, places);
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
}
