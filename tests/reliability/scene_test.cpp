/*
 * Plays the scenes under assets/scenes headless for a second each, first as they are, then with
 * mistakes put in. The first test also looks up the templates and expects no errors but one known
 * kind. The second writes a damaged copy for each kind of component into a temporary asset root
 * and plays it; it has no expectations of its own and fails when a run crashes or throws.
 */
#include <gtest/gtest.h>

#include <random>
#include <set>

#include "engine/app/application.h"
#include "engine/core/assets.h"
#include "engine/data/data_folder.h"
#include "tests/support/test_world.h"

namespace {

std::vector<std::string> namesIn(const std::filesystem::path& folder) {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.path().extension() == ".json")
            names.push_back(file.path().lexically_relative(folder).replace_extension().string());
    // A directory iterator promises no order; sorting ties the random mistakes to the same scenes
    // in each run.
    std::sort(names.begin(), names.end());
    return names;
}

/// The same with another value in the place where the countdown ends.
Json changed(const Json& whole, int& countdown, const Json& value) {
    // Places are counted depth first, a list or table before its members. In [5, 6] with a
    // countdown of 2 the list meets 2, the 5 meets 1, and the 6 meets 0 and is replaced. Then the
    // countdown goes on below zero, so nothing else is changed.
    if (countdown-- == 0) return value;
    if (whole.isList()) {
        Json::List list;
        for (const Json& element : whole.list()) list.push_back(changed(element, countdown, value));
        return list;
    }
    if (whole.isTable()) {
        Json::Table table;
        for (const auto& [name, member] : whole.table())
            table.emplace_back(name, changed(member, countdown, value));
        return table;
    }
    return whole;
}

int countPlaces(const Json& whole) {
    // Starting below zero, the countdown never meets 0 and falls by one for each place: [5, 6]
    // ends at -4, and -1 + 4 makes 3 places.
    int countdown = -1;
    changed(whole, countdown, {});
    return -1 - countdown;
}

/// "type":"Door", "type":"Lever", …
std::set<std::string> kindsIn(const std::string& scene) {
    // The closing quote is kept in each kind, so replacing "type":"Door" leaves a longer name such
    // as "DoorFrame" alone.
    const std::string type = R"("type":")";
    std::set<std::string> kinds;
    for (auto at = scene.find(type); at != scene.npos; at = scene.find(type, at + 1))
        kinds.insert(scene.substr(at, scene.find('"', at + type.size()) + 1 - at));
    return kinds;
}

class GameFiles : public testing::Test {
protected:
    void play(const std::string& scene) const {
        Options options;
        options.headless = true;
        options.seconds = 1;
        options.seed = 1;
        options.dataFolder = folder.path / "player";
        options.scene = scene;
        Application(options).run(scene);
    }
    const TemporaryFolder folder;
};

}  // namespace

TEST_F(GameFiles, ScenesAndTemplatesAreWhole) {
    const LogWatch log;
    for (const std::string& name : namesIn("assets/scenes")) play(name);
    const TestWorld world;
    for (const std::string& name : namesIn("assets/templates"))
        EXPECT_TRUE(templates::find(name)) << name;
    std::vector<std::string> errors = log.errors();
    std::erase_if(errors, [](const std::string& line) {
        return line.ends_with("wasn't present in Slots.");  // no start-up has read the saves
    });
    EXPECT_EQ(errors, std::vector<std::string>{});
}

/// What is wrong in a scene is told in the log, and the game goes on without it. Here each kind of
/// component is missing once, so that its neighbours have to do without it, and something else has
/// a wrong value.
TEST_F(GameFiles, MistakesInAnySceneEndNothing) {
    const Json wrong[] = {Json(),       true,       -1,      1e30,         "",
                          "Oops",       "/Oops/..", "@drop", Json::List{}, Json::List{0, 0, 0},
                          Json::Table{}};
    const std::vector<std::string> names = namesIn("assets/scenes");
    assets::addRoot(folder.path);
    std::mt19937 random(1);
    for (const std::string& name : names) {
        const Json scene = assets::readJson(assets::find("scenes", name));
        for (const std::string& kind : kindsIn(scene.dump())) {
            // Place 0 is the whole scene and is left out: with 3 places this gives 1 or 2.
            int place = 1 + int(random() % unsigned(countPlaces(scene) - 1));
            std::string text = changed(scene, place, wrong[random() % std::size(wrong)]).dump();
            for (auto at = text.find(kind); at != text.npos; at = text.find(kind))
                text.replace(at, kind.size(), R"("type":"Oops")");
            data::write(folder.path / "scenes" / "mistaken.json", text);
            logInfo(name, " without ", kind);
            play("mistaken");
        }
    }
}
