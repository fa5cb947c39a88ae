/*
 * Gives a boss some health, shows it and reads back the state that the music was told.
 */
#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "game/actors/damageable.h"
#include "game/bosses/boss.h"
#include "tests/support/test_world.h"

TEST(BossHealth, TheMusicHearsOfTheLastThird) {
    TestWorld world;
    world.add<Audio>(Audio::Output::silent, "test");
    auto& boss = world.make<Damageable>("Boss", [](Damageable& it) { it.maxHealth = 90; });
    const auto told = [&](float health) {
        boss.SetHealth(health);
        showBossHealth(&boss);
        return std::string(audio::state("BossHealth"));
    };
    // A third of 90 is 30, so 29 is just below it. Full health must clear the state again.
    EXPECT_EQ(told(90), "");
    EXPECT_EQ(told(29), "LastThird");
    EXPECT_EQ(told(90), "") << "another one";
}
