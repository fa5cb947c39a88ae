#include "game/ui/pause/ui_menu_pause_controller.h"

#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "game/actors/player_global.h"
#include "game/core/game_config.h"
#include "game/core/game_time.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/core/ui_control.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/picture/background_blur.h"
#include "game/input_camera/screen_shake.h"
#include "game/input_camera/swap_control_scheme.h"
#include "game/input_camera/touch_control_editor.h"
#include "game/places/area_name.h"
#include "game/places/game_scene_manager.h"
#include "game/ui/hud/ui_count.h"
#include "game/ui/menu/magnifier_ui_3d.h"
#include "game/ui/menu/ui_fader.h"

COMPONENT(UIMenuPauseController, UIMenuController,
          FIELDS(canPause, pauseCanvas, content, ui3D, panels, scaleCurve, tweenTime, bgBars,
                 bgBarColor, bgAlphaTime, maxBlur, mag)
              CALLS(ForceMenuBack, UnPause, UnPauseIfNotOnOptionsMenu))

void UIMenuPauseController::onStart() {  // instead of UIMenuController's: Pause() runs that
    need(*this, bgBars, content, panels);
    if (ui3D) ui3D->setOn(false);  // the pages wait for the first pause
    if (!screen::hasFocus()) onFocus(false);
}

void UIMenuPauseController::onFocus(bool gained) {
    SoundEngine::Event(gained ? "Resume" : "Pause", &object());
}

void UIMenuPauseController::onDestroy() {
    Canvas::behindMenu = {};
    showDisplay();  // who leaves for the title leaves it open
    onFocus(true);  // nobody else would end the silence
}

// --- Opening and closing

static bool isLoading() {
    const GameSceneManager* levels = GameSceneManager::instance.get();
    return levels && (levels->loadOnFadeOut || levels->IsLoading());
}

bool UIMenuPauseController::checkCanPause() const {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return false;
    const bool loading = isLoading();
    logTrace("CanPause: ", canPause, " CutscenePause: ", player->IsInputPausedCutscene(),
             " TalkPause: ", player->IsInputPausedTalk(), " isLoading: ", loading,
             " PlayerInputPaused?: ", player->InputPaused());
    return canPause && !writtenTo && !player->IsInputPausedCutscene() &&
           !player->IsInputPausedTalk() && !loading;
}

/// A cutscene has the player, and nothing else has his keys.
bool UIMenuPauseController::waitsForCutscene() const {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    return player && canPause && !writtenTo && player->IsInputPausedCutscene() &&
           !player->IsInputPausedTalk() && !isLoading();
}

void UIMenuPauseController::Pause() {
    if (TouchControlEditor::instance) TouchControlEditor::instance->CloseEditMode(false);
    const Ref<PlayerGlobal>& player = PlayerGlobal::instance;
    // A fade stands still with the game, and lies over the menu, too.
    const bool isHidden = ScreenFade::instance && ScreenFade::instance->IsFaderVisible();
    if (!player || player->InputPaused() || isHidden || !checkCanPause()) return;

    logInfo("-PAUSE GAME-");
    if (pauseCanvas) pauseCanvas->setEnabled(true);
    if (ui3D) ui3D->setOn(true);
    if (AreaName::lastShown) AreaName::lastShown->ForceStop(0.5f);
    uiWasHidden = UI_Control::IsHidden();
    UI_Control::HideUI();
    SoundEngine::Event("MenuOpen", &object());
    logInfo("Time scale");
    GameTime::Hold(*this);
    paused = true;
    opensWithin = 0;
    forceMenuBack = false;  // pressed when there was nothing left to close
    content->setOn(true);
    UIMenuController::onStart();
    ScreenShake::StopShake();
    selectMenu(menuIndex);
    if (SwapControlScheme::instance) SwapControlScheme::instance->DisableFullScreenInteractButton();
}

void UIMenuPauseController::UnPause() {
    // The press that became a binding doesn't also close the menu.
    if (Buttons::WasListeningForBind()) return;
    SoundEngine::Event("MenuClose", &object());
    GameTime::Release(*this);
    showDisplay();
    buttonDown2 = true;  // the Enter that chose the way out doesn't open the menu again
    if (mag) mag->ForceClosed();
    if (ui3D) ui3D->setOn(false);
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_PauseMenu(*this);
    GameConfig::Save();
}

void UIMenuPauseController::showDisplay() {
    if (std::exchange(paused, false) && !uiWasHidden) UI_Control::ShowUI();
}

void UIMenuPauseController::UnPauseIfNotOnOptionsMenu() {
    if (consoleOptionsMenu && consoleOptionsMenu->isActive())
        ForceMenuBack();
    else
        UnPause();
}

void UIMenuPauseController::onStep() {
    // On the way to the title nothing leads back.
    if (UIFader::instance && UIFader::instance->IsFaded()) return;
    constexpr float pressCounts = 2, countsInCutscene = 1;  // seconds
    if (paused) {
        constexpr float showTime = 1;
        for (const char* counter : {"SOULS", "SEEDS"}) UICount::Show(counter, showTime);
        UIMenuController::onStep();
    }
    // In the open menu Enter chooses.
    const bool held = Buttons::Held("Pause") && !(paused && Buttons::Held("Enter"));
    // Once open, the menu closes even where it couldn't be opened.
    if (held && !buttonDown2 && (paused || checkCanPause())) {
        buttonDown2 = true;
        if (paused)
            UnPause();
        else
            opensWithin = pressCounts;
    } else if (held && !buttonDown2 && waitsForCutscene()) {
        opensWithin = countsInCutscene;  // it seems to be over a moment before it is
    }
    buttonDown2 = buttonDown2 && held;
    // Who lies on the ground after a blow has the menu as soon as he is up again, and who sees
    // nothing yet as soon as the picture is back.
    if (opensWithin > 0 && !countDown(opensWithin, Clock::stepTime)) Pause();
}

// --- How it looks

void UIMenuPauseController::onFrame() {
    // Who is in another window doesn't see the blow coming. A level or a cutscene comes to its end.
    if (!screen::hasFocus() && !paused && checkCanPause()) Pause();
    UIMenuController::onFrame();
    updateBG();
    scalePanels();
}

void UIMenuPauseController::updateBG() {
    const float wanted = paused ? 1 : 0;
    if (bgAlpha == wanted) return;
    const float step = Clock::unscaledFrameTime() / bgAlphaTime;
    bgAlpha = clamp01(bgAlpha + (paused ? step : -step));
    bgBars->object().setOn(bgAlpha > 0);
    bgBars->colour = bgBarColor.withAlpha(bgAlpha);
    BackgroundBlur::SetSize(maxBlur * bgAlpha);
    Canvas::behindMenu = {pauseCanvas ? pauseCanvas->order : 0, 1 - bgAlpha};
}

void UIMenuPauseController::scalePanels() {
    if (scaleTween == (paused ? 1 : 0)) return;
    const float step = Clock::unscaledFrameTime() / tweenTime;
    scaleTween = clamp01(scaleTween + (paused ? step : -2 * step));
    panels->object().setLocalScale(Vec3(paused ? scaleCurve(scaleTween) : scaleTween));
    if (scaleTween > 0) return;
    content->setOn(false);
    if (pauseCanvas) pauseCanvas->setEnabled(false);
}
