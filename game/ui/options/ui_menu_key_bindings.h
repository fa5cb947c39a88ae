#pragma once
#include "game/ui/menu/ui_menu.h"

class UIAction;
class UIItemKeybind;
class UIMenu_KeybindSubMenu;
class UIPrompt;

/// The page on which the player changes keys and buttons: first the choice of keyboard or gamepad,
/// then the list of its bindings.
class UIMenuKeyBindings : public UIMenu {
public:
    Ref<SceneObject> firstMenu;  // the choice
    Ref<UISelectionCursor> menu1Cursor;
    Ref<UIAction> keyboardMenuOption, gamepadMenuOption;
    Ref<UIAction> selectedMenuOption;
    Ref<UIMenu_KeybindSubMenu> keyboardSubMenu, gamepadSubMenu;
    bool enterSubMenu = false;  // one of them is open
    std::string ctxtChooseMenu = "ui_ctx_select_input";
    bool closingMenuTitle = false;

    void onUpEvent() override { chooseOther(); }
    void onDownEvent() override { chooseOther(); }
    void onClickEvent() override;
    void GotClicked(UIButton& clicked) override;
    void GotPointedAt(UIButton& entry) override;
    void UpdateCursor() override;

    void onEnable() override;
    void onDisable() override;
    void onStart() override;
    void onStep() override;

private:
    void select(UIAction* option);
    void chooseOther();
    void showChoice();
    void backPressed();
    UIMenu_KeybindSubMenu* openList() const;
};

/// The bindings of one device in one or two columns, and below them the way back to the defaults.
class UIMenu_KeybindSubMenu : public UIMenu {
public:
    std::vector<Ref<UIItemKeybind>> column1, column2;  // the second may have gaps
    bool useTwoColumns = false;
    Ref<UIButton> resetButton;
    bool resetHighlighted = false;
    Ref<UIItemKeybind> selected;
    std::string ctxtBind = "ctxt_control_bind";
    std::string ctxtBindActive = "ui_ctx_curr_bind";
    std::string ctxtShared = "ctxt_control_shared";
    int x = 0, y = 0;  // column and row; the last row is that of the reset button
    int oldX = 0, oldY = 0;
    Ref<UIPrompt> currentPrompt;
    Ref<UIPrompt> resetPrompt;

    /// Shows everything anew and stores the bindings.
    void Refresh();
    /// Whether the list has closed; else it closed its prompt.
    bool BackPressed();
    /// Calls off the wait for a new one.
    void KeepBinding();
    void SetContext(const std::string& id) { populateContextData(id); }
    /// What the entry shows also belongs to another action of the list.
    bool IsShared(const UIItemKeybind& entry) const;
    void Close(const std::string& id, bool yes) override;

    void gainFocus() override;
    void loseFocus() override;
    void onUpEvent() override { move(0, -1); }
    void onDownEvent() override { move(0, 1); }
    void onLeftEvent() override { move(-1, 0); }
    void onRightEvent() override { move(1, 0); }
    void onClickEvent() override;
    void GotClicked(UIButton& clicked) override;
    void GotPointedAt(UIButton& entry) override;

    void onDisable() override;
    void onStart() override;
    void onStep() override;

private:
    int rows() const { return int(column1.size()); }
    UIItemKeybind* entryAt(int column, int row) const;
    void move(int columns, int rows);
    /// Leads x and y round the edges; false when there is nothing to go to.
    bool loopXY();
    void updateSelected();
    /// What can be done with the chosen entry, or what is wrong with it.
    void showHelp();
    void select(const UIButton& entry);
    void closePrompt();
};
