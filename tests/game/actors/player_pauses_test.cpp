#include <gtest/gtest.h>

#include "game/actors/player_global.h"
#include "game/core/loading_icon.h"
#include "tests/support/test_world.h"

namespace {

/// A player and two others who pause him; any component can.
class PlayerPauses : public testing::Test {
protected:
    PlayerPauses() { world.steps(1); }

    TestWorld world;
    PlayerGlobal& player = world.make<PlayerGlobal>("Player");
    Component& one = world.make<SceneLoader>("One");
    Component& other = world.make<SceneLoader>("Other");
};

}  // namespace

TEST_F(PlayerPauses, NoneEndsAnother) {
    using Pause = void (PlayerGlobal::*)(Component&);
    using UnPause = void (PlayerGlobal::*)(const Component&);
    const std::pair<Pause, UnPause> kinds[] = {
        {&PlayerGlobal::PauseInput, &PlayerGlobal::UnPauseInput},
        {&PlayerGlobal::PauseInput_Cutscene, &PlayerGlobal::UnPauseInput_Cutscene},
        {&PlayerGlobal::PauseInput_Talk, &PlayerGlobal::UnPauseInput_Talk},
        {&PlayerGlobal::PauseInput_PauseMenu, &PlayerGlobal::UnPauseInput_PauseMenu}};
    for (const auto& [pauseFirst, unPauseFirst] : kinds)
        for (const auto& [pause, unPause] : kinds) {
            (player.*pauseFirst)(one);
            (player.*pause)(other);
            (player.*unPause)(other);
            world.steps(20);
            EXPECT_TRUE(player.InputPaused());
            (player.*unPauseFirst)(one);
            world.steps(20);
            EXPECT_FALSE(player.InputPaused());
        }
}

TEST_F(PlayerPauses, EndWithWhoeverAskedForThem) {
    player.PauseInput_Cutscene(one);
    player.PauseInput_Talk(other);
    one.object().destroy();
    world.steps(1);
    EXPECT_FALSE(player.IsInputPausedCutscene());
    EXPECT_TRUE(player.InputPaused());
    other.object().destroy();
    world.steps(1);
    EXPECT_FALSE(player.InputPaused());
}

TEST_F(PlayerPauses, ThePressThatEndsATalkDoesNothingElse) {
    player.PauseInput_Talk(one);
    player.UnPauseInput_Talk(one);
    world.steps(10);
    EXPECT_TRUE(player.InputPaused());
    player.PauseInput_Talk(other);  // the next one begins
    world.steps(20);
    EXPECT_TRUE(player.InputPaused());
    player.UnPauseInput_Talk(other);
    world.steps(16);
    EXPECT_FALSE(player.InputPaused());
}

TEST_F(PlayerPauses, AClipGivesControlBackWhoeverTookIt) {
    player.PauseInput(one);
    player.PauseInput_Cutscene(other);
    player.PauseInput_PauseMenu(one);
    player.UnPauseInput_Cutscene();
    EXPECT_TRUE(player.InputPaused()) << "a menu is open";
    player.UnPauseInput_PauseMenu(one);
    EXPECT_FALSE(player.InputPaused());
}
