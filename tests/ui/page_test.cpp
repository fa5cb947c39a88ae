/*
 * Tries out the example in the interface guide, so that the text and the engine can't drift apart.
 * The first json block of the page is written to a temporary folder as a scene, opened through an
 * added asset root, and then measured and clicked like any other.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/core/assets.h"
#include "engine/ui/button.h"
#include "engine/ui/interface.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "tests/support/test_world.h"

namespace {

TEST(InterfacePage, TheExampleWorksAsDescribed) {
    const std::string page = assets::read("docs/interface.md").value();
    const std::string mark = "```json\n";
    const auto start = page.find(mark) + mark.size();
    const TemporaryFolder folder;
    std::filesystem::create_directories(folder.path / "scenes");
    std::ofstream(folder.path / "scenes/question.json")
        << page.substr(start, page.find("```", start) - start);

    TestWorld world;
    world.add<Interface>();
    assets::addRoot(folder.path);
    world.open("question");
    world.frames(1);
    const Text& words = *world.find("Words")->get<Text>();
    EXPECT_EQ(words.lineCount(), 2);
    const float buttons = 2 * 88, gaps = 2 * 20, padding = 2 * 40;
    // Two buttons, two gaps and the padding on both sides make 176 + 40 + 80 = 296, to which the
    // measured words are added.
    EXPECT_NEAR(world.find("Panel")->get<Rectangle>()->height(),
                words.measured().y + buttons + gaps + padding, 0.1f);
    world.find("Yes")->get<Button>()->Click();
    EXPECT_FALSE(world.find("Gate")->isOn());
    world.find("No")->get<Button>()->Click();
    EXPECT_FALSE(world.find("Question")->isOn());
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

}  // namespace
