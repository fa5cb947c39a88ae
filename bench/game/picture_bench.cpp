#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/animation/animation.h"
#include "engine/audio/audio.h"
#include "engine/core/assets.h"
#include "engine/data/data_folder.h"
#include "engine/input/input.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "engine/render/virtual_camera.h"
#include "engine/ui/interface.h"
#include "game/core/touch_control_config.h"
#include "game/places/arrival_place.h"
#include "game/ui/title/setup_scene.h"

// What a picture of each level costs at 1280x720, in both graphics modes, where the player comes in.
// "CPU" is the time of all threads: on a machine without a graphics card they draw. The promise, as
// ratios within one run: the fast mode takes at most half of the balanced one. Other days' figures
// say little. With PICTURES=FOLDER each also leaves its picture there.

namespace {

using Mode = TouchControlConfig::GraphicsMode;

void drawLevel(benchmark::State& state, const std::string& level, Mode mode) {
    [[maybe_unused]] static const bool once = [] {
        assets::addRoot("assets");
        layers::read(assets::readJson(assets::find("", "layers")));
        data::setFolder(std::filesystem::temp_directory_path() / "veilgate_bench");
        return true;
    }();
    chance().seed(1);
    World world;
    world.add<Physics>();
    world.add<Navigation>();
    world.add<Animation>();
    world.add<VirtualCameras>();
    world.add<Interface>();
    auto& renderer = world.add<Renderer>(Renderer::Start{.mode = Renderer::Mode::pictures});
    world.add<Input>();
    world.add<Audio>(Audio::Output::silent, "game", "");
    world.waitForLoads = true;

    renderer.drawsFrames = false;
    SetupScene::nextScene = level;
    Arrival::next = {.door = Arrival::anyDoor};
    scenes::load("_Setup_scene");
    constexpr float frame = 1.0f / 60;
    constexpr int toArrive = 600, toWarmUp = 30;
    for (int i = 0; i < toArrive; ++i) world.frame(frame);
    TouchControlConfig::SetGraphicsMode(mode);
    renderer.drawsFrames = true;
    for (int i = 0; i < toWarmUp; ++i) world.frame(frame);
    for (auto _ : state) {
        world.frame(frame);
        renderer.waitUntilDrawn();
    }
    state.counters["calls"] = renderer.counts().drawCalls;
    state.counters["triangles"] = renderer.counts().triangles;
    if (const char* folder = std::getenv("PICTURES"))
        renderer.savePicture(std::filesystem::path(folder) /
                             (level + (mode == Mode::BALANCED ? "_balanced.png" : "_fast.png")));
}

[[maybe_unused]] const bool registered = [] {
    for (const auto& file : std::filesystem::directory_iterator("assets/scenes")) {
        const std::string level = file.path().stem().string();
        if (!level.starts_with("lvl")) continue;
        for (const Mode mode : {Mode::BALANCED, Mode::PERFORMANCE})
            benchmark::RegisterBenchmark(
                (level + (mode == Mode::BALANCED ? "/balanced" : "/fast")).c_str(),
                [=](benchmark::State& state) { drawLevel(state, level, mode); })
                ->Unit(benchmark::kMillisecond)
                ->Iterations(10)
                ->MeasureProcessCPUTime();
    }
    return true;
}();

}  // namespace
