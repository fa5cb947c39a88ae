#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>

#include "engine/app/options.h"
#include "engine/app/playthrough.h"
#include "engine/scene/world.h"

class Renderer;

/// The running program: the world with all parts of the engine, and the loop that drives it.
class Application {
public:
    explicit Application(const Options& options);
    ~Application();

    /// Where the options or the playthrough want to start; empty when they don't say.
    std::string wantedScene() const;
    /// Runs until somebody quits. Answers the exit status.
    int run(const std::string& firstScene);
    /// What is to do before the first scene is loaded.
    std::function<void()> firstWork;
    /// What is still to do when all quit hooks have run, before the verdict; false: it failed.
    std::function<bool()> lastWork;

    /// Ends the program after this frame; the quit hooks run first.
    static void quit(int status = 0);

private:
    void addParts();
    void loop(const SceneTask& start);
    double waitForNextFrame();
    bool savePicture(const std::filesystem::path& file);
    void sayHowItWent() const;

    Options options;
    bool headless;  // game time runs as fast as the machine can, in even frames
    int errors = 0;
    double secondsPlayed = 0;
    std::optional<double> wantedFrame;  // its seconds, when a playthrough says its own
    logging::Listener countErrors{
        [this](LogLevel level, std::string_view) { errors += level == LogLevel::error; }};
    std::unique_ptr<World> world;
    Renderer* renderer = nullptr;
    std::unique_ptr<Playthrough> playthrough;
};
