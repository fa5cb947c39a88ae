#include "game/ui/title/title_screen.h"

#include "engine/app/application.h"
#include "engine/render/screen.h"
#include "game/actors/game_tools.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/places/door_trigger.h"
#include "game/places/game_scene_manager.h"
#include "game/places/level_spawn.h"
#include "game/platform/sdk/halvane_sdk.h"
#include "game/rooms/light_night.h"
#include "game/ui/menu/ui_button.h"
#include "game/ui/menu/ui_menu_controller.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/ui/menu/ui_selection_cursor.h"
#include "game/ui/options/ui_menu_key_bindings.h"
#include "game/ui/options/ui_menu_options.h"
#include "game/ui/title/save_menu.h"

using Halvane::HalvaneSdk;

COMPONENT(TitleScreen, UIMenu,
          FIELDS(actions, index, saveMenu, optionsMenu, keybindMenu, optionsPanel, backButton,
                 promptExitGame)
              CALLS(ForceMenuBack, forceIndex, OpenPrompt_ExitGame, controllerDebugLogging))

namespace {
enum Entry { start, options, exitGame };
}

// --- Arriving

void TitleScreen::onCreate() {
    instance = this;
    UIMenu::onCreate();
}

void TitleScreen::onStart() {
    UIMenu::onStart();
    need(*this, backButton, optionsMenu, optionsPanel, saveMenu);
    GainFocus(true);
    ClearRun();
    for (const Ref<UIAction>& action : actions) action->DeHighlight();
    highlight(index);

    if (scenes::isOpen("_GAMEMANAGER")) return;
    scenes::load("_GAMEMANAGER", LoadMode::additive);
    screen::confinePointer(true);
    HalvaneSdk::ShowHalvaneAccessButton();
}

void TitleScreen::ClearRun() {
    GameTools::SetGameTimeScale(1);
    GameSave::currentSave.reset();
    LightNight::Reset();
    Arrival::next = {};
    RespawnDoor::ForgetRun();
    DoorTrigger::spawnedAtDoor = false;
    PlayerGlobal::ResetStaticVars();
}

void TitleScreen::onEnable() {  // instead of UIMenu's: it shows nothing in 3D
    GameSceneManager::IsChangingProfile = false;
    backButton->setOn(false);
    HalvaneSdk::ShowHalvaneAccessButton();
}

void TitleScreen::onDisable() {  // instead of UIMenu's
    backButton->setOn(true);
    if (GameSceneManager::IsChangingProfile) {
        logInfo(
            "[BRQX] [Halvane] Do not hide Halvane access button when reloading due to profile "
            "change");
    } else {
        logInfo("[BRQX] [Halvane] Hiding Halvane access button");
        HalvaneSdk::HideHalvaneAccessButton();
    }
}

// --- Choosing

void TitleScreen::highlight(int i) {
    if (i >= 0 && i < int(actions.size())) actions[std::size_t(i)]->Highlight();
}

int TitleScreen::positionOf(const UIButton* entry) const {
    for (int i = 0; i < int(actions.size()); ++i)
        if (actions[std::size_t(i)].get() == entry) return i;
    return -1;
}

void TitleScreen::forceIndex(int i) {
    if (index >= 0 && index < int(actions.size())) actions[std::size_t(index)]->DeHighlight();
    index = i;
    highlight(index);
}

void TitleScreen::move(int direction) {
    const int count = int(actions.size());
    if (count == 0) return;
    forceIndex((index + direction + count) % count);
    SoundEngine::Event("MenuNavigation", &object());
}

void TitleScreen::onClickEvent() {
    if (index >= 0 && index < int(actions.size())) actions[std::size_t(index)]->Clicked();
}

void TitleScreen::GotClicked(UIButton& clicked) {
    if (!hasControl) return;  // it is sliding away
    logInfo("GotClicked: ", clicked.object().name);
    postTransitionButton = &clicked;
    LoseFocus(true);
    if (const int chosen = positionOf(&clicked); chosen >= 0) forceIndex(chosen);
    if (cursor) {
        cursor->Highlight(&clicked);
        cursor->OptionSelected();
    }
    SoundEngine::Event("MenuConfirm", &object());
}

void TitleScreen::GotPointedAt(UIButton& entry) {
    const int wanted = positionOf(&entry);
    if (hasControl && wanted >= 0) forceIndex(wanted);
}

void TitleScreen::UpdateCursor() {
    if (cursor && hasControl && index < int(actions.size()) && actions[std::size_t(index)])
        cursor->Highlight(actions[std::size_t(index)].get());
}

/// The menu has slid away: now the chosen entry acts.
void TitleScreen::FinishedTransition() {
    switch (positionOf(postTransitionButton.get())) {
        case start: return StartGame();
        case options: return OpenOptions();
        case exitGame: return ExitGame();
        default: return;
    }
}

void TitleScreen::StartGame() {
    forceIndex(start);
    saveMenu->GainFocus(true);
}

void TitleScreen::OpenOptions() {
    forceIndex(options);
    optionsPanel->GainFocus(true);
    optionsPanel->ResetTabs();
    if (keybindMenu) keybindMenu->LoseFocus(true);
    optionsMenu->GainFocus(true);
}

void TitleScreen::ExitGame() {
    forceIndex(exitGame);
    SoundEngine::Event("SceneExit", &object());
    Application::quit();
}

void TitleScreen::gainFocus() {
    UIMenu::gainFocus();
    if (cursor) cursor->OptionDeSelected();
    optionsPanel->LoseFocus(true);
    if (keybindMenu) keybindMenu->LoseFocus(false);
    optionsMenu->LoseFocus(false);
    saveMenu->LoseFocus(true);
}

// --- The way back

void TitleScreen::onStep() {
    UIMenu::onStep();
    if (pressedBack()) ClosePrompt_ExitGame(false);
}

void TitleScreen::OpenPrompt_ExitGame() {
    currentPrompt = promptExitGame;
    if (promptExitGame) promptExitGame->GainFocus(true);
}

void TitleScreen::Close(const std::string& id, bool yes) {
    if (id == "exit_game") ClosePrompt_ExitGame(yes);
}

void TitleScreen::ClosePrompt_ExitGame(bool yes) {
    if (!promptExitGame || currentPrompt != promptExitGame) return;
    currentPrompt = nullptr;
    button = true;  // the press that answered does nothing else
    GainFocus(false);
    promptExitGame->LoseFocus(true);
    logInfo("CLOSE EXIT GAME PROMPT: ", yes);
    if (!yes) return;
    logInfo("EXIT HERE");
    Application::quit();
}

void TitleScreen::controllerDebugLogging() {
    if (Buttons::instance) Buttons::instance->DebugLogging();
}
