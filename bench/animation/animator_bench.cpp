#include <benchmark/benchmark.h>

#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "engine/core/assets.h"
#include "engine/engine.h"

// The promise: Animators/500 takes less than 1 ms on one core, and the time for each stays the
// same however many there are.

namespace {

/// People with two layers each, who walk and talk, all at different moments.
void Animators(benchmark::State& state) {
    assets::addRoot("assets");
    World world;
    world.add<Animation>();
    const auto count = int(state.range(0));
    for (int i = 0; i < count; ++i) {
        const Ref<SceneObject> figure = spawn(Ref(templates::find("figure")), Vec3(0));
        auto& animator = figure->add<Animator>([](Animator& a) { a.data = "figure"; });
        animator.playAt("Move", float(i % 10) / 10);
        animator.setFloat("speed", float(i % 5) / 4);
        animator.setBool("talk", true);
    }
    world.frame(0.016);
    for (auto _ : state) world.frame(0.016);
    state.SetItemsProcessed(state.iterations() * count);
}
BENCHMARK(Animators)->Arg(50)->Arg(500)->Arg(5000)->Unit(benchmark::kMicrosecond);

}  // namespace
