/*
 * Holds the list of achievements against the content of the game. One test searches the text of
 * sources, scenes and templates for each ID; the other opens every scene whose name starts with
 * "lvl" and counts what lies in it. The paths are relative, so the tests must run from the folder
 * that holds game and assets.
 */
#include "game/platform/achievement_control.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/core/assets.h"
#include "game/world/objects/collectables/truth_tablet.h"
#include "game/world/objects/drop_item.h"
#include "game/world/objects/forest_spirits/forest_spirit.h"
#include "tests/support/test_world.h"

namespace {

/// All files below a folder, one after the other.
std::string everythingIn(const std::filesystem::path& folder, std::string_view beginning = "") {
    // Files named achievement_control are left out, since the list's own code would otherwise
    // count as a place that raises an ID. A file that cannot be read adds nothing.
    std::string all;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file() && file.path().filename().string().starts_with(beginning) &&
            file.path().stem() != "achievement_control")
            all += assets::read(file.path()).value_or("");
    return all;
}

}  // namespace

TEST(Achievements, EachOneIsRaisedSomewhere) {
    const std::string game =
        everythingIn("game") + everythingIn("assets/scenes") + everythingIn("assets/templates");
    // The quotes belong to the search, so an ID that is only part of a longer one is not taken for
    // a match.
    for (const std::string& id : AchievementControl::achievementList)
        EXPECT_TRUE(game.find('"' + id + '"') != game.npos) << id;
}

TEST(Achievements, TheLevelsHoldWhatTheCountedOnesAskFor) {
    TestWorld world;
    // A set, so an item that lies in two levels counts once.
    std::set<std::string> things;
    int spirits = 0, shards = 0;
    for (const auto& file : std::filesystem::directory_iterator("assets/scenes")) {
        const std::string name = file.path().stem().string();
        if (!name.starts_with("lvl")) continue;
        world.open(name);
        for (const DropItem* item : world.all<DropItem>(true)) things.insert(item->itemId);
        for (const TruthTablet* tablet : world.all<TruthTablet>(true)) shards += tablet->isShard;
        spirits += int(world.all<ForestSpirit>(true).size());
    }
    const auto trinkets = std::count_if(things.begin(), things.end(), [](const std::string& id) {
        return id.starts_with("trinket_");
    });
    EXPECT_EQ(trinkets, 24);
    for (const char* weapon : {"daggers", "umbrella", "hammer", "sword_heavy"})
        EXPECT_TRUE(things.contains(weapon)) << weapon;
    EXPECT_EQ(shards, 3);
    EXPECT_GE(spirits, 10);
}
