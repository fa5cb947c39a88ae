/*
 * Checks who may end a pause of the player's input. Each pause belongs to the component that asked
 * for it and ends when that one takes it back or is destroyed, so input returns after the last of
 * them. A call without a component is the exception, and a talk lets go only after some steps,
 * which is why several checks wait.
 */
#include <gtest/gtest.h>

#include <functional>

#include "game/core/ui_control.h"
#include "game/places/loading_icon.h"
#include "tests/game/actors/stand_in.h"
#include "tests/support/test_world.h"

namespace {

/// A player and two others who pause him; any component can.
class PlayerPauses : public testing::Test {
protected:
    PlayerPauses() { world.steps(1); }

    // Declared first because members are made in this order, and the others are put into it.
    TestWorld world;
    PlayerGlobal& player = makePlayer();
    Component& one = world.make<SceneLoader>("One");
    Component& other = world.make<SceneLoader>("Other");
};

}  // namespace

TEST_F(PlayerPauses, NoneEndsAnother) {
    struct Kind {
        std::function<void(Component&)> pause, unPause;
    };
    const Kind kinds[] = {{[&](Component& by) { player.PauseInput(by); },
                           [&](Component& by) { player.UnPauseInput(by); }},
                          {[&](Component& by) { player.PauseInput_Cutscene(by); },
                           [&](Component& by) { player.UnPauseInput_Cutscene(by); }},
                          {[&](Component& by) { player.PauseInput_Talk(by); },
                           [&](Component& by) { player.UnPauseInput_Talk(by); }},
                          {[&](Component& by) { player.PauseInput_PauseMenu(by); },
                           [&](Component& by) { player.UnPauseInput_PauseMenu(by); }}};
    // All 16 pairs, among them the same kind asked for by both.
    for (const Kind& first : kinds)
        for (const Kind& second : kinds) {
            first.pause(one);
            second.pause(other);
            second.unPause(other);
            // Longer than a finished talk holds on.
            world.steps(20);
            EXPECT_TRUE(player.InputPaused());
            first.unPause(one);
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
    // It begins while the first is still letting go, whose end must not cut it short.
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
    // Names nobody, and so also ends the cutscene of `other` and the plain pause of `one`. Only
    // the menu holds on.
    player.UnPauseInput_Cutscene();
    EXPECT_TRUE(player.InputPaused()) << "a menu is open";
    player.UnPauseInput_PauseMenu(one);
    EXPECT_FALSE(player.InputPaused());
}

TEST_F(PlayerPauses, WhoDiesInACutsceneLeavesTheDisplayToTheNextPlayer) {
    player.PauseInput_Cutscene(one);
    world.frames(1);
    EXPECT_TRUE(UI_Control::IsHidden());
    // Nobody has ended the cutscene, so his own end has to bring the display back.
    player.object().destroy();
    world.frames(1);
    EXPECT_FALSE(UI_Control::IsHidden());
}
