#pragma once
#include "game/ui/pause/ui_collectable_cell.h"

/// A melee weapon on the page of weapons. Confirming it puts it into the hero's hand.
class UIWeaponCell : public UICollectableCell {
public:
    Ref<Image> lockedInHighlighter;  // marks the weapon in the hand

    void Highlight() override;
    void DisengageLock() override;
    void Clicked() override;
    void checkItem() override;

private:
    void EngageLock();
};
