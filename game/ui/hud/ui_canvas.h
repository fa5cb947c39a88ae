#pragma once
#include "engine/engine.h"

/// Above all canvases of the player's display. Each text that belongs to a place in the world gets a
/// small one of its own.
class UI_Canvas : public Component {
public:
    static inline Ref<UI_Canvas> instance;
    static inline bool debugHide = false;

    Ref<SceneObject> gameUiRootScreenSpace;
    Ref<SceneObject> promptCanvas;  // template
    bool show = true;

    /// Puts the prompt on a canvas of its own and answers that. Who makes the prompt hands it on
    /// with SetCanvas: it goes with the prompt.
    Ref<SceneObject> AddButtonPrompt(SceneObject& prompt);
    SceneObject* GetCanvas() const { return gameUiRootScreenSpace.get(); }
    void ToggleShowUI();
    void ToggleShowUIDebug();
    static bool IsUIHiddenDebug() { return debugHide; }

    void onCreate() override { instance = this; }

private:
    void setSeen(bool seen);
};
