/*
 * Lets one of three linked emitters start and checks that all of them give off particles, with the
 * call coming to an end although the links lead back to the first.
 */
#include "game/effects/temporary_particles.h"

#include <gtest/gtest.h>

#include "engine/render/particle_system.h"
#include "tests/support/test_world.h"

TEST(TemporaryParticles, EmitWithAllThatAreLinkedAlsoInACircle) {
    TestWorld world;
    std::vector<TemporaryParticles*> ring;
    for (int i = 0; i < 3; ++i)
        ring.push_back(&world.make<TemporaryParticles>("Dust", [](TemporaryParticles& one) {
            one.object().add<ParticleSystem>([](ParticleSystem& dust) { dust.rate = 0; });
            one.rate = 50;
        }));
    // 0 links to 1, 1 to 2, and 2 to 0 again.
    for (std::size_t i = 0; i < 3; ++i) ring[i]->linked = {ring[(i + 1) % 3]};
    world.steps(1);
    ring[0]->Emit(1);
    world.steps(20);
    for (const auto* one : ring) EXPECT_GT(one->object().get<ParticleSystem>()->count(), 0);
}
