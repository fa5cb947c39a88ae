#pragma once
#include "game/ui/menu/ui_menu.h"

class Image;
class Rectangle;
class UICount;
class UIOffer;
class UIPrompt;
class VirtualCamera;

/// A shop: offers to choose from, what the chosen one costs, and a question before the souls are
/// gone. Whoever opens it switches its object on and gives it the focus. The level goes on
/// meanwhile, without the player's hands; he can't pause.
class UIShopMenu : public UIMenu {
public:
    // Set by the scene.
    std::vector<Ref<UIOffer>> grid;
    int columnCount = 1;
    Ref<Rectangle> panels;  // grow along the curve and shrink evenly
    Curve scaleCurve;
    float tweenTime = 0.2f;  // seconds
    Ref<Image> bg;
    Colour bgColor{0, 0, 0, 0.5f};
    Ref<UICount> soulCount;  // the shop's own
    Ref<Text> currencyCost;
    Colour priceColor = Colour::white, tooDearColor{1, 0.4f, 0.35f};
    Ref<SceneObject> costDisplay;
    Ref<SceneObject> soldOutText;
    Ref<Text> playerLevel;
    Ref<UIPrompt> promptConfirm;  // "confirm"
    Ref<VirtualCamera> cam;       // looks closer meanwhile; may be none
    Ref<SceneObject> backButton;  // for fingers and the mouse

    int index = 0;
    bool open = false;
    float scaleTween = 0;
    Ref<UIPrompt> currentPrompt;
    float camTimer = 0;    // until the picture is back with the player
    float shakeTimer = 0;  // the shop refuses

    void OpenPrompt_Confirm();
    void ShakeMenu();
    void ForceMenuBack() { leave(); }

    void onUpEvent() override { move(-columnCount); }
    void onDownEvent() override { move(columnCount); }
    void onClickEvent() override;
    void GotClicked(UIButton& entry) override;
    void GotPointedAt(UIButton& entry) override;
    void Close(const std::string& id, bool yes) override;

    void onEnable() override;
    void onDisable() override;
    void onStart() override;
    void onStep() override;
    void onFrame() override;

protected:
    UIOffer* offer() const;
    void move(int distance);
    void select(int newIndex);

private:
    void purchase();
    void leave();
    void letGo();
    void checkCurrency();
    void animate(float time);
    void focusCamera(bool on);
    bool escapeDown = false;  // a held key closes once
    float shakeSide = 1;
    float panelsX = 0;
};

/// Levels for the hero's abilities, one below the other.
class UIMenuStatUpgrades : public UIShopMenu {};

/// Improvements of his weapons and powers, side by side.
class UIMenuUpgrades : public UIShopMenu {
public:
    void onLeftEvent() override { move(-1); }
    void onRightEvent() override { move(1); }
};
