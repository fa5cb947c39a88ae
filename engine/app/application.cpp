#include "engine/app/application.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <filesystem>
#include <random>
#include <thread>

#include "engine/core/assets.h"
#include "engine/core/random.h"
#include "engine/data/data_folder.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/scene/layers.h"

namespace {

constexpr double shortestFrame = 1.0 / 60;  // some effects of the game count frames

std::atomic<bool> quitAsked = false;
bool headless = false;

std::filesystem::path programFolder() {
    std::error_code error;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
    return error ? std::filesystem::current_path() : program.parent_path();
}

void askToQuit(int) { quitAsked = true; }

}  // namespace

void Application::quit() { quitAsked = true; }
bool Application::isHeadless() { return headless; }

Application::Application(const Options& wanted) : options(wanted) {
    quitAsked = false;
    headless = options.headless;
    std::signal(SIGINT, askToQuit);
    std::signal(SIGTERM, askToQuit);

    assets::addRoot(programFolder() / "assets");
    if (const auto file = assets::find("", "layers"); !file.empty())
        layers::read(assets::readJson(file));
    if (!options.dataFolder.empty()) data::setFolder(options.dataFolder);
    chance().seed(options.seed ? options.seed : std::random_device{}());

    world = std::make_unique<World>();
    world->waitForLoads = headless;
    world->add<Input>();
    world->add<Physics>();
}

Application::~Application() = default;

int Application::run(const std::string& firstScene) {
    if (!options.script.empty()) playthrough = std::make_unique<Playthrough>(options.script);
    const std::string& scene = options.scene.empty() ? firstScene : options.scene;
    if (scenes::load(scene).hasFailed()) return 1;
    loop();
    world->tell(Hook::quit);
    return playthrough && !playthrough->hasHeld() ? 1 : 0;
}

void Application::loop() {
    double left = options.seconds.value_or(0);
    for (bool first = true; !quitAsked; first = false) {
        const double seconds = headless ? shortestFrame : waitForNextFrame();
        world->frame(seconds);
        if (first) world->tell(Hook::applicationStart);
        if (playthrough) {
            playthrough->advance(float(seconds));
            if (playthrough->isFinished()) break;
        }
        if (options.seconds && (left -= seconds) <= 0) break;
    }
}

double Application::waitForNextFrame() {
    using Time = std::chrono::steady_clock;
    static Time::time_point last = Time::now();
    const auto next = last + std::chrono::duration_cast<Time::duration>(
                                 std::chrono::duration<double>(shortestFrame));
    std::this_thread::sleep_until(next);
    const auto now = Time::now();
    return std::chrono::duration<double>(now - std::exchange(last, now)).count();
}
