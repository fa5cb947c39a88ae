#include <gtest/gtest.h>

#include "game/core/game_tools.h"
#include "tests/support/test_world.h"

TEST(HoldTime, LastsUntilEverybodyHasLetGoOrIsGone) {
    TestWorld world;
    GameTools::SetGameTimeScale(1);
    auto& tools = world.make<GameTools>("Tools");
    Component& menu = createObject("Menu").add<GameTools>();
    GameTools::instance = &tools;
    auto& battle = createObject("Battle").add<GameTools>();
    GameTools::instance = &tools;

    GameTools::SlowTime(battle, 0.3f);
    EXPECT_FLOAT_EQ(Clock::timeScale(), 0.3f);
    GameTools::HoldTime(menu);
    GameTools::HoldTime(menu);
    GameTools::SlowTime(battle, 0.5f);
    EXPECT_EQ(Clock::timeScale(), 0) << "a battle that slows the time sets no paused game going";
    GameTools::ReleaseTime(menu);
    EXPECT_FLOAT_EQ(Clock::timeScale(), 0.5f);
    battle.object().destroy();
    world.frames(2);
    EXPECT_EQ(Clock::timeScale(), 1);
}
