#pragma once
#include "engine/render/graphics.h"
#include "engine/render/screen.h"

/// The state behind screen.h, updated by the renderer.
struct ScreenState {
    screen::Resolution wanted{1280, 720, 60};  // of the full screen
    int width = 1280, height = 720;            // of the picture
    int mostLines = 0;
    bool quick = false;
    bool fullScreen = false;
    bool vsync = true;
    bool closeRequested = false;
    bool pointerShown = false;
    bool hasFocus = true;

    /// After a change of the window, the display or what is wanted of them.
    void fitPicture();
};
ScreenState& screenState();
