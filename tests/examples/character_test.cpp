#include <gtest/gtest.h>

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "tests/support/test_world.h"

/// The character of docs/bodies.md, at the speeds that the game has: walks, rolls, jumps and dives in
/// all directions. It must never leave the yard, nor stand in a wall or in the floor.
TEST(Character, NeverLeavesTheYard) {
    TestWorld world;
    world.add<Physics>();
    world.open("examples/sparring_yard");
    SceneObject& hero = createObject("Hero");
    hero.setLayer("Player");
    hero.setPosition({0, 0, -2});
    for (const float height : {0.4f, 1.2f})
        hero.add<SphereCollider>([&](SphereCollider& part) {
            part.centre = {0, height, 0};
            part.radius = 0.4f;
        });
    Body& body = hero.add<CharacterBody>();

    float lowest = 0, farthest = 0;
    for (int move = 0; move < 600; ++move) {
        const Vec3 way = direction(chance().range(0.0f, 360.0f));
        const int kind = move % 4;
        for (int i = 0; i < 20; ++i) {
            const bool isUp = kind == 2 || (kind == 3 && i < 10);
            const float speed = kind == 0 ? 6 : kind == 1 ? 36 : 3;
            const float rise = isUp ? 12 : kind == 3 ? -70 : -10;
            body.setVelocity(way * speed + axis::up * rise);
            world.steps(1);
            lowest = std::min(lowest, hero.position().y);
            farthest = std::max(
                {farthest, std::abs(hero.position().x) - 7.6f, std::abs(hero.position().z) - 5.6f});
        }
    }
    EXPECT_GT(lowest, -0.15f);
    EXPECT_LT(farthest, 0.15f);
}
