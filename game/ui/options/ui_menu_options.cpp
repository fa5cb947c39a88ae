/*
 * Runs all pages of the settings with one set of handlers. page() bundles references to the grid,
 * help texts and indices of the page that is shown, so a write through the bundle changes the
 * menu's own fields. On/off settings are held in toggleStates and take effect through a table of
 * functions keyed by id. Prompts share currentPrompt and canMove: while one is open, the handlers
 * for moving, clicking and pointing do nothing. Leaving the menu answers an open prompt with No,
 * which also takes back a resolution that was being tried out.
 */
#include "game/ui/options/ui_menu_options.h"

#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "game/core/game_config.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/core/touch_control_config.h"
#include "game/effects/water/planar_realtime_reflection.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/touch_control_editor.h"
#include "game/places/game_scene_manager.h"
#include "game/ui/menu/ui_button.h"
#include "game/ui/menu/ui_fader.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/ui/menu/ui_selection_cursor.h"
#include "game/ui/options/ui_option_widgets.h"
#include "game/ui/pause/ui_menu_pause_controller.h"
#include "game/ui/title/title_screen.h"

COMPONENT(UIMenuOptions, UIMenu,
          FIELDS(mainOptionsSubMenu, graphicsSubMenu, accessSubMenu, controllerSubMenu, grid,
                 gridGraphics, gridAccess, gridController, ctxt, ctxtGraphics, ctxtAccess,
                 ctxtController, index, indexGraphics, indexAccess, indexControl, columnCount,
                 promptExitToMenu, promptExitGame, promptResolution)
              CALLS(ExitSession, ExitGame, GraphicsOptions, AccessOptions, ControllerOptions,
                    RearrangeTouch))

namespace {

void applyFullscreen(bool on) {
    // Size and refresh rate are passed on as they are, so that only the mode changes.
    const screen::Resolution present = screen::resolution();
    screen::setResolution(present.width, present.height, on, present.refreshRate);
}

void applyChromatic(bool on) {
    // Stored before the check for the effects, so the choice is kept even when there is no
    // PostprocessingControl.
    GameConfig::SetBool("chromatic", on);
    const Ref<PostprocessingControl>& effects = PostprocessingControl::instance;
    if (!effects) return;
    if (on)
        effects->SetChromaticValue(0.03f);
    else
        effects->SetChromatic(false);
}

void applyRumble(bool on) {
    // Turning it on gives a short sample to feel; turning it off needs nothing here, since
    // UIToggle::Action stores the new state afterwards.
    if (!on) return;
    GameConfig::SetBool("rumble", true);  // before it the pad keeps still
    rumble(1, 0.2f);
}

// Wraps a PostprocessingControl method as a plain function that fits the table. The instance is
// looked up at each call, so the table can be built before there is one.
template <void (PostprocessingControl::*set)(bool)>
void applyEffect(bool on) {
    if (PostprocessingControl::instance) ((*PostprocessingControl::instance).*set)(on);
}

/// How a setting is felt; none: others ask for it when they need it.
const std::unordered_map<std::string_view, void (*)(bool)> applySetting = {
    {"aa", applyEffect<&PostprocessingControl::SetAAState>},
    {"ao", applyEffect<&PostprocessingControl::SetAOState>},
    {"dof", applyEffect<&PostprocessingControl::SetDofState>},
    {"reflections", PlanarRealtimeReflection::SetGameConfigReflections},
    {"vsync", screen::setVsync},
    {"fullscreen", applyFullscreen},
    {"chromatic", applyChromatic},
    {"rumble", applyRumble},
    {"dynamicjoystick", TouchControlConfig::SetDynamicJoystick},
    {"xinput", [](bool) { logInfo("Toggle xinput"); }},
    {"flashing", nullptr},
    {"flashingfx", nullptr},
    {"blood", nullptr},
};

void show(const Ref<SceneObject>& object, bool on) {
    if (object) object->setOn(on);
}

}  // namespace

// --- Life

void UIMenuOptions::onStart() {
    UIMenu::onStart();
    // The controls on the screen can be arranged only where they are seen.
    if (TitleScreen::instance || !input::hasTouchScreen()) leaveOut("RearrangeTouch");
    init();
    if (cursor) cursor->ForceHighlight(mainPage().entry());
}

void UIMenuOptions::init() {
    // Toggle and GetToggleState call this too, because an entry may ask for a state before the
    // menu has started. The flag is set before the work, not after it: SetFullscreen below calls
    // GetToggleState, which comes back here and must return at once.
    if (std::exchange(didInit, true)) return;
    updateIndex();
    // Ids without a function get their stored state as well, since entries ask for it. The dynamic
    // joystick is the one that TouchControlConfig keeps.
    for (const auto& [id, apply] : applySetting)
        toggleStates[std::string(id)] = id == "dynamicjoystick"
                                            ? TouchControlConfig::GetDynamicJoystick()
                                            : GameConfig::GetBool(id);
    const Ref<PostprocessingControl>& effects = PostprocessingControl::instance;
    if (!effects) return;
    effects->SetAAState(toggleStates["aa"]);
    effects->SetAOState(toggleStates["ao"]);
    effects->SetDofState(toggleStates["dof"]);
    // The argument isn't used; SetFullscreen reads the state from toggleStates, which has to be
    // filled by now.
    SetFullscreen(toggleStates["fullscreen"]);
}

// Takes the entry out of the controller page's grid, so that moving can't reach it, and hides its
// object. Entries of that grid must not be null.
void UIMenuOptions::leaveOut(std::string_view action) {
    std::erase_if(gridController, [&](const Ref<UIButton>& entry) {
        const UIAction* found = entry->object().get<UIAction>();
        if (!found || found->actionId != action) return false;
        entry->object().setOn(false);
        return true;
    });
}

void UIMenuOptions::onEnable() {
    UIMenu::onEnable();
    // The menu opens on the main page, whichever page was left. Each page keeps its own index, so
    // its last entry is found again.
    currentSubWindow = mainOptionsSubMenu;
    show(mainOptionsSubMenu, true);
    for (const auto& subPage : {graphicsSubMenu, accessSubMenu, controllerSubMenu})
        show(subPage, false);
    updateIndex();
}

void UIMenuOptions::onDisable() {
    UIMenu::onDisable();
    leaveMenuClosePrompts();
    closingMenuTitle = false;
}

void UIMenuOptions::onStep() {
    // During the fade nothing else is handled, not even the base menu's step. Without a fader the
    // return happens at once, and clearing the flag first makes sure that it is asked for once.
    if (returnToTitleFlag) {
        if (UIFader::instance && UIFader::instance->IsFading()) return;
        returnToTitleFlag = false;
        return GameSceneManager::ReturnToTitle();
    }
    UIMenu::onStep();

    // A time scale above 0 away from the title screen means that the game is running, and then
    // Back isn't meant for this menu.
    if (closingMenuTitle || (Clock::timeScale() > 0 && !TitleScreen::instance)) return;
    if (pressedBack()) backPressed();
}

void UIMenuOptions::backPressed() {
    // One press undoes one layer: first the prompt, then the page, and only then the menu itself.
    if (currentPrompt) return leaveMenuClosePrompts();
    if (backToMainOptions()) return;
    if (const auto& pause = UIMenuPauseController::instance) pause->UnPause();
    if (const auto& title = TitleScreen::instance) {
        title->GainFocus(true);
        SoundEngine::Event("MenuClose", &object());
        closingMenuTitle = true;
    }
    logInfo("BACK TO MAIN MENU");
}

// --- Settings that are on or off

void UIMenuOptions::Toggle(const std::string& id) {
    init();
    bool& state = toggleStates[id];
    logInfo("Toggle Option: ", id, " from toggleStates: ", state);
    state = !state;
    logInfo("Toggle Option : ", id, " now set to toggleStates: ", state);
    const auto apply = applySetting.find(id);
    // An id that isn't in the table, or has no function there, just keeps its new state. Writing
    // it to the configuration is left to the caller, as UIToggle::Action does.
    if (apply != applySetting.end() && apply->second) apply->second(state);
}

bool UIMenuOptions::GetToggleState(const std::string& id) {
    init();
    const auto found = toggleStates.find(id);
    // An id without a state counts as on.
    return found == toggleStates.end() || found->second;
}

// --- Pages

UIButton* UIMenuOptions::Page::entry() const {
    return index >= 0 && index < int(grid.size()) ? grid[std::size_t(index)].get() : nullptr;
}

UIMenuOptions::Page UIMenuOptions::page() {
    // An empty currentSubWindow must be sorted out first: it would compare equal to a page that
    // isn't set, and that page's grid would be used instead of the main one.
    if (currentSubWindow) {
        if (currentSubWindow == graphicsSubMenu)
            return {gridGraphics, ctxtGraphics, indexGraphics, oldIndexGraphics};
        if (currentSubWindow == accessSubMenu)
            return {gridAccess, ctxtAccess, indexAccess, oldIndexAccess};
        if (currentSubWindow == controllerSubMenu)
            return {gridController, ctxtController, indexControl, oldIndexControl};
    }
    return mainPage();
}

void UIMenuOptions::updateIndex() {
    const Page shown = page();
    logInfo("index: ", shown.index);
    // oldIndex starts at -1, so the first call dims nothing. Dimming comes before lighting because
    // both indices may name the same entry, which has to end up lit.
    if (shown.oldIndex >= 0 && shown.oldIndex < int(shown.grid.size()))
        shown.grid[std::size_t(shown.oldIndex)]->DeHighlight();
    if (UIButton* entry = shown.entry()) entry->Highlight();
    shown.oldIndex = shown.index;
    // Help texts belong to entries by position. If a page has fewer texts than entries, the text
    // shown before stays.
    if (shown.index < int(shown.ctxt.size()))
        populateContextData(shown.ctxt[std::size_t(shown.index)]);
}

void UIMenuOptions::openSubPage(const Ref<SceneObject>& subPage, const char* line) {
    constexpr float cursorHideTime = 0.03f;  // it doesn't fly across the change
    logInfo(line);
    if (!subPage) return;
    for (const Ref<UIButton>& entry : grid) entry->DeHighlight();
    show(mainOptionsSubMenu, false);
    subPage->setOn(true);
    // Before this line page() gives the main page, after it the new one, so the loop and the two
    // updates below depend on it.
    currentSubWindow = subPage;
    // The last visit left an entry lit; updateIndex lights the remembered one again.
    for (const Ref<UIButton>& entry : page().grid) entry->DeHighlight();
    updateIndex();
    UpdateCursor();
    if (cursor) cursor->Hide(cursorHideTime);
    SoundEngine::Event("MenuConfirm", &object());
}

void UIMenuOptions::GraphicsOptions() {
    openSubPage(graphicsSubMenu, "Graphics Options menu selected");
}
void UIMenuOptions::AccessOptions() {
    openSubPage(accessSubMenu, "Accessibility Options menu selected");
}
void UIMenuOptions::ControllerOptions() {
    openSubPage(controllerSubMenu, "Controller Options menu selected");
}

bool UIMenuOptions::backToMainOptions() {
    // On the main page there is nothing to go back to, and false tells backPressed to close the
    // menu.
    if (!currentSubWindow || currentSubWindow == mainOptionsSubMenu) return false;
    currentSubWindow->setOn(false);
    show(mainOptionsSubMenu, true);
    currentSubWindow = mainOptionsSubMenu;
    updateIndex();
    UpdateCursor();
    SoundEngine::Event("SubMenuClose", &object());
    return true;
}

// --- Moving and choosing

void UIMenuOptions::move(int distance) {
    const Page shown = page();
    const int count = int(shown.grid.size());
    // With an empty grid the wrap below could set the index to -1.
    if (!canMove || count == 0) return;
    const int wanted = shown.index + distance;
    // Past an end the choice lands on the first or last entry, without keeping the column. With 7
    // entries and a columnCount of 2, down from 6 gives 8 and leads to 0, and up from 0 gives -2
    // and leads to 6.
    shown.index = wanted < 0 ? count - 1 : wanted >= count ? 0 : wanted;
    updateIndex();
    SoundEngine::Event("MenuNavigation", &object());
}

void UIMenuOptions::onLeftEvent() {
    UIButton* entry = page().entry();
    if (canMove && entry) entry->Left();
}

void UIMenuOptions::onRightEvent() {
    UIButton* entry = page().entry();
    if (canMove && entry) entry->Right();
}

void UIMenuOptions::onClickEvent() {
    UIButton* entry = page().entry();
    if (canMove && entry) entry->Action();
}

void UIMenuOptions::GotClicked(UIButton& clicked) {
    if (!canMove) return;
    select(clicked);
    // A click always moves the highlight, but entries without canClickAction do nothing more.
    if (clicked.canClickAction) clicked.Action();
}

void UIMenuOptions::GotPointedAt(UIButton& entry) {
    if (canMove) select(entry);
}

void UIMenuOptions::select(const UIButton& entry) {
    const Page shown = page();
    const auto found = std::find(shown.grid.begin(), shown.grid.end(), &entry);
    // Entries of another page aren't found and change nothing, and the one already chosen isn't
    // lit anew.
    if (found == shown.grid.end() || shown.entry() == &entry) return;
    shown.index = int(found - shown.grid.begin());
    updateIndex();
}

void UIMenuOptions::UpdateCursor() {
    UIButton* entry = page().entry();
    if (cursor && entry) cursor->Highlight(entry);
}

// --- Resolution

void UIMenuOptions::SetResolution(int x, int y, int xOld, int yOld, int newRefreshRate,
                                  int prevRefreshRate) {
    logInfo("SET RESOLUTION: ", x, " x ", y, " newRefreshRate: ", newRefreshRate);
    // Has to be read before the change, since ClosePrompt_Resolution gives the window this size
    // again.
    oldWindow = screen::shownSize();
    doSetResolution(x, y, newRefreshRate);
    oldResX = xOld;
    oldResY = yOld;
    oldRefresh = prevRefreshRate;
}

void UIMenuOptions::doSetResolution(int x, int y, int refresh) {
    // Also stops the zeros that oldResX, oldResY and oldRefresh start with from reaching the
    // screen.
    if (refresh <= 1 || x <= 1 || y <= 1) return logInfo("TRIED TO SET 0 RESOLUTION");
    screen::setResolution(x, y, GetToggleState("fullscreen"), refresh);
    screen::setWindowSize(x, y);
    // Stored right away, not when the prompt is answered; a No stores the old values over it.
    GameConfig::SetResolution({x, y, refresh});
}

void UIMenuOptions::SetFullscreen(bool) { applyFullscreen(GetToggleState("fullscreen")); }

// --- Prompts

void UIMenuOptions::openPrompt(UIPrompt* prompt) {
    if (!prompt) return;
    currentPrompt = prompt;
    prompt->GainFocus(true);
    canMove = false;
}

bool UIMenuOptions::closePrompt(UIPrompt* prompt) {
    // Only the prompt that is open can be closed. A second answer therefore does nothing, and
    // leaveMenuClosePrompts can simply try all three.
    if (!prompt || currentPrompt != prompt) return false;
    currentPrompt = nullptr;
    prompt->LoseFocus(true);
    canMove = true;
    button = true;  // the press that answered does nothing else
    return true;
}

void UIMenuOptions::OpenPrompt_Resolution() { openPrompt(promptResolution.get()); }

void UIMenuOptions::ExitSession() {
    logInfo("Back to title");
    OpenPrompt_ExitToMenu();
}

void UIMenuOptions::ExitGame() {
    logInfo("Exit Game");
    OpenPrompt_ExitGame();
}

void UIMenuOptions::Close(const std::string& id, bool yes) {
    if (id == "exit_to_title") ClosePrompt_ExitToMenu(yes);
    if (id == "exit_game") ClosePrompt_ExitGame(yes);
    if (id == "resolution") ClosePrompt_Resolution(yes);
}

void UIMenuOptions::ClosePrompt_ExitToMenu(bool yes) {
    constexpr float fadeTime = 0.5f;
    if (!closePrompt(promptExitToMenu.get())) return;
    logInfo("CLOSE EXIT TO TITLE PROMPT: ", yes);
    // A menu that already closes is gone before the picture has faded.
    const auto& pause = UIMenuPauseController::instance;
    if (!yes || (pause && !pause->IsPaused())) return;
    SoundEngine::Event("SceneExit", &object());
    returnToTitleFlag = true;
    // closePrompt has just allowed moving again, but nothing may be chosen while the picture
    // fades. onStep does the rest once the fade is over.
    canMove = false;
    if (UIFader::instance) UIFader::instance->FadeOut(fadeTime);
}

void UIMenuOptions::ClosePrompt_ExitGame(bool yes) {
    if (!closePrompt(promptExitGame.get())) return;
    logInfo("CLOSE EXIT GAME PROMPT: ", yes);
    if (!yes) return;
    SoundEngine::Event("SceneExit", &object());
    // Saving has to come before quitting.
    GameSave::SaveGameState();
    Application::quit();
}

void UIMenuOptions::ClosePrompt_Resolution(bool yes) {
    if (!closePrompt(promptResolution.get())) return;
    logInfo("CLOSE RESOLUTION PROMPT: ", yes);
    if (yes) return;
    doSetResolution(oldResX, oldResY, oldRefresh);
    // doSetResolution gives the window the full size of the resolution. If a window of 1600 x 900
    // was shown at 1920 x 1080, it would now be 1920 x 1080, so its own size is set once more.
    screen::setWindowSize(oldWindow.width, oldWindow.height);
    // The selectors still point at the refused resolution and have to read the stored one again.
    for (UIResolutionSelect* entry : object().getAllInChildren<UIResolutionSelect>())
        entry->findPresent();
}

void UIMenuOptions::leaveMenuClosePrompts() {
    // Remembered because closePrompt empties currentPrompt, while ForceClosed still needs the
    // prompt afterwards.
    const Ref<UIPrompt> open = currentPrompt;
    ClosePrompt_Resolution(false);
    ClosePrompt_ExitToMenu(false);
    ClosePrompt_ExitGame(false);
    if (open) open->ForceClosed();
}

void UIMenuOptions::RearrangeTouch() {
    if (const auto& pause = UIMenuPauseController::instance) pause->UnPause();
    SoundEngine::Event("MenuConfirm", &object());
    if (TouchControlEditor::instance) TouchControlEditor::instance->StartEditMode();
}
