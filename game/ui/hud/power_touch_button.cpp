/*
 * Each frame decides whether the button takes the pointer and how strongly it shows. While the
 * touch controls are edited, a button whose power can't be chosen yet is visible but still takes
 * no pointer through this group.
 */
#include "game/ui/hud/power_touch_button.h"

#include "engine/ui/canvas.h"
#include "game/input_camera/touch_control_editor.h"
#include "game/weapons/weapon_switcher.h"

COMPONENT(PowerTouchButton, Component, FIELDS(direction, restingAlpha))

void PowerTouchButton::onFrame() {
    CanvasGroup* group = object().get<CanvasGroup>();
    if (!group) return;
    const auto& powers = WeaponSwitcher::instance;
    const auto& editor = TouchControlEditor::instance;
    group->takesPointer = powers && powers->HasChoice() && powers->IsUnlocked(direction);
    // Every button can be given its place before its power is found.
    const bool isSeen = group->takesPointer || (editor && editor->isInEditMode);
    const bool isInHand = powers && powers->selected == direction;
    group->alpha = !isSeen ? 0 : isInHand ? 1 : restingAlpha;
}
