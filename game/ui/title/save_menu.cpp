#include "game/ui/title/save_menu.h"

#include "engine/core/living.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/ui/menu/ui_button.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/ui/menu/ui_selection_cursor.h"
#include "game/ui/menu/ui_transition.h"
#include "game/ui/title/save_slot.h"
#include "game/ui/title/title_screen.h"

COMPONENT(SaveMenu, UIMenu,
          FIELDS(slots, index, subMenu, subMenuTrans, selectedOptions, promptDeleteGame))

namespace {
enum Option { start, erase };
}

void SaveMenu::onStart() {
    UIMenu::onStart();
    need(*this, promptDeleteGame, subMenuTrans);
    GainFocus(true);
    thisTransition = object().get<UITransition>();
    for (const Ref<UIButton>& slot : slots) saveSlots.push_back(slot->object().get<SaveSlot>());
    index = lastPlayed();
    if (index < int(slots.size())) slots[std::size_t(index)]->Highlight();
    if (cursor && optionIndex < int(selectedOptions.size())) {
        cursor->object().setOn(false);
        cursor->Highlight(selectedOptions[std::size_t(optionIndex)].get());
    }
    showSelection();
}

/// Who comes back finds his journey marked. The slots themselves haven't read their records yet.
int SaveMenu::lastPlayed() const {
    int last = index;
    std::string latest;
    for (int i = 0; i < int(saveSlots.size()); ++i) {
        const SaveSlot* slot = saveSlots[std::size_t(i)].get();
        std::string saved = slot ? GameSave(slot->saveId).LastSaved() : "";
        if (saved <= latest) continue;
        latest = std::move(saved);
        last = i;
    }
    return last;
}

SaveSlot* SaveMenu::chosenSlot() const {
    return index >= 0 && index < int(saveSlots.size()) ? saveSlots[std::size_t(index)].get()
                                                       : nullptr;
}

/// An empty slot has nothing to erase.
int SaveMenu::optionCount() const {
    const SaveSlot* slot = chosenSlot();
    return slot && slot->IsEmpty() ? erase : int(selectedOptions.size());
}

void SaveMenu::showSelection() {
    for (int i = 0; i < int(saveSlots.size()); ++i)
        if (const Ref<SaveSlot>& slot = saveSlots[std::size_t(i)]) slot->SetSelection(i == index);
}

// --- Moving

void SaveMenu::forceIndex(int i) {
    slots[std::size_t(index)]->DeHighlight();
    index = i;
    slots[std::size_t(index)]->Highlight();
    showSelection();
}

void SaveMenu::highlightOption(int i) {
    selectedOptions[std::size_t(optionIndex)]->DeHighlight();
    optionIndex = i;
    selectedOptions[std::size_t(optionIndex)]->Highlight();
    if (!cursor) return;
    cursor->object().setOn(true);
    cursor->Highlight(selectedOptions[std::size_t(optionIndex)].get());
}

void SaveMenu::move(int direction) {
    if (currentPrompt) return;
    const int count = selectedSlot ? optionCount() : int(slots.size());
    if (count == 0) return;
    SoundEngine::Event("MenuNavigation", &object());
    if (selectedSlot)
        highlightOption((optionIndex + direction + count) % count);
    else
        forceIndex((index + direction + count) % count);
}

// --- Choosing

void SaveMenu::onClickEvent() {
    const auto& entries = selectedSlot ? selectedOptions : slots;
    const auto chosen = std::size_t(selectedSlot ? optionIndex : index);
    if (chosen < entries.size()) entries[chosen]->Clicked();
}

void SaveMenu::GotClicked(UIButton& clicked) {
    logInfo("GotClicked: ", clicked.object().name, " selectedSlot: ", selectedSlot);
    if (!hasControl || currentPrompt || saveSlots.empty()) return;  // empty: not started yet
    // The pointer also reaches the other slot while the sub-menu of one is open.
    if (std::find(slots.begin(), slots.end(), &clicked) != slots.end())
        clickedSlot(clicked);
    else
        clickedOption(clicked);
}

void SaveMenu::clickedSlot(UIButton& clicked) {
    SoundEngine::Event("MenuConfirm", &object());
    for (std::size_t i = 0; i < slots.size(); ++i) {
        const bool chosen = slots[i] == &clicked;
        if (chosen)
            index = int(i);
        else
            slots[i]->DeHighlight();
        if (saveSlots[i]) saveSlots[i]->SetCanFlash(chosen);
    }
    clicked.Highlight();
    openSubMenu();
}

void SaveMenu::clickedOption(UIButton& clicked) {
    const auto found = std::find(selectedOptions.begin(), selectedOptions.end(), &clicked);
    if (found == selectedOptions.end()) return;
    highlightOption(int(found - selectedOptions.begin()));
    if (cursor) cursor->OptionSelected();
    if (selectedOptions[start] == &clicked) {
        constexpr float flashTime = 0.25f;  // the click is seen before the menu goes
        transitionButton = &clicked;
        for (UITransition& closing : living({subMenuTrans, thisTransition}))
            closing.closeDelay = flashTime;
        subMenuTrans->Close(nullptr);
        SoundEngine::Event("StartGame", &object());
        LoseFocus(true);
    } else if (selectedOptions[erase] == &clicked) {
        logInfo("UI Erase");
        OpenPrompt_ConfirmDelete();
    }
}

void SaveMenu::GotPointedAt(UIButton& entry) {
    if (!hasControl || currentPrompt) return;
    const auto& entries = selectedSlot ? selectedOptions : slots;
    const auto found = std::find(entries.begin(), entries.end(), &entry);
    if (found == entries.end()) return;
    const int wanted = int(found - entries.begin());
    selectedSlot ? highlightOption(wanted) : forceIndex(wanted);
}

void SaveMenu::openSubMenu() {
    subMenuTrans->Open();
    selectedSlot = true;
    selectedOptions[erase]->DeHighlight();
    selectedOptions[erase]->object().setOn(optionCount() > erase);
    highlightOption(start);
    showSelection();
}

void SaveMenu::closeSubMenu(bool silent) {
    for (SaveSlot& slot : living(saveSlots)) slot.SetCanFlash(true);
    subMenuTrans->Close(nullptr);
    selectedSlot = false;
    showSelection();
    if (!silent) SoundEngine::Event("SubMenuClose", &object());
}

void SaveMenu::FinishedTransition() {
    logInfo("Finished Transition Save menu");
    if (transitionButton && transitionButton == selectedOptions[start]) {
        transitionButton = nullptr;
        startGame();
    } else if (std::exchange(doClose, false) && TitleScreen::instance) {
        TitleScreen::instance->GainFocus(true);
    }
}

void SaveMenu::startGame() {
    logInfo("START GAME HERE");
    SaveSlot* slot = chosenSlot();
    if (!slot) return logInfo("Save File error");
    closeSubMenu(true);
    slot->LoadSave();
}

// --- Erasing

void SaveMenu::OpenPrompt_ConfirmDelete() {
    SoundEngine::Event("MenuConfirm", &object());
    currentPrompt = promptDeleteGame;
    promptDeleteGame->ForceSelectNo();
    promptDeleteGame->GainFocus(true);
    for (const Ref<UIButton>& option : selectedOptions) option->SetCanFlash(false);
}

void SaveMenu::Close(const std::string& id, bool yes) {
    if (id == "delete_game") ClosePrompt_ConfirmDelete(yes);
}

void SaveMenu::ClosePrompt_ConfirmDelete(bool yes) {
    if (!currentPrompt || currentPrompt != promptDeleteGame) return;
    currentPrompt = nullptr;
    button = true;  // the press that answered does nothing else
    GainFocus(false);
    closeSubMenu(false);
    promptDeleteGame->LoseFocus(true);
    logInfo("CLOSE DELETE GAME PROMPT: ", yes);
    if (yes) {
        logInfo("DELETE HERE");
        if (SaveSlot* slot = chosenSlot()) slot->EraseSave();
    }
    if (cursor) cursor->OptionDeSelected();
    for (const Ref<UIButton>& option : selectedOptions) option->SetCanFlash(true);
}

// --- The way back

void SaveMenu::onStep() {
    // The prompt in front has the keys; only the way back is this menu's as well.
    if (!currentPrompt) UIMenu::onStep();
    if (!doClose && pressedBack()) backPressed();
}

void SaveMenu::backPressed() {
    if (currentPrompt) return ClosePrompt_ConfirmDelete(false);
    if (!hasControl) return;
    if (selectedSlot) return closeSubMenu(false);
    doClose = true;
    LoseFocus(true);
    SoundEngine::Event("SubMenuClose", &object());
}
