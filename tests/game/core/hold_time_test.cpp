/*
 * Checks that several holders can slow or stop the game's time at once, that the strongest hold
 * wins and that a destroyed holder lets go by itself.
 */
#include <gtest/gtest.h>

#include "game/actors/game_tools.h"
#include "game/places/loading_icon.h"
#include "tests/support/test_world.h"

TEST(HoldTime, LastsUntilEverybodyHasLetGoOrIsGone) {
    TestWorld world;
    GameTools::SetGameTimeScale(1);
    world.make<GameTools>("Tools");
    // Any component can hold the time.
    auto& menu = world.make<SceneLoader>("Menu");
    auto& battle = world.make<SceneLoader>("Battle");

    GameTime::Slow(battle, 0.3f);
    EXPECT_FLOAT_EQ(Clock::timeScale(), 0.3f);
    GameTime::Hold(menu);
    // Holding twice counts once for the same holder, so the single Release below is enough.
    // Slowing again replaces the old factor: 0.5 remains, not 0.3.
    GameTime::Hold(menu);
    GameTime::Slow(battle, 0.5f);
    EXPECT_EQ(Clock::timeScale(), 0) << "a battle that slows the time sets no paused game going";
    GameTime::Release(menu);
    EXPECT_FLOAT_EQ(Clock::timeScale(), 0.5f);
    battle.object().destroy();
    world.frames(2);
    EXPECT_EQ(Clock::timeScale(), 1);
}
