#pragma once
#include "game/ui/menu/ui_menu.h"

class InventoryItem;

/// A page of the pause menu that shows what the player owns. The way back leads out of the menu.
class UIItemPage : public UIMenu {
public:
    void GotPointedAt(UIButton& entry) override;
    void onStep() override;
};

/// A page whose entries stand in rows.
class UIItemGrid : public UIItemPage {
public:
    std::vector<Ref<UIButton>> grid;  // every entry below the page
    int index = 0, oldIndex = -1;
    int columnCount = 1;

    void onLeftEvent() override { moveInRow(-1); }
    void onRightEvent() override { moveInRow(1); }
    void GotClicked(UIButton& entry) override;
    void onStart() override;
    void onEnable() override;

protected:
    UIButton* entry() const;
    virtual void updateIndex();
    void moveTo(int newIndex);

private:
    void moveInRow(int direction);
};

/// The trinkets, in rows of six. Up and down, left and right go round.
class UIMenuCollectables : public UIItemGrid {
public:
    void onUpEvent() override;
    void onDownEvent() override;

protected:
    void updateIndex() override;
    void gainFocus() override;
    void loseFocus() override;

private:
    void updateHelp();
};

/// The melee weapons: what each can do, and which one is in the hand.
class UIMenuWeapons : public UIItemGrid {
public:
    Ref<SceneObject> statWindow;
    Ref<Text> statDamage, statSpeed, statRange, statSwings;

    void SetWeaponStats(InventoryItem* item);

    void onUpEvent() override;
    void onDownEvent() override;
    void onClickEvent() override;
    void ClearLockSelection(UIButton* equipped) override;
    void onStart() override;
    void onEnable() override;

private:
    void highlightCurrentWeapon();
};

/// The souls of three bosses in a row, and below them how much health and power has been gathered.
class UIMenuInventory : public UIItemPage {
public:
    std::vector<Ref<UIButton>> bossSouls;  // left to right
    Ref<UIButton> hpTracker, apTracker;
    Ref<UIButton> currentObject, prevButton;

    void onUpEvent() override;
    void onDownEvent() override;
    void onLeftEvent() override;
    void onRightEvent() override;
    void GotClicked(UIButton& entry) override;
    void onStart() override;
    void onEnable() override;

private:
    UIButton* soul(std::size_t number) const;
    void go(UIButton* from, UIButton* to);
};
