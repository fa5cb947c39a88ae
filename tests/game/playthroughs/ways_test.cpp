#include "engine/app/playthrough.h"
#include "engine/data/data_folder.h"
#include "engine/navigation/navigation.h"
#include "tests/game/actors/player_level.h"

namespace {

/// He stands before a long wall.
class Ways : public PlayerLevel {
protected:
    Ways() {
        world.add<Navigation>();
        player->SetPosition(home);
        block("Wall", home + axis::right * 2.0f, {1, 4, 400});
        world.steps(20);
    }
    bool holds(const std::string& text) {
        const TemporaryFolder folder;
        data::write(folder.path / "play.txt", text);
        Playthrough playthrough((folder.path / "play.txt").string());
        constexpr int aMinute = 60 * 50;
        for (int step = 0; step < aMinute && !playthrough.isFinished(); ++step) {
            world.steps(1);
            playthrough.advance(Clock::stepTime);
        }
        return playthrough.hasHeld();
    }
};

TEST_F(Ways, WhoDoesNotGetThereEndsThePlaythrough) {
    EXPECT_TRUE(holds("walk 48 50\ngo 50 52\nstraight 50 48\nhit 51 48\n"))
        << world.log.all().back();
    for (const std::string line :
         {"walk 56 50", "straight 56 50", "go 56 50", "take 56 50", "enter garden 56 50"})
        EXPECT_FALSE(holds(line)) << line;
    EXPECT_EQ(world.log.count("gets no farther"), 5);
    EXPECT_FALSE(holds("take 48 50"));  // there is nothing
    player->PauseInput(*player);
    EXPECT_FALSE(holds("hit 48 50"));
}

}  // namespace
