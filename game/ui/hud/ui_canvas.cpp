/*
 * Shows or hides the display's canvases together and gives each prompt a canvas of its own.
 * setSeen reaches the canvases that exist at that moment; one made later takes its state from show
 * and debugHide in AddButtonPrompt.
 */
#include "game/ui/hud/ui_canvas.h"

#include "engine/ui/canvas.h"

COMPONENT(UI_Canvas, Component,
          FIELDS(gameUiRootScreenSpace, promptCanvas) CALLS(ToggleShowUI, ToggleShowUIDebug))

Ref<SceneObject> UI_Canvas::AddButtonPrompt(SceneObject& prompt) {
    Ref<SceneObject> canvas = spawn(promptCanvas, GetCanvas());
    // Without a canvas the prompt keeps its old parent, and the caller gets an empty Ref.
    if (!canvas) return canvas;
    prompt.setParent(canvas.get());
    if (Canvas* own = canvas->get<Canvas>()) own->setEnabled(show && !debugHide);
    return canvas;
}

void UI_Canvas::ToggleShowUI() {
    show = !show;
    setSeen(show);
}

void UI_Canvas::ToggleShowUIDebug() {
    debugHide = !debugHide;
    setSeen(!debugHide);
}

void UI_Canvas::setSeen(bool seen) {
    object().setLayer(seen ? "UI" : "NoRaycast");
    for (Canvas* canvas : object().getAllInChildren<Canvas>(true)) canvas->setEnabled(seen);
}
