#pragma once
#include "engine/render/canvas_drawing.h"
#include "engine/render/graphics.h"
#include "engine/render/screen.h"

/// The state behind screen.h, updated by the renderer.
struct ScreenState {
    screen::Resolution size{1280, 720, 60};
    int mostLines = 0;
    bool fullScreen = false;
    bool vsync = true;
    bool closeRequested = false;
    bool pointerShown = false;

    /// Where in the window the picture is shown: as large as fits, with its shape kept. In pixels
    /// from the lower left corner.
    CanvasArea placeInWindow() const;
};
ScreenState& screenState();
