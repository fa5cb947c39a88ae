/*
 * Checks which mark gives way when a ParticleDecalPool is full, which pool becomes the current
 * one, and that the blood setting decides whether a BloodShading object stays on. The current pool
 * and the settings are static, so they are shared beyond a single object.
 */
#include <gtest/gtest.h>

#include "engine/render/mesh_renderer.h"
#include "game/core/game_config.h"
#include "game/effects/particle_decal_pool.h"
#include "game/effects/short_effects.h"
#include "tests/support/test_world.h"

namespace {

ParticleDecalPool& pool(TestWorld& world, bool nonBlood) {
    auto& made = world.make<ParticleDecalPool>("Marks", [&](ParticleDecalPool& p) {
        p.maxDecals = 3;
        p.nonBlood = nonBlood;
        p.object().add<ParticleSystem>();
    });
    return made;
}

}  // namespace

TEST(Marks, TheOldestGoesForANewOne) {
    TestWorld world;
    ParticleDecalPool& marks = pool(world, false);
    world.steps(1);
    // Four hits for three places: 0, 1 and 2 fill them, then 3 takes the first place again, which
    // gives 3, 1, 2.
    for (int i = 0; i < 4; ++i)
        marks.ParticleHit({.place = {float(i), 0, 0}, .normal = axis::up}, Colour::white, 1);
    std::vector<float> places;
    for (const auto& one : marks.object().get<ParticleSystem>()->particles)
        places.push_back(one.place.x);
    EXPECT_EQ(places, (std::vector<float>{3, 1, 2}));
}

TEST(Marks, BloodGoesWhereBloodBelongsIfItCan) {
    TestWorld world;
    // A reference, so each check below sees the pool that is current at that moment.
    const auto& current = ParticleDecalPool::currentDecalPoolInstance;
    ParticleDecalPool& water = pool(world, true);
    // A pool that isn't for blood steps in only once the world runs, whereas the blood pool below
    // takes over as soon as it is made.
    EXPECT_FALSE(current);
    world.steps(1);
    EXPECT_EQ(current, &water) << "better than none";
    ParticleDecalPool& blood = pool(world, false);
    EXPECT_EQ(current, &blood);
    blood.setEnabled(false);
    // The water pool is still there but isn't taken again by itself.
    EXPECT_FALSE(current);
}

TEST(Marks, NoPoolOfBloodIsThereForWhoHasSwitchedItOff) {
    TestWorld world;
    for (const bool showsBlood : {false, true}) {
        GameConfig::gameConfig.blood = showsBlood;
        const auto& pool = world.make<BloodShading>(
            "Pool", [](BloodShading& made) { made.object().add<MeshRenderer>(); });
        world.frames(1);
        EXPECT_EQ(pool.object().isOn(), showsBlood);
    }
}
