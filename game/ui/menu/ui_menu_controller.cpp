/*
 * Keeps one page of a list open and highlights the tab with the same index. Page turns and tabs
 * both set menuIndex and end in selectMenu, which closes the pages before it opens the chosen one.
 * On the title the list is first cut down to the options page.
 */
#include "game/ui/menu/ui_menu_controller.h"

#include "engine/core/living.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/ui/menu/ui_button.h"
#include "game/ui/menu/ui_transition.h"
#include "game/ui/options/ui_menu_options.h"
#include "game/ui/title/title_screen.h"

COMPONENT(UIMenuController, UIObject,
          FIELDS(menus, tabs, menuChangePageSound, titleScreenMenu, consoleOptionsMenu, tabsObject))

void UIMenuController::onStart() {
    // Has to come before selectMenu(0), so that index 0 already means the options page.
    if (titleScreenMenu) arrangeForTitle();
    UIObject::onStart();
    gainFocus();
    selectMenu(0);
}

void UIMenuController::onDisable() { logInfo("Menu disabled"); }

void UIMenuController::gainFocus() {
    UIObject::gainFocus();
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_PauseMenu(*this);
}

void UIMenuController::selectMenu(int index) {
    for (UIObject& menu : living(menus)) menu.LoseFocus(true);
    // A negative index turns into a huge number here and fails both range checks, so nothing
    // opens. A page beyond the last tab opens with no tab highlighted.
    const auto chosen = std::size_t(index);
    if (chosen < menus.size() && menus[chosen]) menus[chosen]->GainFocus(true);
    for (UITab& tab : living(tabs)) tab.DeHighlight();
    if (chosen < tabs.size() && tabs[chosen]) tabs[chosen]->Highlight();
    logInfo("SELECT MENU: ", index);
}

void UIMenuController::turnPage(int direction, const char* line) {
    logInfo(line);
    const int count = int(menus.size());
    if (count == 0) return;
    const int before = menuIndex;
    // Adding count keeps the sum from going negative: with 3 pages, left from 0 gives (0 - 1 + 3)
    // % 3 = 2, and right from 2 gives 6 % 3 = 0.
    menuIndex = (menuIndex + direction + count) % count;
    selectMenu(menuIndex);
    // With a single page the index comes back to itself, and no sound is played.
    if (menuIndex != before) SoundEngine::Event(menuChangePageSound, &object());
}

void UIMenuController::SetTab(UITab& tab) {
    SoundEngine::Event(menuChangePageSound, &object());
    const auto found = std::find(tabs.begin(), tabs.end(), &tab);
    if (found == tabs.end()) return;
    menuIndex = int(found - tabs.begin());
    selectMenu(menuIndex);
}

void UIMenuController::ResetTabs() {
    menuIndex = 0;
    if (tabs.empty() || !tabs.front()) return selectMenu(0);
    // The tab has no sound name while selectMenu highlights it, and gets it back afterwards.
    const SoundName sound = std::exchange(tabs.front()->highlightSound, {});
    selectMenu(0);
    tabs.front()->highlightSound = sound;
}

/// The title has one page of options in place of the pause menu's pages and tabs.
void UIMenuController::arrangeForTitle() {
    uiTransMover = object().get<UITransition_Mover>();
    if (menus.size() > 1 && menus[1]) menus[1]->object().destroy();
    menus = {consoleOptionsMenu};
    if (uiTransMover && consoleOptionsMenu) uiTransMover->MoveOnly(consoleOptionsMenu->object());
    for (std::size_t i = 0; i < tabs.size() && i < 2; ++i)
        if (tabs[i]) tabs[i]->object().destroy();
    // Emptied so that selectMenu has no destroyed tabs left to highlight.
    tabs.clear();
    if (tabsObject) tabsObject->destroy();
    if (consoleOptionsMenu)
        titleScreenMenu->optionsMenu = consoleOptionsMenu->object().get<UIMenuOptions>();
}
