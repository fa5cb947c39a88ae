/*
 * Gives a menu page its way back and keeps its texts in the current language. Each step checks the
 * language first, then runs the key handling of UIObject, then lets the page move its cursor.
 * pressedBack joins keys, pad and the two touch flags into one press.
 */
#include "game/ui/menu/ui_menu.h"

#include "engine/ui/text.h"
#include "game/core/dialogue_manager.h"
#include "game/input_camera/buttons.h"
#include "game/ui/menu/context_sensitive_menu.h"
#include "game/ui/menu/ui_3d.h"
#include "game/ui/menu/ui_selection_cursor.h"
#include "game/ui/pause/ui_menu_pause_controller.h"
#include "game/ui/title/title_screen.h"

COMPONENT(UIMenu, UIObject, FIELDS(contextData, showUI3D, cursor))

void UIMenu::onCreate() { UpdateCursor(); }

void UIMenu::onEnable() {  // instead of UIObject's: who gives it the focus opens it
    if (showUI3D) Ui3D::Show(true);
}

void UIMenu::onDisable() {
    if (showUI3D) Ui3D::Show(false);
}

void UIMenu::onStart() {
    UIObject::onStart();
    checkLanguage();
}

void UIMenu::onStep() {
    checkLanguage();
    UIObject::onStep();
    UpdateCursor();
}

/// Who aimed while he opened it still holds that button.
void UIMenu::gainFocus() {
    UIObject::gainFocus();
    // Starting from the real state of the button keeps a press that is still held from closing the
    // page again.
    button = Buttons::Held("MenuBack");
}

bool UIMenu::pressedBack() {
    // In play, Escape belongs to the pause menu.
    const bool pressed = takeTouchedBack() || Buttons::Held("MenuBack") ||
                         (TitleScreen::instance && Buttons::Held("Esc"));
    // The exchange stores the new state on each call, so a press held over three calls gives true,
    // false, false.
    return !std::exchange(button, pressed) && pressed;
}

bool UIMenu::takeTouchedBack() {
    const Ref<TitleScreen>& title = TitleScreen::instance;
    const Ref<UIMenuPauseController>& pause = UIMenuPauseController::instance;
    // Reading a flag also clears it. Both are read before the "or", since a short circuit would
    // leave the second one set for a later call.
    const bool onTitle = title && std::exchange(title->forceMenuBack, false);
    const bool inPause = pause && std::exchange(pause->forceMenuBack, false);
    return onTitle || inPause;
}

void UIMenu::checkLanguage() {
    const int language = int(DialogueManager::GetCurrentLanguage());
    if (language == currentLanguage) return;
    if (itemInfoTextArea) itemInfoTextArea->font = DialogueManager::GetCurrentFont();
    if (itemNameTextArea) itemNameTextArea->font = DialogueManager::GetCurrentBossFont();
    currentLanguage = language;
    if (!lastContextIdUsed.empty()) populateContextData(lastContextIdUsed);
}

void UIMenu::populateContextData(const std::string& id) {
    if (!contextData) return;
    // Kept even if the lookup fails, so a change of language tries this id again.
    lastContextIdUsed = id;
    const std::vector<std::string>* lines = DialogueManager::GetLines(id);
    if (!lines || lines->empty()) return logInfo("Error: ", id);
    std::string whole;
    for (const std::string& line : *lines) whole += line;
    contextData->UpdateText(whole);
}
