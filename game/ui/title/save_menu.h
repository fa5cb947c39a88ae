#pragma once
#include "game/ui/menu/ui_menu.h"

class SaveSlot;
class UIPrompt;

/// The save slots: go on or begin in one, or erase it.
class SaveMenu : public UIMenu {
public:
    std::vector<Ref<UIButton>> slots;
    std::vector<Ref<SaveSlot>> saveSlots;  // on the same objects
    int index = 0;
    Ref<SceneObject> subMenu;  // what can be done with the selected slot
    Ref<UITransition> subMenuTrans;
    std::vector<Ref<UIButton>> selectedOptions;  // start, erase
    bool selectedSlot = false;                   // the sub-menu is open
    int optionIndex = 0;
    Ref<UITransition> thisTransition;
    bool doClose = false;
    Ref<UIButton> transitionButton;
    Ref<UIPrompt> currentPrompt;
    Ref<UIPrompt> promptDeleteGame;

    void forceIndex(int i);
    void openSubMenu();
    void closeSubMenu(bool silent);
    void startGame();
    void OpenPrompt_ConfirmDelete();
    void ClosePrompt_ConfirmDelete(bool yes);
    void setFocusedSlot() {}

    void FinishedTransition() override;
    void onUpEvent() override { move(-1); }
    void onDownEvent() override { move(1); }
    void onClickEvent() override;
    void GotClicked(UIButton& clicked) override;
    void GotPointedAt(UIButton& entry) override;
    void Close(const std::string& id, bool yes) override;

    void onStart() override;
    void onStep() override;

private:
    void move(int direction);
    void showSelection();
    void highlightOption(int i);
    void clickedSlot(UIButton& clicked);
    void clickedOption(UIButton& clicked);
    void backPressed();
    SaveSlot* chosenSlot() const;
    int lastPlayed() const;
    int optionCount() const;
};
