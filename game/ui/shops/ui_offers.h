#pragma once
#include "game/ui/pause/ui_collectable_cell.h"

/// Something that a shop sells for souls. Its icon pops when it is bought.
class UIOffer : public UICollectableCell {
public:
    // Set by the scene.
    Ref<Image> mainIcon;
    Colour darkColor{0.5f, 0.5f, 0.5f}, lightColor = Colour::white;  // highlighted: the light one
    Curve purchaseCurve;  // how much larger it gets, over a second

    bool canAfford = false;   // when it was last looked at
    float purchaseTween = 0;  // 1 after a purchase, falling to 0

    /// What it costs now.
    virtual int GetCost() const = 0;
    /// There is one to be had, whatever it costs.
    virtual bool IsForSale() const = 0;
    bool CanAfford() const;
    virtual void Purchase();

    void checkItem() override;
    void Highlight() override;
    void DeHighlight() override;
    void onFrame() override;

protected:
    virtual void tint(Colour colour);
    virtual SceneObject* popping() const;  // what grows
};

/// A level of one of the hero's abilities. Each costs more than the one before.
class UI_StatUpgrade : public UIOffer {
public:
    std::vector<Ref<Image>> barNodes;  // one a level
    Colour lockedColor{0.4f, 0.4f, 0.4f, 0.25f};
    Colour sineColor = Colour::white;  // the next level, while it can be bought

    int statValue = 0;

    int GetCurrentLevel() const { return statValue; }
    bool IsMax() const { return statValue >= int(barNodes.size()); }
    int GetCost() const override;
    bool IsForSale() const override { return !IsMax(); }
    void Purchase() override;

    void checkItem() override;
    void onFrame() override;

private:
    void updateBar();
    float sine = 0;  // radians
};

/// An improvement that is bought once. A save key may have to be unlocked before.
class UI_UpgradeCell : public UIOffer {
public:
    SaveKey requiredKey;  // empty: always for sale
    SaveKey givenKey;     // unlocked: somebody has given him the same
    int currencyCost = 100;
    Ref<Image> iconUp, iconTick, lockedIcon;  // can be bought, has been, can't be yet
    float scaleVariation = 0.1f;              // of the first one, as long as the souls suffice

    bool isLocked = false, isPurchased = false;

    bool IsLocked() const { return isLocked; }
    bool IsPurchased() const { return isPurchased; }
    int GetCost() const override { return currencyCost; }
    bool IsForSale() const override { return !isLocked && !isPurchased; }
    void Purchase() override;

    void checkItem() override;
    void updateText() override;
    void onFrame() override;

protected:
    void tint(Colour colour) override;
    SceneObject* popping() const override { return &object(); }

private:
    void showState();
    float sineValue = 0;  // radians
};
