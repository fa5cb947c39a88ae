/*
 * Covers three parts of one boss's place: how fast empty waves follow each other, how a chest
 * takes the player in, and how the ending unlocks its key. The waves are timed in simulated
 * seconds. The chest is driven by button presses, first in situations where it must ignore them,
 * and then by direct calls up to the loading of the next scene.
 */
#include "game/bosses/avarice/avarice_arena.h"

#include "game/battles/enemy_wave.h"
#include "game/bosses/avarice/avarice_chest.h"
#include "tests/game/actors/player_level.h"

namespace {

/// Seconds until it is won.
float timeOf(TestWorld& world, int waves) {
    auto& spawner = world.make<WaveSpawner>("Arena", [&](WaveSpawner& made) {
        for (int i = 0; i < waves; ++i)
            made.waves.push_back(
                &world.make<EnemyWave>("Wave", [](EnemyWave& wave) { wave.spawnDelay = 0; })
                     .object());
    });
    float seconds = 0;
    // Stops at 40 seconds, so a spawner that is never won fails the comparison instead of hanging
    // the test.
    for (; seconds < 40 && !spawner.IsWon(); seconds += Clock::stepTime) world.steps(1);
    return seconds;
}

}  // namespace

TEST(Avarice, ABeatenWaveBringsTheNextOneSoon) {
    TestWorld world;
    EXPECT_LT(timeOf(world, 0), 0.1f);
    EXPECT_NEAR(timeOf(world, 1), 2, 0.2f);
    // One empty wave takes about 2 seconds and three take about 3, so each further one adds about
    // half a second.
    EXPECT_NEAR(timeOf(world, 3), 3, 0.4f) << "nobody was in them";
}

TEST_F(PlayerLevel, AGreedyChestEatsWhoeverOpensIt) {
    SceneObject& place = createObject("Place");
    auto& chest = world.make<AvariceChest>(
        "Chest", [&](AvariceChest& made) { made.playerStandPos = made.playerBone = &place; });
    place.setPosition(player->object().position() + Vec3(5, 0, 0));
    hands.tap("Action");
    world.steps(5);
    EXPECT_FALSE(player->InputPaused()) << "too far away";
    place.setPosition(player->object().position() + Vec3(1, 0, 0));
    // A prompt at the player's feet competes for the same press and has to win.
    const Ref<SceneObject> souls = spawn(templates::find("prompt_area"));
    souls->setPosition(player->object().position());
    world.steps(10);
    hands.tap("Action");
    world.steps(5);
    EXPECT_FALSE(player->InputPaused()) << "the press took something else";
    souls->destroy();
    player->PauseInput_Cutscene(*player);
    world.steps(5);
    hands.tap("Action");
    world.steps(5);
    // The input is paused by the cutscene already, so InputPaused would prove nothing; IsSeized
    // tells whether the chest has him.
    EXPECT_FALSE(player->IsSeized()) << "the press read on what he had found";
    player->UnPauseInput_Cutscene(*player);
    world.steps(5);
    hands.tap("Action");
    world.steps(60);
    EXPECT_TRUE(player->InputPaused());
    EXPECT_LT(distance(player->object().position(), place.position()), 0.5f);

    chest.Eat();
    chest.StartZoom();
    world.steps(50);
    EXPECT_FALSE(player->object().isOn());
    EXPECT_FALSE(world.log.has("LOAD NEXT SCENE"));
    world.steps(27);
    EXPECT_TRUE(world.log.has("LOAD NEXT SCENE"));
    // A player who was shrunk must get his full size back when the chest goes away.
    player->object().setLocalScale(Vec3(0.5f));
    chest.object().destroy();
    world.steps(1);
    EXPECT_EQ(player->object().localScale(), Vec3(1));
}

TEST_F(PlayerLevel, TheEndOfAChallengeComesOnceAndOnlyToTheLiving) {
    SceneObject& object = createObject("End");
    const auto& done = object.add<BaseKey>();
    auto& end = object.add<AvariceEnding>([](AvariceEnding& made) { made.nextScene = "cell"; });
    auto& health = *player->object().get<Damageable>();
    const float before = health.GetCurrentHealth();
    health.SetHealth(0);
    end.End();
    EXPECT_FALSE(done.IsUnlocked());
    health.SetHealth(before);
    // The call made while he was dead must not have used up the ending, so this one still works.
    end.End();
    EXPECT_TRUE(done.IsUnlocked());
    EXPECT_TRUE(ScreenFade::instance->IsFadingOut());
}
