/*
 * Runs DialogueManager on small tables written in place and on the game's own dialogue file, then
 * opens a scene with wrong names in it. The fixture holds a fresh TestWorld for each test; table()
 * puts a manager into it and splits the text, and joined() sets the language and reads the result
 * through the static functions. So table() comes before the first lookup. Errors are gathered in
 * world.log, which several tests compare as a whole list.
 */
#include <fstream>

#include "engine/audio/audio.h"
#include "engine/core/assets.h"
#include "game/ui/hud/loc_text_mesh.h"
#include "game/weapons/inventory_item.h"
#include "tests/support/test_world.h"

#include <gtest/gtest.h>

using Language = DialogueManager::Language;

namespace {

class Texts : public testing::Test {
protected:
    DialogueManager& table(const std::string& content) {
        auto& texts = world.make<DialogueManager>("Texts");
        texts.SplitCSV(content);
        return texts;
    }
    // Ends each line with '|', so that no text, an empty text and several lines can be told apart:
    // a null result gives "none", one empty line "|", two lines "one|two|".
    static std::string joined(const std::string& id, Language language = Language::English) {
        DialogueManager::SetLanguage(language, false);
        const auto* lines = DialogueManager::GetLines(id);
        if (!lines) return "none";
        std::string all;
        for (const std::string& line : *lines) all += line + '|';
        return all;
    }
    TestWorld world;
};

}  // namespace

TEST_F(Texts, TheTableSplitsIntoLanguagesAndLines) {
    // '@' ends a record and a comma ends a field, while quotes keep a comma or line break inside.
    // The break before id2 doesn't become part of its id. The B of id2 is followed by '@' at once,
    // so it doesn't count as a text.
    table(
        "head,er@id1,\"Hello, you\",\"Bonjour\",@\r\nid2,A,B@only,@id3,\"one\ntwo\",,@"
        "id1,again,@");
    EXPECT_EQ(joined("id1"), "Hello, you|");
    EXPECT_EQ(joined("id1", Language::EnglishAsia), "Bonjour|");
    EXPECT_EQ(joined("id1", Language::French), "none");
    EXPECT_EQ(joined("id2"), "A|");
    EXPECT_EQ(joined("id2", Language::EnglishAsia), "none") << "no comma ends it";
    EXPECT_EQ(joined("only"), "none");
    EXPECT_EQ(joined("id3"), "one|two|");
    EXPECT_EQ(joined("id3", Language::EnglishAsia), "|");
    // The second id1 is reported, and the first one's text stays, as the lookups above show.
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{"Duplicate Text ID: id1"});
}

TEST_F(Texts, NumbersHaveTheLanguagesDecimalSign) {
    table("");
    for (const auto& [language, written] :
         {std::pair(Language::English, "12.3"), std::pair(Language::German, "12,3")}) {
        DialogueManager::SetLanguage(language, false);
        EXPECT_EQ(DialogueManager::Decimal(12.300001f), written);
    }
    // German is still set here from the last turn of the loop, yet a whole number gets no sign at
    // all.
    EXPECT_EQ(DialogueManager::Decimal(100), "100");
}

namespace {

/// The text ids in all scenes and templates: what stands behind "locId" and in lists of "ctxt…".
void collectIds(const Json& json, const std::string& name, std::vector<std::string>& to) {
    const bool tells = name == "locId" || name.starts_with("ctxt");
    if (tells && json.isText() && !json.text().ends_with('_')) to.emplace_back(json.text());
    // Elements are judged by the name of their list, so both texts in "ctxtA": ["x", "y"] are
    // taken. In a table each member brings its own name instead.
    if (json.isList())
        for (const Json& element : json.list()) collectIds(element, name, to);
    if (json.isTable())
        for (const auto& [member, value] : json.table()) collectIds(value, member, to);
}

}  // namespace

TEST_F(Texts, EveryTextOfTheGameIsThereInEveryLanguage) {
    auto& texts = table(assets::read("assets/text/dialogue.csv").value());
    std::vector<std::string> ids{"ui_ctx_select_input", "ui_ctx_curr_bind", "ctxt_control_bind",
                                 "ui_graphics_balanced", "ui_graphics_performance"};
    for (const char* folder : {"assets/scenes", "assets/templates"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
            if (file.path().extension() == ".json")
                collectIds(assets::readJson(file.path()), "", ids);
    // An item has no id field to collect: its ids are made from the object's name, so a child
    // "Lamp" needs both "Lamp_name" and "Lamp_desc".
    for (const SceneObject& item : templates::find("item_database")->children())
        for (const char* part : {"_name", "_desc"}) ids.push_back(item.name + part);

    // Guards the loop below, which would pass with hardly any ids if the folders or the names of
    // the fields changed.
    EXPECT_GT(ids.size(), 100u);
    for (const std::string& id : ids)
        for (std::size_t i = 0; i < languageCount; ++i) {
            const auto& block = texts.speechChains[id].block[i];
            EXPECT_TRUE(block && !block->lines.front().empty())
                << id << " in " << DialogueManager::NameOf(Language(i));
        }
    // An id that stands twice in the real table would fail here too, as it is logged as an error.
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

TEST_F(Texts, ANameThatNothingKnowsIsOneLineWhenTheSceneIsRead) {
    world.add<Audio>(Audio::Output::silent);
    world.open("typos");
    // Comparing the whole list fixes the number and order of the messages: one for each wrong
    // name, with the path down to the field and, in a list, the index.
    EXPECT_EQ(world.log.errors(),
              (std::vector<std::string>{
                  "scenes/typos.json: Thing: LocTextMesh.locId: expected the id of a text, found "
                  "\"ui_yess\"",
                  "scenes/typos.json: Thing: ConstantRangedSound.soundId: expected a sound event, "
                  "found \"Stpe\"",
                  "scenes/typos.json: Thing: TrinketDesk.itemList[0].reqKeyId: expected a save "
                  "key of settings/save_keys.json, found \"swrod\""}));
}
