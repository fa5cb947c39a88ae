#pragma once
#include <optional>

#include "game/core/save_key.h"
#include "game/ui/menu/ui_button.h"

class Copy2DPos;
class InventoryItem;
class MagnifierUi3D;

/// One item of the inventory on a page of the pause menu: what it looks like and how many there are,
/// and while it is highlighted its name and description. The thing itself stands in the 3D layer and
/// turns. With a magnifier it can be brought close and turned with the stick, the mouse or a finger.
class UICollectableCell : public UIButton {
public:
    // Set by the scene.
    Ref<UIObject> masterMenu;  // the page
    std::string itemId;
    Ref<Text> counter;
    Ref<SceneObject> contentRenderer;  // where the item's picture or thing is
    bool rotateWhenSelected = true;
    Ref<MagnifierUi3D> magnifier;
    Ref<Image> bgImage;  // changes its colour once the item is owned
    Colour collectedBgColor = Colour::white;
    std::vector<Ref<SceneObject>> disableOnActive;  // hidden once the item is owned
    bool dontUpdateText = false;
    bool dontUpdateTextOnActivation = false;
    float restingDepth = 30, magnifiedDepth = 10;  // before the layer's camera

    Ref<InventoryItem> itemData;      // none: not owned
    Ref<Copy2DPos> externalRenderer;  // the item's thing
    bool hasItem = false;
    float angle = 0;                              // degrees
    Vec2 controlAngles{0}, lerpControlAngles{0};  // degrees, as the player turns it
    bool isMagnified = false;

    bool HasItem() const { return hasItem; }
    bool IsMagnified() const { return isMagnified; }
    /// Looks into the inventory again.
    void UpdateValues() { checkItem(); }
    virtual void checkItem();
    virtual void updateText();

    void Highlight() override;
    void DeHighlight() override;
    void Clicked() override;
    void PointedAt() override;
    /// Only a magnified item has control.
    void onBackEvent() override { endMagnify(); }

    void onEnable() override;
    void onDisable() override;
    void onFrame() override;
    void onStep() override;

protected:
    bool isHighlighted() const;
    void setIconVisible(bool visible);
    void clearText();

private:
    void magnify();
    void endMagnify();
    void showInHand(bool on) const;
    void turn(float time);
    /// Degrees, by a finger or the pressed mouse since the last frame.
    Vec2 dragged();
    void place();
    bool didMag = false;       // until it is back in its place
    bool clickButton = false;  // a held press acts once
    std::optional<Vec2> dragPlace;
};

/// An item that comes in four parts.
class UICollectableCellLimited : public UICollectableCell {
public:
    bool showRegardlessOfCounter = false;

    void checkItem() override;
};

/// The soul of a boss: the player has it once that boss is beaten.
class UIBossSoulCell : public UICollectableCell {
public:
    SaveKey bossKey;

    void checkItem() override;
};
