#pragma once
#include "engine/engine.h"

class Image;
class Rectangle;

/// Hides and shows the player's display. The wish outlives the scenes: a new display follows it.
class UI_Control : public Component {
public:
    static inline Ref<UI_Control> instance;
    static inline bool uiHidden = false;

    Ref<Rectangle> topLeftUI;  // slides out of view
    Ref<Image> fadeCover;      // for fades of the level alone
    bool hidden = false;
    bool hideDebug = false;
    float tween = 0;  // 1: out of view

    static void HideUI();
    static void ShowUI();
    static void ToggleShow() { uiHidden ? ShowUI() : HideUI(); }
    static bool IsHidden() { return uiHidden; }
    void HideUI_Debug() { hideDebug = !hideDebug; }
    bool IsHiddenDebug() const { return hideDebug; }
    void hide() { hidden = true; }
    void unhide() { hidden = false; }

    void onCreate() override { instance = this; }
    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    float startX = 0;
};
