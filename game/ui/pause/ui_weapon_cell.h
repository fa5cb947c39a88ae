#pragma once
#include "game/ui/pause/ui_collectable_cell.h"

/// A melee weapon on the page of weapons. Confirming it puts it into the hero's hand; the one that he
/// had before stays at hand.
class UIWeaponCell : public UICollectableCell {
public:
    Ref<Image> lockedInHighlighter;  // marks the weapon in the hand
    Ref<SceneObject> secondMark;     // marks the one at hand

    void Highlight() override;
    void DisengageLock() override;
    void Clicked() override;
    void checkItem() override;
    void onFrame() override;

private:
    void EngageLock();
};
