/*
 * Sets up the engine, runs it frame by frame and turns the outcome into an exit status. The
 * constructor applies the options, seeds the random numbers and adds the parts to the world; run()
 * then claims the data folder, loads the first scene, loops, and finishes with the picture, the
 * quit hooks and the verdict. Signals and quit() leave their wish in file-level flags, which
 * loop() looks at before it begins a frame. When no window can be had, addParts() turns the run
 * into a headless one, which changes both its pace and how it ends.
 */
#include "engine/app/application.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <random>
#include <thread>

#include "engine/animation/animation.h"
#include "engine/audio/audio.h"
#include "engine/core/assets.h"
#include "engine/core/links.h"
#include "engine/core/log_file.h"
#include "engine/core/looks.h"
#include "engine/core/random.h"
#include "engine/data/data_folder.h"
#include "engine/data/preferences.h"
#include "engine/input/input.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/render/virtual_camera.h"
#include "engine/scene/layers.h"
#include "engine/ui/interface.h"

namespace {

constexpr double shortestFrame = 1.0 / 60;  // some effects of the game count frames
constexpr double secondsWithoutDisplay = 20;

// Atomic because askToQuit() writes them from a signal handler, at whatever point the loop has
// reached.
std::atomic<bool> quitAsked = false;
std::atomic<int> endedBy = 0;  // a signal
int quitStatus = 0;

/// The window opens as it was closed, before anybody has read the player's settings.
Renderer::Start lastWindow() {
    Renderer::Start start;
    start.width = preferences::getInt("WindowWidth");
    start.height = preferences::getInt("WindowHeight");
    start.fullScreen = preferences::getInt("FullScreen") == 1;
    start.maximised = preferences::getInt("Maximised") == 1;
    return start;
}

// Stops at the first state that hides the plain window's size. After quitting in full screen, the
// stored width, height and maximised flag are still those from before, so leaving full screen next
// time has a sensible size to go back to.
void rememberWindow() {
    preferences::set("FullScreen", int(screen::isFullScreen()));
    if (screen::isFullScreen()) return;
    preferences::set("Maximised", int(screen::isMaximised()));
    if (screen::isMaximised()) return;
    const screen::Resolution size = screen::shownSize();
    preferences::set("WindowWidth", size.width);
    preferences::set("WindowHeight", size.height);
}

/// The second time it ends at once: a frame may hang. A terminal that closes says so twice by itself.
void askToQuit(int signal) {
    quitAsked = true;
    endedBy = signal;
    if (signal != SIGHUP) std::signal(signal, SIG_DFL);
}

}  // namespace

// The status counts only if nothing else went wrong: run() puts a signal first and answers 1 for a
// failed picture, last work or playthrough.
void Application::quit(int status) {
    quitAsked = true;
    quitStatus = status;
}

Application::Application(const Options& wanted)
    : options(wanted), headless(options.headless || !options.picture.empty()) {
    // These outlive an Application, so a new one has to clear what the last one left.
    quitAsked = false;
    quitStatus = endedBy = 0;
    logging::traceOn = options.trace;
    std::signal(SIGINT, askToQuit);
    std::signal(SIGTERM, askToQuit);
    // Under nohup the game outlives its terminal.
    if (std::signal(SIGHUP, askToQuit) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);

    links::ofStart = options.link;
    assets::addRoot(assets::programFolder() / "assets");
    if (const auto file = assets::find("", "layers"); !file.empty())
        layers::read(assets::readJson(file));
    // Has to come before addParts(), which may build the path of the picture from this folder.
    if (!options.dataFolder.empty()) data::setFolder(options.dataFolder);
    constexpr unsigned samePlaythrough = 1;  // a playthrough that holds once holds again
    // A seed from the command line wins. Without one, a script gets the fixed seed and other runs
    // a random one.
    const std::uint64_t seed = options.seed             ? *options.seed
                               : options.script.empty() ? std::random_device{}()
                                                        : samePlaythrough;
    chance().seed(seed);
    looks().seed(seed);

    world = std::make_unique<World>();
    addParts();
    // Set after addParts(), because headless may have become true there.
    world->waitForLoads = headless;
    if (!options.script.empty()) playthrough = std::make_unique<Playthrough>(options.script);
}

Application::~Application() = default;

/// Their order is that of their turns in every frame.
void Application::addParts() {
    const bool wantsPictures = !options.picture.empty() || !options.script.empty();
    const Renderer::Mode mode = !headless       ? Renderer::Mode::window
                                : wantsPictures ? Renderer::Mode::pictures
                                                : Renderer::Mode::headless;
    world->add<Physics>();
    world->add<Navigation>();
    world->add<Animation>();
    // A run without a window starts from the defaults, so the player's last window size has no
    // influence on it.
    Renderer::Start start = headless ? Renderer::Start{} : lastWindow();
    start.mode = mode;
    world->add<VirtualCameras>();
    world->add<Interface>();
    renderer = &world->add<Renderer>(start);
    world->add<Input>();
    // Asks for the mode that the renderer really has, which may be less than the one wanted.
    const bool hasWindow = renderer->mode() == Renderer::Mode::window;
    // Without a window frames aren't drawn as they go by; savePicture() switches drawing on for
    // its own picture.
    renderer->drawsFrames = hasWindow;
    world->add<Audio>(hasWindow ? Audio::Output::soundCard : Audio::Output::silent, "game",
                      options.sound);
    if (hasWindow) return;

    // Nobody sees or plays this run: it ends. A playthrough does by itself.
    if (!options.seconds && options.script.empty()) options.seconds = secondsWithoutDisplay;
    // The exchange answers what headless was before. If it was true already, nobody expected a
    // window and there is nothing to make up for; from here on it is true either way.
    if (std::exchange(headless, true) || !options.script.empty()) return;
    // A window was wanted: it shows what it can.
    if (options.picture.empty()) options.picture = (data::folder() / "picture.png").string();
    if (renderer->mode() == Renderer::Mode::pictures)
        logInfo("The game runs for ", *options.seconds,
                " seconds without a window and leaves its last picture in ", options.picture);
}

std::string Application::wantedScene() const {
    return options.scene.empty() && playthrough ? playthrough->startScene() : options.scene;
}

// Claims the folder before anything else, so a second copy leaves before it can move its log over
// that of the first. Failures before the loop answer 1 at once, without the quit hooks; so does a
// first scene that fails during the loop.
int Application::run(const std::string& firstScene) {
    if (!data::claimFolder()) {
        logError("The game is running already, with the saves in ", data::folder().string(),
                 ". Another copy needs a folder of its own: --data DIR");
        return 1;
    }
    // Who plays doesn't read along. Who wants to, asks for it.
    const std::filesystem::path log = data::folder() / "log.txt";
    if (!headless && !options.trace) {
        if (logging::moveTo(log)) std::printf("The game tells what it does in %s\n", log.c_str());
        std::fflush(stdout);
    }
    // The renderer has said what the machine lacks.
    if (!options.picture.empty() && renderer->mode() == Renderer::Mode::headless) return 1;

    if (firstWork) firstWork();
    const SceneTask start = scenes::load(firstScene);
    if (start.hasFailed()) return 1;

    // Early enough, since a playthrough looks its commands up only when a line runs. The commands
    // stay in a table that outlives this object and two of them hold this, so they mustn't run
    // after it is gone.
    Playthrough::addCommand("picture", [this](const Playthrough::Words& words) -> std::string {
        if (words.size() != 1 || !data::isPlainName(words[0])) return "needs a plain name";
        savePicture(data::folder() / "pictures" / (words[0] + ".png"));
        return "";
    });
    Playthrough::addCommand("screen", [](const Playthrough::Words& words) -> std::string {
        if (words.size() != 2) return "needs a width and a height";
        screen::setResolution(std::atoi(words[0].c_str()), std::atoi(words[1].c_str()), false);
        return "";
    });
    Playthrough::addCommand("rate", [this](const Playthrough::Words& words) -> std::string {
        // atof gives 0 for a word that is no number, so the one check below refuses that as well.
        // A rate of 50 makes frames of 0.02 seconds, with a window or without.
        const double rate = words.size() == 1 ? std::atof(words[0].c_str()) : 0;
        if (rate < 1) return "needs a number of frames a second";
        wantedFrame = 1 / rate;
        return "";
    });
    loop(start);
    if (start.hasFailed()) return 1;
    // If the loop ended for another reason, such as a closed window, the lines that are left make
    // the playthrough fail.
    if (playthrough) playthrough->end();
    // Taken before the quit hooks, so it shows the world as the last frame left it.
    const bool hasPicture = options.picture.empty() || savePicture(options.picture);
    world->runHook(Hook::quit);
    if (renderer->mode() == Renderer::Mode::window) rememberWindow();
    // Kept out of the verdict below, where a failed picture would skip the call.
    const bool isDone = !lastWork || lastWork();
    if (headless && !playthrough) sayHowItWent();
    if (endedBy) return 128 + endedBy;  // as the shell has it: 130 after Ctrl+C
    return hasPicture && isDone && (!playthrough || playthrough->hasHeld()) ? quitStatus : 1;
}

/// A playthrough says it by itself.
void Application::sayHowItWent() const {
    logInfo("The game has run for ", std::round(secondsPlayed),
            " seconds: ", errors == 0 ? "all is well" : text::join(errors, " errors, see above"));
}

bool Application::savePicture(const std::filesystem::path& file) {
    std::error_code ignored;
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path(), ignored);
    // Where frames are drawn anyway, the picture on show is good enough. Otherwise drawing is on
    // just for the two frames here.
    if (!std::exchange(renderer->drawsFrames, true)) {
        renderer->present();
        renderer->present();  // texts that stood elsewhere in the last picture are sharp now
        renderer->drawsFrames = false;
    }
    if (!renderer->savePicture(file)) return false;
    logInfo("Picture: ", file.string());
    return true;
}

// A start scene may fail to load in a later frame, hence the check in each round. The start hook
// runs once, after the first frame, and the playthrough moves on after the world, so its tests see
// a finished frame. The time limit is checked last: --seconds 0 still runs one frame.
void Application::loop(const SceneTask& start) {
    double left = options.seconds.value_or(0);
    for (bool first = true; !quitAsked && !screen::isCloseRequested(); first = false) {
        // Headless frames have a fixed length and no wait, so their count doesn't depend on the
        // machine's speed.
        const double seconds = headless ? wantedFrame.value_or(shortestFrame) : waitForNextFrame();
        world->frame(seconds);
        secondsPlayed += seconds;
        if (start.hasFailed()) break;
        if (first) world->runHook(Hook::applicationStart);
        if (playthrough) {
            playthrough->advance(float(seconds));
            if (playthrough->isFinished()) break;
        }
        if (options.seconds && (left -= seconds) <= 0) break;
    }
}

/// With vsync the display sets the pace. Then this one mustn't: two clocks that differ by a hair drop
/// a frame every few seconds. It only holds back where the display doesn't.
double Application::waitForNextFrame() {
    using Time = std::chrono::steady_clock;
    constexpr double shareOfVsync = 0.9;
    // Set at the first call, so the first frame is measured from there and not from the program's
    // start.
    static Time::time_point last = Time::now();
    // A playthrough's rate goes first. With vsync at 1/60 of a second the wait ends after 15 ms,
    // and the display does the rest.
    const double shortest = wantedFrame           ? *wantedFrame
                            : screen::isVsyncOn() ? shareOfVsync * screen::vsyncTime()
                                                  : shortestFrame;
    const auto next =
        last + std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(shortest));
    // Returns at once when the time has passed already, as after a slow frame.
    std::this_thread::sleep_until(next);
    const auto now = Time::now();
    // Answers the time that has really gone by, not the one aimed at, and counts the next frame
    // from now; a late frame isn't made up for by shorter ones.
    return std::chrono::duration<double>(now - std::exchange(last, now)).count();
}
