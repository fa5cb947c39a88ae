#pragma once
#include <vector>

#include "engine/core/maths.h"

/// The picture that the player sees. Without a window these keep what was set, so nobody has to
/// ask whether there is one.
///
/// Places on the screen count in pixels from the lower left corner, y up: the same for cameras,
/// canvases and the pointer.
namespace screen {

struct Resolution {
    int width = 0, height = 0, refreshRate = 60;
    friend bool operator==(const Resolution&, const Resolution&) = default;
};

int width();
int height();
inline Vec2 size() { return {float(width()), float(height())}; }

/// The resolution of the full screen, at first the display's own. On a display of another shape the
/// picture keeps its lines and gets as wide as that. A window's picture is as large as the window.
void setResolution(int width, int height, bool fullScreen, int refreshRate = 60);
Resolution resolution();
/// How many lines a camera draws at most; its picture is stretched over the screen, on which
/// letters and buttons stay sharp. 0: as many as the screen has.
void setMostLines(int lines);
/// For slow machines: cameras draw not quite half of the lines, with simpler shadows, highlights, glow and
/// corners, and the picture is sharpened.
void setQuick(bool on);
Vec2 drawnSize();
/// The window's machine has no graphics card that could draw.
bool isDrawnByProcessor();
void setWindowSize(int width, int height);
/// Of the window, or of the full screen.
Resolution shownSize();
/// Of the whole display.
Resolution displayResolution();
/// What the display offers, smallest first; never empty.
std::vector<Resolution> resolutions();

/// False while the player is in another window. A window that never had the focus counts as seen.
bool hasFocus();

bool isFullScreen();
bool isMaximised();
void setFullScreen(bool on);
bool isVsyncOn();
void setVsync(bool on);
/// Seconds for which vsync shows each frame: as many refreshes of the display as come near to 60
/// frames a second, so that all frames are seen for the same time.
double vsyncTime();

/// Keeps the mouse in the window while that has the focus.
void confinePointer(bool on);
/// The mouse's arrow over the picture. Buttons see to it: it is there while one can be clicked.
void showPointer(bool on);
bool isPointerShown();

/// From window coordinates (y down) to screen coordinates.
Vec2 fromWindow(Vec2 place);

/// The player asked to close the window; the main loop reads it.
bool isCloseRequested();

}  // namespace screen
