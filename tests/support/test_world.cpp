/*
 * Sets up the world that the tests run in, watches its log and hands out temporary folders. The
 * constructor names the asset folders before it looks for the layers in them, and fixes the random
 * seed so that runs can be repeated. Steps are frames of 0.02 seconds, and opening a scene takes a
 * frame as well.
 */
#include "tests/support/test_world.h"

#include <unistd.h>

#include "engine/core/assets.h"

LogWatch::LogWatch()
    : listener([this](LogLevel level, std::string_view line) {
          lines.emplace_back(line);
          // An error stands in both lists.
          if (level == LogLevel::error) errorLines.emplace_back(line);
      }) {}

int LogWatch::count(std::string_view part) const {
    return int(std::count_if(lines.begin(), lines.end(), [&](const std::string& line) {
        return line.find(part) != std::string::npos;
    }));
}

void LogWatch::forget() {
    lines.clear();
    errorLines.clear();
}

TestWorld::TestWorld() {
    // Tests run from the top folder of the project.
    assets::addRoot("assets");
    assets::addRoot("tests/assets");
    if (const auto file = assets::find("", "layers"); !file.empty())
        layers::read(assets::readJson(file));
    waitForLoads = true;
    chance().seed(1);
}

void TestWorld::steps(int count) { frames(count, 0.02); }

void TestWorld::frames(int count, double secondsEach) {
    for (int i = 0; i < count; ++i) frame(secondsEach);
}

Scene& TestWorld::open(std::string_view name, LoadMode mode) {
    scenes::load(name, mode);
    // Lets the load take effect without any time passing, so the scene can be found below.
    frame(0);
    Scene* scene = scenes::find(name);
    if (!scene) throw std::runtime_error("the scene " + std::string(name) + " didn't open");
    return *scene;
}

namespace {
std::filesystem::path newFolder() {
    static int number = 0;
    // The process id keeps programs running side by side apart, the number the folders within one.
    const auto path = std::filesystem::temp_directory_path() /
                      text::join("veilgate-test-", long(getpid()), '-', ++number);
    std::filesystem::create_directories(path);
    return path;
}
}  // namespace

TemporaryFolder::TemporaryFolder() : path(newFolder()) {}
TemporaryFolder::~TemporaryFolder() {
    // Takes any failure, as a destructor must not throw.
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
}
