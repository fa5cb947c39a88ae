// Nobody dies before the fight: edges, and corners on the way.
#include <gtest/gtest.h>

#include "game/ai/ai_pathfinder.h"
#include "game/enemies/fighters/ai_grunt.h"
#include "game/world/objects/forest_spirits/forest_spirit.h"
#include "tests/game/enemies/enemy_world.h"

TEST(Footing, WhoFightsOnAnIslandStaysThere) {
    constexpr float height = 20;
    for (const char* name : {"enemies/grunt", "enemies/knight", "enemies/brute", "enemies/dodger",
                             "enemies/swan", "enemies/samurai", "enemies/lurker_young"}) {
        SCOPED_TRACE(name);
        EnemyWorld world;
        // With its centre half a unit below height and a thickness of 1, the island's top lies
        // exactly at height. It reaches 4.5 from the middle, so the player at 3.5 stands one unit
        // from two edges and draws the foe close to them.
        world.block({0, height - 0.5f, 0}, {9, 1, 9});
        navigation::rebuild();
        world.player->setPosition({3.5f, height, 3.5f});
        auto& foe = world.enemy<AI_Brain>({-2, height, -2}, name);
        foe.SetAlwaysKnowWherePlayerIs(true);
        const auto hasFallen = [&] { return foe.object().position().y < height - 2; };
        EXPECT_FALSE(world.within(60, hasFallen));
    }
}

TEST(Footing, ASpiritDoesNotDanceOverAnEdge) {
    EnemyWorld world;
    world.block({0, 19.5f, 0}, {6, 1, 6});
    auto& spirit = *spawn(templates::find("forest/spirit"), Vec3{0, 20, 0})->get<ForestSpirit>();
    for (int i = 0; i < 200; ++i) {
        // The goal at 12 lies far beyond the edge at 3. The spirit must set out towards it, past
        // 1, and yet stay on top.
        spirit.MoveTo({12, 20, 1}, true);
        world.steps(1);
    }
    EXPECT_GT(spirit.object().position().x, 1);
    EXPECT_GT(spirit.object().position().y, 19);
}

TEST(Footing, ABlowStillThrowsSomebodyOver) {
    EnemyWorld world;
    world.block({0, 19.5f, 0}, {6, 1, 6});
    // He stands 0.6 from the edge at 3, and the blow comes from the middle, so its force drives
    // him outwards.
    auto& grunt = world.enemy<AI_Grunt>({0, 20, 2.4f});
    world.steps(20);
    grunt.dmg->ReceiveDamage({.damage = 1, .from = {0, 20, 0}, .at = {0, 21, 2}, .force = 30});
    EXPECT_TRUE(world.within(3, [&] { return grunt.object().position().y < 15; }));
}

TEST(Pathfinder, WhoCutsACornerIntoAWallsEndComesRoundItAllTheSame) {
    EnemyWorld world;
    world.block({0, 1, 6}, {8, 2, 0.4f});
    // This piece meets the end of the first wall at x = 4, so the grunt starts inside the corner.
    world.block({4, 1, 7.5f}, {0.4f, 2, 3.4f});
    navigation::rebuild();
    AI_Grunt& grunt = world.enemy<AI_Grunt>({2.5f, 0, 8});
    grunt.SetAlwaysKnowWherePlayerIs(true);
    const auto isThere = [&] { return grunt.DistanceToPoint(world.player->position()) < 3; };
    EXPECT_TRUE(world.within(25, isThere));
}

TEST(Pathfinder, ALurkerComesRoundAWallThatHidesThePlayer) {
    EnemyWorld world;
    world.block({0, 1.5f, 4}, {24, 3, 0.5f});
    navigation::rebuild();
    auto& lurker = world.enemy<AI_Brain>({0, 0, 9}, "enemies/lurker_young");
    // Sight would reach the player from 9 units away, so it is the wall that hides him.
    lurker.visionDistance = 40;
    world.steps(2);
    lurker.SetState(AI_Brain::AIState::Chase);
    EXPECT_TRUE(world.within(12, [&] { return lurker.object().position().z < 4; }));
}
