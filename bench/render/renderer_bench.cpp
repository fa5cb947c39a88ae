#include <benchmark/benchmark.h>

#include "engine/core/assets.h"
#include "engine/engine.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/renderer.h"
#include "engine/render/shapes.h"

// The promises, as ratios within one run (2,000 things that share 20 meshes and 50 materials):
//   calls                  at most 1,000 a frame, and only those of the screen for what isn't seen
//   ThingsBehindTheCamera  at most a third of ThingsInView
//   ThingsWithOwnValues    at most 1.5 times  ThingsInView

namespace {

enum class Sight { inView, behind, ownValues };

void drawThings(benchmark::State& state, Sight sight) {
    assets::addRoot("assets");
    World world;
    auto& renderer = world.add<Renderer>(
        Renderer::Start{.mode = Renderer::Mode::pictures, .width = 160, .height = 90});
    auto& camera = createObject("Camera").add<Camera>();
    camera.object().setPosition({0, 0, sight == Sight::behind ? 20.0f : -20.0f});
    std::vector<Mesh> meshes;
    for (int i = 0; i < 20; ++i)
        meshes.push_back(Mesh::make(shapes::box(Vec3(0.2f + 0.01f * float(i)))));
    std::vector<Material> materials;
    for (int i = 0; i < 50; ++i) materials.push_back(Material::make("standard"));
    for (int i = 0; i < 2000; ++i) {
        auto& thing = createObject("Thing").add<MeshRenderer>();
        thing.mesh = meshes[std::size_t(i % 20)];
        thing.materials = materials[std::size_t(i * 7 % 50)];
        thing.object().setPosition({float(i % 50) * 0.4f - 10, float(i / 50) * 0.3f - 6, 0});
        if (sight == Sight::ownValues) thing.properties.set("_Glow", float(i) / 2000);
    }
    for (int i = 0; i < 5; ++i) world.frame(0);
    for (auto _ : state) {
        world.frame(0);
        renderer.waitUntilDrawn();
    }
    state.counters["calls"] = renderer.counts().drawCalls;
}
void ThingsInView(benchmark::State& state) { drawThings(state, Sight::inView); }
void ThingsBehindTheCamera(benchmark::State& state) { drawThings(state, Sight::behind); }
void ThingsWithOwnValues(benchmark::State& state) { drawThings(state, Sight::ownValues); }

BENCHMARK(ThingsInView)->Unit(benchmark::kMillisecond);
BENCHMARK(ThingsBehindTheCamera)->Unit(benchmark::kMillisecond);
BENCHMARK(ThingsWithOwnValues)->Unit(benchmark::kMillisecond);

}  // namespace
