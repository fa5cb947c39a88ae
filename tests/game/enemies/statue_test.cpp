/*
 * Leads one statue through a single run in which each part starts from where the last one left it:
 * watched, unwatched, watched again, hidden by a wall and finally drowned. The checks compare its
 * frozen flag, its place, its velocity and whether it accepts a blow.
 */
#include <gtest/gtest.h>

#include "game/ai/ai_brain.h"
#include "game/enemies/accessories/ai_statue.h"
#include "tests/game/enemies/enemy_world.h"

TEST(Statue, MovesOnlyWhileThePlayerLooksElsewhere) {
    EnemyWorld world;
    auto& statue = world.enemy<AI_Statue>({0, 0, 12}, "enemies/statue");
    statue.object().get<AI_Brain>()->SetAlwaysKnowWherePlayerIs(true);
    // The rotation is built from the negated direction: look(axis::forward) counts as looking
    // towards the statue at z = 12.
    const auto look = [&](Vec3 way) { world.player->setRotation(lookAlong(-way)); };
    const auto place = [&] { return statue.object().position(); };

    look(axis::forward);
    world.steps(100);
    EXPECT_TRUE(statue.frozen);
    EXPECT_NEAR(distance(place(), {0, 0, 12}), 0, 0.1f);
    auto* health = statue.object().get<Damageable>();
    // The same blow is refused while it is frozen and accepted further down, once it moves.
    EXPECT_FALSE(health->ReceiveDamage({.poise = 0, .from = {0, 1, 0}, .at = {0, 1, 11}}));

    look(-axis::forward);
    world.steps(50);
    EXPECT_FALSE(statue.frozen);
    EXPECT_LT(place().z, 11);
    EXPECT_TRUE(health->ReceiveDamage({.poise = 0, .from = {0, 1, 0}, .at = {0, 1, 11}}));
    const Vec3 speed = statue.object().get<Body>()->velocity();

    look(axis::forward);
    world.steps(1);
    // The place is taken one step after the look, when the freeze has had time to take hold.
    const Vec3 stopped = place();
    world.steps(50);
    EXPECT_NEAR(distance(place(), stopped), 0, 0.05f);
    look(-axis::forward);
    // A frame of no length lets the statue thaw without moving on, so its velocity can be compared
    // with the one it had before the freeze.
    world.frame(0);
    EXPECT_NEAR(distance(statue.object().get<Body>()->velocity(), speed), 0, 0.5f);

    // A wall hides him, whoever looks.
    look(axis::forward);
    SceneObject& wall = world.block({0, 2, place().z / 2}, {20, 4, 0.5f});
    world.steps(2);
    EXPECT_FALSE(statue.frozen);

    // Who has drowned sinks, whoever looks.
    wall.destroy();
    // He looks away first because a frozen statue refuses blows, and this one has to count.
    look(-axis::forward);
    world.steps(5);
    health->ReceiveDamage({.damage = 100,
                           .poise = 0,
                           .from = place(),
                           .type = Damageable::DamageType::Drown,
                           .force = 0});
    look(place());
    world.steps(2);
    EXPECT_FALSE(statue.frozen);
}
