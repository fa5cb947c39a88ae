#pragma once
#include <memory>

#include "engine/app/options.h"
#include "engine/app/playthrough.h"
#include "engine/scene/world.h"

/// The running program: the world with all parts of the engine, and the loop that drives it.
class Application {
public:
    explicit Application(const Options& options);
    ~Application();

    /// Starts in `firstScene` unless the options name another, and runs until somebody quits.
    /// Answers the exit status.
    int run(const std::string& firstScene);

    /// Ends the program after this frame; the quit hooks run first.
    static void quit();
    static bool isHeadless();

private:
    void loop();
    double waitForNextFrame();

    Options options;
    std::unique_ptr<World> world;
    std::unique_ptr<Playthrough> playthrough;
};
