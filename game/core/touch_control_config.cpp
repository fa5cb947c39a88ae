/*
 * Keeps one static configuration of touch controls and graphics mode, and moves it to and from its
 * file. LoadBinary either marks the game as initialized or asks for the first setup, which
 * OnUpdate then starts as a routine. That routine samples the frame rate, picks a mode, saves it,
 * and may start a second measurement in the first level. The setters for the offsets and for the
 * graphics mode change memory only, so their callers have to save.
 */
#include "game/core/touch_control_config.h"

#include "engine/data/data_folder.h"
#include "engine/render/screen.h"
#include "game/core/game_config.h"
#include "game/core/platform_save_game.h"
#include "game/core/stored_records.h"
#include "game/platform/halvane_save_game.h"

COMPONENT(TouchControlConfig, Component)

using ControlOffset = TouchControlConfig::ControlOffset;
using GraphicsMode = TouchControlConfig::GraphicsMode;
using TouchConfig = TouchControlConfig::TouchConfig;

STORED_RECORD(ControlOffset, "TouchControlConfig+ControlOffset", x, y)
STORED_ENUM(GraphicsMode, "TouchControlConfig+GraphicsMode")
STORED_RECORD(TouchConfig, "TouchControlConfig+TouchConfig", offsetDictionary, dynamicJoystick,
              graphicsMode, firstLoadSetupCompleted)

TouchConfig TouchControlConfig::touchConfig;

namespace {

std::filesystem::path file() { return PlatformSaveGame::PersistentDataPath() / "touchconfig.sav"; }

// Checks the range first, as a mode read from a file may be a number without a name.
const char* nameOf(GraphicsMode mode) {
    const auto names = enumNames(mode);
    return std::size_t(mode) < names.size() ? names[std::size_t(mode)] : "unknown";
}

}  // namespace

// --- The file

void TouchControlConfig::LoadBinary() {
    const auto path = file();
    logInfo("[BRQX] TouchControlConfig LoadBinary file: ", path.string());
    std::error_code ignored;
    if (!std::filesystem::exists(path, ignored)) {
        logInfo("[BRQX] Did not find local config data. Expected on first launch.");
    } else {
        try {
            const auto bytes = data::read(path);
            if (!bytes) throw std::runtime_error("the file can't be opened");
            touchConfig = stored_records::codec.read<TouchConfig>(
                data::asBytes(*bytes), {.graphicsMode = GraphicsMode::PERFORMANCE});
            // With two names, 2 and above fall back to BALANCED. So do negative numbers, which the
            // cast makes huge.
            if (std::size_t(touchConfig.graphicsMode) >= enumNames(GraphicsMode()).size())
                touchConfig.graphicsMode = GraphicsMode::BALANCED;
            logInfo("[BRQX] Found touch config data: ", path.string(),
                    ", graphicsMode = ", nameOf(touchConfig.graphicsMode));
            ApplyGraphicsMode();
        } catch (const std::exception& error) {
            // If reading throws, touchConfig keeps what it had, because it is assigned only after
            // a complete read. At launch these are the defaults, so the first setup is due again.
            logError("[BRQX] Touch config did not load properly - ", error.what());
        }
    }
    if (touchConfig.firstLoadSetupCompleted)
        isInitialized = true;
    else
        doFirstLoadSetup = true;
}

void TouchControlConfig::SaveBinary() {
    const auto path = file();
    logInfo("[BRQX] Saving touch config data: ", path.string());
    if (!data::write(path, data::asContent(stored_records::codec.write(touchConfig))))
        logError("[BRQX] Touch config did not save properly - the old file stays");
}

// --- The first launch

void TouchControlConfig::OnUpdate() {
    // Clears the request as it reads it, so one request starts at most one routine.
    if (!std::exchange(doFirstLoadSetup, false)) return;
    if (probe.isFinished())
        probe = HalvaneCoroutineContainer::GetInstance().startRoutine(FirstLoadSetup());
}

Routine TouchControlConfig::FirstLoadSetup() {
    if (touchConfig.firstLoadSetupCompleted) co_return;
    // The first frames are left out of the samples.
    for (int i = 0; i < setupFramesToIgnore; ++i) co_await nextFrame();

    constexpr float shortestFrame =
        0.001f;  // a frame without time must not count as endlessly fast
    int total = 0;
    for (int i = 0; i < setupFramesToSample; ++i) {
        if (i > 0) co_await nextFrame();
        // The rates are averaged, not the times: nine frames of 50 ms and one of 10 ms give (9 *
        // 20 + 100) / 10 = 28.
        total += int(1 / std::max(Clock::unscaledFrameTime(), shortestFrame));
    }
    // Without samples the divisor is 1 and the average 0, which counts as slow.
    const int average = total / std::max(setupFramesToSample, 1);
    logInfo("[BRQX] FirstLoadSetup: Number of frames sampled: ", setupFramesToSample,
            " Average framerate: ", average);
    // An average of exactly the lower bound is slow too. Drawing by the processor decides for
    // PERFORMANCE whatever was measured.
    const bool slow = average <= performantFpsLowerBound || screen::isDrawnByProcessor();
    if (slow) logInfo("[BRQX] FirstLoadSetup: Setting to Performance Mode.");
    SetGraphicsMode(slow ? GraphicsMode::PERFORMANCE : GraphicsMode::BALANCED);
    // Set before saving, so that the file holds the mode and the mark together and later launches
    // skip the setup.
    touchConfig.firstLoadSetupCompleted = true;
    SaveBinary();
    // Comes after the mode has been applied, since fades wait for the final resolution.
    isInitialized = true;
    // PERFORMANCE is already the lowest mode, so a level has nothing more to decide.
    if (slow) co_return;
    // Ends an earlier measurement, so that two never count side by side.
    levelProbe.stop();
    levelProbe = HalvaneCoroutineContainer::GetInstance().startRoutine(measureLevel());
}

/// The title is easier to draw than any level.
Routine TouchControlConfig::measureLevel() {
    constexpr float toArrive = 5, toMeasure = 3;  // seconds
    co_await until([] { return scenes::isOpen("_PLAYER"); });
    float passed = 0;
    int frames = 0;
    while (passed < toArrive + toMeasure) {
        co_await nextFrame();
        passed += Clock::unscaledFrameTime();
        // The first five seconds after the player's scene opens pass uncounted; the next three are
        // measured.
        if (passed > toArrive) ++frames;
    }
    // Rounds down: 77 frames in three seconds give 25, which is still slow at a bound of 25, and
    // 78 give 26.
    const int average = int(float(frames) / toMeasure);
    logInfo("Average framerate in the first level: ", average);
    if (average > performantFpsLowerBound) co_return;
    SetGraphicsMode(GraphicsMode::PERFORMANCE);
    SaveBinary();
}

// --- Graphics mode

void TouchControlConfig::SetGraphicsMode(GraphicsMode mode) {
    // Applies the mode at once but doesn't save it; the setup routines call SaveBinary themselves.
    logInfo("[BRQX] SetGraphicsMode ", nameOf(mode));
    touchConfig.graphicsMode = mode;
    ApplyGraphicsMode();
}

void TouchControlConfig::ApplyGraphicsMode() {
    const GraphicsMode mode = touchConfig.graphicsMode;
    screen::setQuick(mode == GraphicsMode::PERFORMANCE);
    logInfo("[BRQX] ApplyGraphicsMode ", nameOf(mode));
    switch (mode) {
        // On a display 1080 lines high this allows 540 lines, and BALANCED allows 810.
        case GraphicsMode::PERFORMANCE: drawAtMost(0.5f); break;
        case GraphicsMode::BALANCED: drawAtMost(0.75f); break;
    }
}

/// A window that is smaller than this share of the display is drawn as it is.
void TouchControlConfig::drawAtMost(float share) {
    screen::setMostLines(int(share * float(screen::displayResolution().height)));
}

// --- The layout

void TouchControlConfig::SetDynamicJoystick(bool on) {
    // Writes the file only when the value really changes.
    if (std::exchange(touchConfig.dynamicJoystick, on) != on) SaveBinary();
}

void TouchControlConfig::SetOffset(const std::string& name, Vec2 offset) {
    touchConfig.offsetDictionary[name] = {offset.x, offset.y};
}

bool TouchControlConfig::OffsetExists(const std::string& name) {
    return touchConfig.offsetDictionary.contains(name);
}

// An unknown name gives zero, the same as a control in the middle; OffsetExists tells the two
// apart.
Vec2 TouchControlConfig::GetOffset(const std::string& name) {
    const auto found = touchConfig.offsetDictionary.find(name);
    return found == touchConfig.offsetDictionary.end() ? Vec2(0)
                                                       : Vec2(found->second.x, found->second.y);
}

void TouchControlConfig::PopulateDefaultValues(const std::map<std::string, Vec2>& inTheScene) {
    // Also drops the offsets of controls that the given scene doesn't have.
    touchConfig.offsetDictionary.clear();
    for (const auto& [name, offset] : inTheScene) SetOffset(name, offset);
}
