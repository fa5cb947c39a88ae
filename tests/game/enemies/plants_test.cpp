/*
 * Pits biting, fire and spore plants against the player and checks when they turn, bite, shoot and
 * answer blows. A test places its plant at a measured distance, then either runs a fixed number of
 * frames to show that something stays as it is, or polls with within for a change that has to come
 * in time.
 */
#include "game/actors/bullet.h"
#include "game/enemies/plants/ai_fire_plant.h"
#include "game/enemies/plants/ai_plant.h"
#include "game/enemies/plants/spore_bomber.h"
#include "game/world/objects/pots/hurl_spore.h"
#include "tests/game/enemies/foes.h"

TEST_F(Foes, ABitingPlantTurnsWithItsFirstBiteAndSnapsAtThePlayer) {
    const int before = player->GetHealth();
    auto& plant = meet<AI_Plant>("enemies/plants/biter", {0, 0, 4}, 90);
    world.frames(50, Clock::stepTime);
    EXPECT_FLOAT_EQ(plant.angle, 90) << "he is too far away";
    plant.object().setPosition(player->object().position() + Vec3(0, 0, 2.4f));
    ASSERT_TRUE(within(3, [&] { return player->GetHealth() < before; }));
    // From the plant the player lies towards -z, a yaw of 180, so it has turned a quarter from its
    // 90.
    EXPECT_NEAR(plant.angle, 180, 10);

    ASSERT_TRUE(hit(plant, 50));
    world.frames(100, Clock::stepTime);
    // The sum also shows that the first bite took exactly one point.
    EXPECT_EQ(player->GetHealth(), before - 1) << "a dead one doesn't bite";
}

TEST_F(Foes, ABitingPlantDoesNotTurnWhileItsJawsHurt) {
    player->SetGodMode(true);
    auto& plant = meet<AI_Plant>("enemies/plants/biter", {0, 0, 2.4f});
    ASSERT_TRUE(within(3, [&] { return plant.damaging; }));
    const float aimed = plant.angle;
    player->object().setPosition(plant.object().position() + Vec3(3, 0, 0));
    world.frames(3, Clock::stepTime);
    // Without this the equal angle would prove nothing, as the jaws might already have closed.
    ASSERT_TRUE(plant.damaging);
    EXPECT_EQ(plant.angle, aimed);
}

TEST_F(Foes, AFirePlantLooksWhereItHasShotUntilItTakesAimAgain) {
    player->SetGodMode(true);
    auto& plant = meet<AI_FirePlant>("enemies/plants/spitter", {0, 0, 6}, 180);
    ASSERT_TRUE(within(3, [&] { return plant.endAim; }));
    EXPECT_EQ(::world().all<Bullet>().size(), 1u);
    const float aimed = plant.angle;
    player->object().setPosition(player->object().position() + Vec3(5, 0, 5));
    // The blow lands while the plant holds its aim, so being struck mustn't make it turn either.
    EXPECT_TRUE(hit(plant, 1));
    world.frames(20, Clock::stepTime);
    EXPECT_FLOAT_EQ(plant.angle, aimed);
    ASSERT_TRUE(within(4, [&] { return ::world().all<Bullet>().size() > 0 && !plant.endAim; }));
    EXPECT_TRUE(within(3, [&] { return std::abs(plant.angle - aimed) > 30; }));
}

TEST_F(Foes, ASporeBomberAnswersBlowsFromNearbyWithOneSpore) {
    const int before = player->GetHealth();
    const Vec3 here = player->object().position();
    const auto growth =
        spawn(templates::find("enemies/plants/spore_bomber"), here + Vec3(0, 0, 40));
    world.steps(2);
    // Names the player's place as the source of the blow, so the distance to the plant decides the
    // answer.
    const auto strike = [&] {
        return growth->get<SporeBomber>()->ReceiveDamage(
            {.damage = 100, .from = here, .at = growth->position()});
    };
    EXPECT_FALSE(strike()) << "too far away";
    growth->setPosition(here + Vec3(0, 0, 5));
    EXPECT_TRUE(strike());
    EXPECT_FALSE(strike()) << "already angry";
    ASSERT_TRUE(within(2, [&] { return !::world().all<HurlSpore>().empty(); }));
    // Three blows, one of them accepted, make one spore.
    EXPECT_EQ(::world().all<HurlSpore>().size(), 1u);
    EXPECT_TRUE(within(2, [&] { return player->GetHealth() < before; }));
    EXPECT_TRUE(growth->get<SporeBomber>()->IsAlive());
}
