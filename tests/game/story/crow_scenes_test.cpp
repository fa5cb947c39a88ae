/*
 * Checks two short scenes that run on curves, a crack that bursts open and a crown that changes
 * its wearer.
 */
#include "game/story/characters/crow_scenes.h"
#include "tests/game/actors/player_level.h"

using CrowScenes = PlayerLevel;

TEST_F(CrowScenes, ACrackOpensByItselfAndBurstsOnce) {
    SceneObject& crow = createObject("Crow");
    crow.setOn(false);
    auto& crack = createObject("Crack").add<CrackDoor>([&](CrackDoor& made) {
        // The curve runs out after one second, or 50 steps. At 40 the door must still hold, and at
        // 55 it has burst.
        made.openCurve = Curve::line(0, 1, 1, 0);
        made.activateObj = &crow;
    });
    world.steps(40);
    EXPECT_FALSE(crack.didBurst);
    EXPECT_FALSE(crow.isOn());
    world.steps(15);
    EXPECT_TRUE(crack.didBurst);
    EXPECT_TRUE(crow.isOn());
    // Switched off by hand, so that a second burst would show.
    crow.setOn(false);
    world.steps(60);
    EXPECT_FALSE(crow.isOn());
}

TEST_F(CrowScenes, TheCrownHopsToWhoWearsItNext) {
    SceneObject& crown = createObject("Crown");
    crown.setPosition({4, 0, 0});
    SceneObject& heir = createObject("Heir");
    auto& spirit = createObject("Spirit").add<CrowSpiritGlow>([&](CrowSpiritGlow& made) {
        made.crown = &crown;
        made.crownParent = &heir;
        made.crownLerpCurve = Curve::line(0, 0, 1, 1);
        made.crownJumpCurve = Curve({{0, 0}, {0.5f, 2}, {1, 0}});
    });
    world.steps(1);
    spirit.CrownEnd();
    // Half of the way: x has gone from 4 to 2 while the jump curve is near its peak of 2. Ten
    // steps after the hundredth the crown has arrived.
    world.steps(50);
    EXPECT_NEAR(crown.position().x, 2, 0.1f);
    EXPECT_GT(crown.position().y, 1.5f);
    world.steps(60);
    EXPECT_LT(length(crown.position() - heir.position()), 0.05f);
}
