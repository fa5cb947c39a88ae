/*
 * Slides the player's display out and back. The static wish and the debug switch are joined into
 * one flag at each step, and each frame moves the display towards it.
 */
#include "game/core/ui_control.h"

#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "game/core/screen_fade.h"

COMPONENT(UI_Control, Component,
          FIELDS(topLeftUI, fadeCover) CALLS(HideUI, ShowUI, ToggleShow, HideUI_Debug))

void UI_Control::HideUI() {
    uiHidden = true;
    if (instance) instance->hide();
}

void UI_Control::ShowUI() {
    uiHidden = false;
    if (instance) instance->unhide();
}

void UI_Control::onStart() {
    need(*this, topLeftUI);
    startX = topLeftUI->place().x;
    ScreenFade::underDisplay = fadeCover;
}

void UI_Control::onStep() { hidden = uiHidden || hideDebug; }

void UI_Control::onFrame() {
    constexpr float slideTime = 0.4f, shownY = -50, hiddenY = 150;
    // Unscaled time lets it slide at its usual pace, 0.4 seconds, whatever the game's time scale.
    tween = moveTowards(tween, hidden ? 1 : 0, Clock::unscaledFrameTime() / slideTime);
    topLeftUI->setPlace({startX, blend(shownY, hiddenY, tween)});
}
