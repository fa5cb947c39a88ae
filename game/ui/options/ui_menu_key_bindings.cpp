/*
 * Two kinds of menu hand control to each other here: an outer one that picks keyboard or gamepad,
 * and a list of bindings for each device. Focus passes down in GotClicked and comes back in
 * backPressed, once the list's BackPressed reports that it has closed. Whether a press is being
 * waited for is kept in Buttons, and both menus ask there before they act on input. Within a list
 * the position x, y leads: updateSelected derives selected and resetHighlighted from it and moves
 * the highlight.
 */
#include "game/ui/options/ui_menu_key_bindings.h"

#include "engine/core/living.h"
#include "engine/data/preferences.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/ui/hud/button_prompt.h"
#include "game/ui/hud/loc_text_mesh.h"
#include "game/ui/menu/context_sensitive_menu.h"
#include "game/ui/menu/game_text.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/ui/menu/ui_selection_cursor.h"
#include "game/ui/options/ui_item_keybind.h"
#include "game/ui/pause/ui_menu_pause_controller.h"
#include "game/ui/title/title_screen.h"

COMPONENT(UIMenuKeyBindings, UIMenu,
          FIELDS(firstMenu, menu1Cursor, keyboardMenuOption, gamepadMenuOption, keyboardSubMenu,
                 gamepadSubMenu, enterSubMenu))
COMPONENT(UIMenu_KeybindSubMenu, UIMenu,
          FIELDS(column1, column2, useTwoColumns, resetButton, ctxtBind, ctxtBindActive, x, y,
                 resetPrompt))

// --- The choice of a device

void UIMenuKeyBindings::onStart() {
    UIMenu::onStart();
    need(*this, firstMenu, menu1Cursor);
    select(keyboardMenuOption.get());
    menu1Cursor->ForceHighlight(selectedMenuOption.get());
}

void UIMenuKeyBindings::onEnable() {
    UIMenu::onEnable();
    // Focus is taken from both lists before the choice shows, because openList goes by which list
    // has control.
    for (const auto& list : {keyboardSubMenu, gamepadSubMenu})
        if (list) list->LoseFocus(true);
    showChoice();
}

void UIMenuKeyBindings::onDisable() {
    UIMenu::onDisable();
    // Left set, this flag would make onStep ignore Back the next time the menu is shown.
    closingMenuTitle = false;
}

void UIMenuKeyBindings::showChoice() {
    // Moving, clicking and pointing at the two options do nothing while this is set, so it has to
    // be cleared for the choice to work again.
    enterSubMenu = false;
    firstMenu->setOn(true);
    populateContextData(ctxtChooseMenu);
}

void UIMenuKeyBindings::select(UIAction* option) {
    // Dimming comes first, so that selecting the same option again leaves it lit.
    if (selectedMenuOption) selectedMenuOption->DeHighlight();
    selectedMenuOption = option;
    if (option) option->Highlight();
}

void UIMenuKeyBindings::chooseOther() {
    if (enterSubMenu) return;
    const bool onKeyboard = selectedMenuOption == keyboardMenuOption;
    select((onKeyboard ? gamepadMenuOption : keyboardMenuOption).get());
    SoundEngine::Event("MenuNavigation", &object());
}

void UIMenuKeyBindings::onClickEvent() {
    if (!enterSubMenu && selectedMenuOption) GotClicked(*selectedMenuOption);
}

void UIMenuKeyBindings::GotClicked(UIButton& clicked) {
    const bool isKeyboard = keyboardMenuOption.get() == &clicked;
    if (enterSubMenu || (!isKeyboard && gamepadMenuOption.get() != &clicked)) return;
    const auto& list = isKeyboard ? keyboardSubMenu : gamepadSubMenu;
    // A missing list is noticed before anything changes, so the choice stays on the screen.
    if (!list) return;
    logInfo(isKeyboard ? "Keyboard" : "gamepad");
    select((isKeyboard ? keyboardMenuOption : gamepadMenuOption).get());
    firstMenu->setOn(false);
    enterSubMenu = true;
    list->GainFocus(true);
    SoundEngine::Event("MenuConfirm", &object());
}

void UIMenuKeyBindings::GotPointedAt(UIButton& entry) {
    if (enterSubMenu) return;
    for (const auto& option : {keyboardMenuOption, gamepadMenuOption})
        if (option.get() == &entry) select(option.get());
}

void UIMenuKeyBindings::UpdateCursor() {
    if (selectedMenuOption) menu1Cursor->Highlight(selectedMenuOption.get());
}

// --- The way back

void UIMenuKeyBindings::onStep() {
    UIMenu::onStep();
    // Once the title has the focus, Back is no longer handled here until the menu is disabled.
    if (closingMenuTitle) return;
    UIMenu_KeybindSubMenu* list = openList();
    // Neither a finger nor a pad has an Escape; a pad can't press the key that is waited for, either.
    const bool padWantsBack = list == keyboardSubMenu && Buttons::Held("MenuBack") &&
                              Buttons::GetDeviceClass() == int(DeviceClass::controller);
    // Calling off a wait uses up this step: without the return, the same press could also close
    // the list. The pad's Back counts for the keyboard list alone, since in the gamepad list a
    // press on the pad may be the awaited answer.
    if (list && Buttons::IsListeningForBind() && (takeTouchedBack() || padWantsBack))
        return list->KeepBinding();
    // The press that has just ended a wait mustn't count as Back as well.
    if (pressedBack() && !Buttons::WasListeningForBind()) backPressed();
}

// This goes by focus and not by enterSubMenu, so it can be null while enterSubMenu is set;
// backPressed then does nothing.
UIMenu_KeybindSubMenu* UIMenuKeyBindings::openList() const {
    for (const auto& list : {keyboardSubMenu, gamepadSubMenu})
        if (list && list->HasControl()) return list.get();
    return nullptr;
}

void UIMenuKeyBindings::backPressed() {
    if (enterSubMenu) {
        UIMenu_KeybindSubMenu* list = openList();
        // False means that only the question about the defaults was closed. The list stays open,
        // and it takes another press to get back to the choice.
        if (!list || !list->BackPressed()) return;
        SoundEngine::Event("SubMenuClose", &object());
        return showChoice();
    }
    if (const auto& pause = UIMenuPauseController::instance) pause->UnPause();
    if (!TitleScreen::instance) return;
    closingMenuTitle = true;
    TitleScreen::instance->GainFocus(true);
    SoundEngine::Event("MenuClose", &object());
}

// --- The list of one device

void UIMenu_KeybindSubMenu::onStart() {
    UIMenu::onStart();
    need(*this, resetButton, resetPrompt);
    for (const auto* column : {&column1, &column2})
        for (UIItemKeybind& entry : living(*column)) entry.DeHighlight();
    selected = entryAt(0, 0);
    if (selected) selected->Highlight();
    Refresh();
}

/// However the list was left: the next key is for the menus again, and its question is gone.
void UIMenu_KeybindSubMenu::onDisable() {
    UIMenu::onDisable();
    // The member is emptied before the prompt is closed, so a Close that comes in meanwhile finds
    // no question and does nothing.
    if (const Ref<UIPrompt> open = std::exchange(currentPrompt, nullptr)) open->ForceClosed();
    if (Buttons::instance) Buttons::instance->StopListening();
}

void UIMenu_KeybindSubMenu::gainFocus() {
    UIMenu::gainFocus();
    Refresh();
}

void UIMenu_KeybindSubMenu::loseFocus() {
    UIMenu::loseFocus();
    if (const Ref<UIPrompt> open = std::exchange(currentPrompt, nullptr)) open->ForceClosed();
}

void UIMenu_KeybindSubMenu::Refresh() {
    for (const auto* column : {&column1, &column2})
        for (UIItemKeybind& entry : living(*column)) entry.Refresh();
    showHelp();
    // This runs at the start and at each gain of focus too, so the bindings are also written when
    // nothing has changed.
    if (Buttons::IsInitialised()) Buttons::instance->SaveBindings();
    if (contextData) contextData->Refresh();
    for (GameText* text : world().all<GameText>()) text->Refresh();
    // Also what the level says once the player is there.
    for (LocTextMesh* text : world().all<LocTextMesh>(true)) text->Refresh();
    for (ButtonPrompt* prompt : world().all<ButtonPrompt>(true)) prompt->Refresh();
}

void UIMenu_KeybindSubMenu::onStep() {
    UIMenu::onStep();
    if (!Buttons::IsListeningForBind() || !Buttons::Held("Esc")) return;
    logInfo("ESC");
    KeepBinding();
}

// Nothing is assigned, so the old binding stands. Both callers make sure that a wait is on first;
// Buttons::instance is used here without a check.
void UIMenu_KeybindSubMenu::KeepBinding() {
    Buttons::instance->StopListening();
    if (selected) selected->Refresh();
    SoundEngine::Event("SubMenuClose", &object());
    showHelp();
}

void UIMenu_KeybindSubMenu::showHelp() {
    // On the reset button selected is null, and the plain help shows.
    SetContext(selected && selected->IsShared() ? ctxtShared : ctxtBind);
}

// Looks for the entry's actualBind among the bindings that the actions of the other entries hold,
// in both columns. If two actions are on the same key, each of their entries is shared. The entry
// itself is skipped, or it would match its own binding; gaps and entries whose bindId has no
// button don't count.
bool UIMenu_KeybindSubMenu::IsShared(const UIItemKeybind& one) const {
    if (!Buttons::instance) return false;
    const auto hasIt = [&](const Ref<UIItemKeybind>& other) {
        const Buttons::Button* button =
            other && other != &one ? Buttons::instance->FindButton(other->bindId) : nullptr;
        if (!button) return false;
        const auto& bindings = button->action->bindings();
        return std::find(bindings.begin(), bindings.end(), one.actualBind) != bindings.end();
    };
    return std::any_of(column1.begin(), column1.end(), hasIt) ||
           std::any_of(column2.begin(), column2.end(), hasIt);
}

// --- Moving and choosing

UIItemKeybind* UIMenu_KeybindSubMenu::entryAt(int column, int row) const {
    const auto& entries = column == 0 ? column1 : column2;
    return row >= 0 && row < int(entries.size()) ? entries[std::size_t(row)].get() : nullptr;
}

void UIMenu_KeybindSubMenu::move(int columns, int rows) {
    if (currentPrompt || (columns && !useTwoColumns)) return;
    // loopXY returns to this position when the new one turns out to be a gap.
    oldX = x;
    oldY = y;
    x += columns;
    y += rows;
    updateSelected();
}

bool UIMenu_KeybindSubMenu::loopXY() {
    x = !useTwoColumns ? 0 : x > 1 ? 0 : x < 0 ? 1 : x;
    // One row more than the entries is allowed, for the reset button. With 5 entries, y runs from
    // 0 to 5: up from 0 gives -1 and becomes 5, down from 5 gives 6 and becomes 0.
    y = y > rows() ? 0 : y < 0 ? rows() : y;
    // The reset row can be reached from either column. Elsewhere a gap undoes the step; it isn't
    // skipped.
    if (y == rows() || entryAt(x, y)) return true;
    x = oldX;
    y = oldY;
    return false;
}

void UIMenu_KeybindSubMenu::updateSelected() {
    if (loopXY()) SoundEngine::Event("MenuNavigation", &object());
    if (selected) selected->DeHighlight();
    resetButton->DeHighlight();
    selected = entryAt(x, y);
    // After a successful loopXY, having no entry means the reset row.
    resetHighlighted = !selected;
    if (selected)
        selected->Highlight();
    else
        resetButton->Highlight();
    showHelp();
}

void UIMenu_KeybindSubMenu::onClickEvent() {
    if (currentPrompt) return;
    if (selected) return selected->StartRebinding();
    // From here on currentPrompt blocks moving, clicking and pointing in the list, until
    // closePrompt empties it.
    currentPrompt = resetPrompt;
    resetPrompt->ForceSelectNo();
    resetPrompt->GainFocus(true);
}

void UIMenu_KeybindSubMenu::GotClicked(UIButton& clicked) {
    // While a press is awaited, a click may itself be the new binding, so it mustn't choose an
    // entry.
    if (Buttons::IsListeningForBind() || currentPrompt) return;
    logInfo("Click: ", clicked.object().name);
    select(clicked);
    onClickEvent();
}

void UIMenu_KeybindSubMenu::GotPointedAt(UIButton& entry) {
    if (Buttons::IsListeningForBind() || currentPrompt) return;
    const UIButton* chosen = resetHighlighted ? resetButton.get() : selected.get();
    if (chosen != &entry) select(entry);
}

// Only finds the position; updateSelected does the rest. A button that isn't in the list leaves x
// and y as they are.
void UIMenu_KeybindSubMenu::select(const UIButton& entry) {
    if (resetButton == &entry) {
        x = 0;
        y = rows();
    }
    for (const int column : {0, 1})
        for (int row = 0; row < rows(); ++row)
            if (entryAt(column, row) == &entry) {
                x = column;
                y = row;
            }
    updateSelected();
}

// --- Back to the defaults

bool UIMenu_KeybindSubMenu::BackPressed() {
    if (currentPrompt) {
        closePrompt();
        return false;
    }
    LoseFocus(true);
    return true;
}

void UIMenu_KeybindSubMenu::closePrompt() {
    if (const Ref<UIPrompt> open = std::exchange(currentPrompt, nullptr)) open->LoseFocus(true);
}

void UIMenu_KeybindSubMenu::Close(const std::string&, bool yes) {
    if (!currentPrompt) return;  // a second click as the question goes
    if (yes && Buttons::instance) {
        Buttons::ResetBinds();
        // The swapped sticks are a preference apart from the bindings, so both the stored value
        // and the one in use are put back. Refresh comes last, as it shows and saves the result.
        preferences::set("SwapSticks", 0);
        Buttons::instance->SwapSticks(false, false);
        Refresh();
    }
    closePrompt();
}
