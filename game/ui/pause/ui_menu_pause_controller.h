#pragma once
#include "game/ui/menu/ui_menu_controller.h"

class Canvas;
class Image;
class MagnifierUi3D;
class Rectangle;

/// The pause menu: stops the world, and the player's hands with it, while its pages are open. It
/// opens again on the page that was shown last.
class UIMenuPauseController : public UIMenuController {
public:
    static inline Ref<UIMenuPauseController> instance;
    /// Who is being written to: Enter and Escape are his.
    static inline Ref<Component> writtenTo;

    bool paused = false;
    bool canPause = true;        // cutscenes and shops forbid it
    bool forceMenuBack = false;  // the options go back one level
    bool uiWasHidden = false;    // a cutscene's wish outlives the pause
    bool buttonDown2 = false;    // a held "Pause" acts once

    Ref<Canvas> pauseCanvas;
    Ref<SceneObject> content;
    Ref<SceneObject> ui3D;  // the things that the pages show
    Ref<MagnifierUi3D> mag;

    // Opening, the panels grow along the curve; closing, they shrink evenly and twice as fast.
    Ref<Rectangle> panels;
    Curve scaleCurve;
    float scaleTween = 0;
    float tweenTime = 0.25f;

    Ref<Image> bgBars;
    Colour bgBarColor = Colour::white;
    float bgAlphaTime = 0.25f;
    float bgAlpha = 0;
    float maxBlur = 1;  // of the level behind

    void Pause();
    void UnPause();
    bool checkCanPause() const;
    void SetCanPause(bool value) { canPause = value; }
    bool IsPaused() const { return paused; }
    void ForceMenuBack() { forceMenuBack = true; }
    /// For a way back on the screen: only the options have levels.
    void UnPauseIfNotOnOptionsMenu();
    /// The key that closed something else doesn't open this menu, too.
    void ForceEscPressed() { buttonDown2 = true; }

    void onCreate() override { instance = this; }
    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onFocus(bool gained) override;
    void onDestroy() override;

private:
    bool waitsForCutscene() const;
    void showDisplay();
    void updateBG();
    void scalePanels();
    float opensWithin = 0;  // seconds: it was asked for
};
