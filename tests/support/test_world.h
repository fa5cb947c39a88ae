#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "engine/engine.h"

/// Hears the log and can be asked what was said.
class LogWatch {
public:
    LogWatch();
    bool has(std::string_view part) const { return count(part) > 0; }
    int count(std::string_view part) const;
    /// Lines at error level, to compare as a whole: a good run has none.
    const std::vector<std::string>& errors() const { return errorLines; }
    const std::vector<std::string>& all() const { return lines; }
    void forget();

private:
    std::vector<std::string> lines, errorLines;
    logging::Listener listener;
};

/// A small world to test in. Assets come from tests/assets, then from assets.
///
///     TestWorld world;
///     auto& door = world.make<Door>("Door", [](Door& d) { d.speed = 2; });
///     world.steps(50);
class TestWorld : public World {
public:
    TestWorld();

    /// Frames of exactly one physics step each.
    void steps(int count);
    void frames(int count, double secondsEach = 1.0 / 60);

    template <class T>
    T& make(std::string name = "Thing") {
        return createObject(std::move(name)).add<T>();
    }
    template <class T, class Prepare>
    T& make(std::string name, Prepare prepare) {
        return createObject(std::move(name)).add<T>(prepare);
    }
    /// Loads a scene and lets it come alive.
    Scene& open(std::string_view scene, LoadMode mode = LoadMode::single);

    LogWatch log;
};

/// A folder that is gone with the test.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    const std::filesystem::path path;
};
