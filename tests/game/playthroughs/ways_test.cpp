/*
 * Runs short written playthroughs in front of a wall and checks which hold and which fail. Each
 * script goes through a temporary file into a Playthrough, which advances once after each step of
 * the world until it finishes or a minute has passed. The choice of hands outlasts a playthrough,
 * so tests that change it set it back.
 */
#include "engine/app/playthrough.h"
#include "engine/data/data_folder.h"
#include "engine/input/scripted_input.h"
#include "engine/input/touch_controls.h"
#include "engine/navigation/navigation.h"
#include "game/input_camera/buttons.h"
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
        // Sixty seconds of fifty steps, 3000 in all, so that a script that gets stuck cannot hang
        // the test.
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
    // The target at 56 lies beyond the wall. One message for each of the five lines shows that
    // they gave up by themselves and did not merely run out of time.
    EXPECT_EQ(world.log.count("gets no farther"), 5);
    EXPECT_FALSE(holds("take 48 50"));  // there is nothing
    // With his input paused even a blow within reach must fail.
    player->PauseInput(*player);
    EXPECT_FALSE(holds("hit 48 50"));
}

TEST_F(Ways, LeadThereWithKeyboardAndMouseAsWithAPad) {
    for (const auto& [hands, device] :
         {std::pair("mouse", DeviceClass::mouse), {"pad", DeviceClass::controller}}) {
        // Stands where the script strikes, at 45 52; the walk ends 1.4 short of it.
        const DamageableCharacter& struck = target({-5, 0, 2});
        EXPECT_TRUE(holds(text::join("hands ", hands, "\nwalk 48 51\nwalk 45 50.6\nhit 45 52\n")))
            << world.log.all().back();
        EXPECT_LT(struck.currentHealth, 100) << hands;
        EXPECT_EQ(Buttons::GetLastUsedDevice()->deviceClass, device);
    }
    // Unknown hands fail the playthrough instead of being ignored.
    EXPECT_FALSE(holds("hands feet"));
    Playthrough::setHands(nullptr);
}

TEST_F(Ways, LeadThereByTouch) {
    // Touch needs its controls in the scene before the script can use them.
    ASSERT_TRUE(spawn(Ref<SceneObject>(templates::find("touch_controls"))));
    const DamageableCharacter& struck = target({-5, 0, 2});
    EXPECT_TRUE(holds("hands touch\nwalk 48 51\nwalk 45 50.6\nhit 45 52\n"))
        << world.log.all().back();
    EXPECT_LT(struck.currentHealth, 100);
    // Touch counts as a device of its own, the manager's pad, not as the mouse.
    EXPECT_EQ(Buttons::GetLastUsedDevice(), TouchManager::pad());
    Playthrough::setHands(nullptr);
}

}  // namespace
