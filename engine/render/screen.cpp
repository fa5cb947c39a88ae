/*
 * Keeps the picture's size, mode and vsync settings in one ScreenState and applies them to the SDL
 * window if there is one. Setters that keep something write the state before they touch the
 * window, so the getters answer the same without one. fitPicture turns the wanted resolution into
 * the picture's size and has to run again after a change of either; setFullScreen sees to that for
 * its own changes. The lines that cameras draw and the pointer's place follow from that size, the
 * vsync interval from the display's refresh rate.
 */
#include "engine/render/screen.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/render/screen_state.h"

namespace {

ScreenState now;

SDL_Window* window() { return graphics::window(); }

/// For displays that don't report their refresh rate.
screen::Resolution resolutionOf(const SDL_DisplayMode& mode) {
    constexpr int usualRate = 60;
    return {mode.w, mode.h, mode.refresh_rate > 0 ? mode.refresh_rate : usualRate};
}

/// 1 up to 114 Hz, 2 for 120 and 144 Hz, and so on.
int refreshesPerFrame(int refreshRate) {
    constexpr int wanted = 60, atMostBelow = 5;  // frames a second
    // Lets the frame rate fall at most 5 below 60: 175 Hz gives (175 + 5) / 60 = 3 refreshes,
    // about 58 frames a second. A 30 Hz display would give 0, hence the lower limit.
    return std::max((refreshRate + atMostBelow) / wanted, 1);
}

}  // namespace

ScreenState& screenState() { return now; }

int screen::width() { return now.width; }
int screen::height() { return now.height; }
screen::Resolution screen::resolution() { return now.wanted; }
bool screen::isFullScreen() { return now.fullScreen; }
bool screen::isMaximised() {
    return window() && SDL_GetWindowFlags(window()) & SDL_WINDOW_MAXIMIZED;
}
bool screen::hasFocus() { return now.hasFocus; }
bool screen::isVsyncOn() { return now.vsync; }
bool screen::isCloseRequested() { return now.closeRequested; }

void screen::setResolution(int width, int height, bool fullScreen, int refreshRate) {
    // Has to be set before setFullScreen, whose fitPicture reads it.
    now.wanted = {std::max(width, 1), std::max(height, 1), refreshRate};
    setFullScreen(fullScreen);
}

void screen::setMostLines(int lines) { now.mostLines = lines; }

void screen::setQuick(bool on) { now.quick = on; }

bool screen::isDrawnByProcessor() { return window() && graphics::isDrawnByProcessor(); }

Vec2 screen::drawnSize() {
    constexpr float quickShare = 0.46f;  // a third of the time of all lines
    constexpr int fewLines = 320;        // fewer don't show what happens
    int lines = now.mostLines > 0 ? std::min(now.mostLines, height()) : height();
    if (now.quick) lines = std::min(lines, std::max(int(float(height()) * quickShare), fewLines));
    const float share = float(lines) / float(height());
    return {std::max(std::round(float(width()) * share), 1.0f), float(lines)};
}

void screen::setFullScreen(bool on) {
    now.fullScreen = on;
    // The display keeps its own mode: switching it disturbs other windows and takes seconds.
    if (window()) SDL_SetWindowFullscreen(window(), on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    now.fitPicture();
}

void screen::setWindowSize(int width, int height) {
    if (window() && !now.fullScreen) SDL_SetWindowSize(window(), width, height);
}

void ScreenState::fitPicture() {
    width = wanted.width;
    height = wanted.height;
    if (window() && fullScreen) {
        const screen::Resolution display = screen::displayResolution();
        // Keeps the wanted lines and takes the display's shape: 1280 x 720 on a display of 2560 x
        // 1080 becomes 1707 x 720.
        width = int(std::lround(double(height) * display.width / std::max(display.height, 1)));
    } else if (window()) {
        SDL_GL_GetDrawableSize(window(), &width, &height);
    }
    // drawnSize divides by the height, so neither may be 0.
    width = std::max(width, 1);
    height = std::max(height, 1);
}

screen::Resolution screen::shownSize() {
    Resolution size = displayResolution();
    if (window() && !now.fullScreen) SDL_GetWindowSize(window(), &size.width, &size.height);
    return size;
}

void screen::setVsync(bool on) {
    now.vsync = on;
    if (!window()) return;
    const int interval = on ? refreshesPerFrame(displayResolution().refreshRate) : 0;
    // Drivers may refuse intervals above 1; then every refresh is waited for.
    if (SDL_GL_SetSwapInterval(interval) != 0) SDL_GL_SetSwapInterval(on ? 1 : 0);
}

double screen::vsyncTime() {
    const int rate = displayResolution().refreshRate;
    // At 144 Hz this is 2 / 144, about 0.0139 seconds. The rate is never 0, since resolutionOf
    // replaces an unknown one.
    return double(refreshesPerFrame(rate)) / rate;
}

void screen::confinePointer(bool on) {
    if (window()) SDL_SetWindowMouseGrab(window(), on ? SDL_TRUE : SDL_FALSE);
}

void screen::showPointer(bool on) {
    now.pointerShown = on;
    if (window()) SDL_ShowCursor(on ? SDL_ENABLE : SDL_DISABLE);
}

bool screen::isPointerShown() { return now.pointerShown; }

screen::Resolution screen::displayResolution() {
    SDL_DisplayMode mode;
    if (!window() || SDL_GetDesktopDisplayMode(SDL_GetWindowDisplayIndex(window()), &mode) != 0)
        return {1920, 1080, 60};
    return resolutionOf(mode);
}

std::vector<screen::Resolution> screen::resolutions() {
    std::vector<Resolution> all;
    if (window()) {
        const int display = SDL_GetWindowDisplayIndex(window());
        for (int i = 0; i < SDL_GetNumDisplayModes(display); ++i) {
            SDL_DisplayMode mode;
            if (SDL_GetDisplayMode(display, i, &mode) == 0) all.push_back(resolutionOf(mode));
        }
    }
    if (all.empty()) all = {{1280, 720, 60}, {1600, 900, 60}, {1920, 1080, 60}};
    std::sort(all.begin(), all.end(), [](const Resolution& a, const Resolution& b) {
        return std::tie(a.width, a.height, a.refreshRate) <
               std::tie(b.width, b.height, b.refreshRate);
    });
    // Removes neighbours only, so it needs the sorting by all three fields. Equal sizes with
    // different refresh rates stay.
    all.erase(std::unique(all.begin(), all.end()), all.end());
    return all;
}

Vec2 screen::fromWindow(Vec2 place) {
    int width = now.width, height = now.height;
    if (window()) SDL_GetWindowSize(window(), &width, &height);
    // Goes through shares because window units needn't be pixels of the picture: (320, 180) in a
    // window of 1280 x 720 is (0.25, 0.25), and (480, 810) in a picture of 1920 x 1080.
    const Vec2 share = place / glm::max(Vec2(width, height), Vec2(1));
    return Vec2(share.x, 1 - share.y) * size();
}
