/*
 * Keeps two marks beside the selected entry, in unscaled time. Each frame puts the cursor on the
 * entry, and moveMarks then eases both marks towards the distance that reach works out. Once an
 * entry is confirmed, the marks draw closer and the sway dies down.
 */
#include "game/ui/menu/ui_selection_cursor.h"

#include <numbers>

#include "engine/ui/rectangle.h"
#include "game/ui/menu/ui_object.h"

COMPONENT(UISelectionCursor, Component,
          FIELDS(leftCursor, rightCursor, width, speed, fixedWidth, selectedObject, sineSpeed,
                 sineDist))

void UISelectionCursor::Highlight(UIObject* entry) { selectedObject = entry; }

void UISelectionCursor::ForceHighlight(UIObject* entry) {
    selectedObject = entry;
    moveMarks(1);
}

void UISelectionCursor::clear() {
    selected = false;
    selectionOffset = 0;
}

float UISelectionCursor::reach() const {
    // The sine plus 1 runs from 0 to 2, so a sineDist of 10 pushes the marks 0 to 20 outwards and
    // never inwards.
    const float bob = sineDist * (std::sin(sineValue) + 1);
    // Without fixedWidth this needs a selected entry; moveMarks checks for one before it calls.
    const float entryWidth = fixedWidth ? 0 : selectedObject->GetWidth();
    return entryWidth + width - selectionOffset + bob;
}

void UISelectionCursor::moveMarks(float factor) {
    if (!selectedObject) return;
    const auto move = [&](const Ref<Rectangle>& mark, float x) {
        if (mark) mark->setPlace(blend(mark->place(), Vec2(x, mark->place().y), factor));
    };
    move(leftCursor, -reach());
    move(rightCursor, reach());
}

void UISelectionCursor::onFrame() {
    constexpr float fullTurn = 2 * std::numbers::pi_v<float>;
    const float time = Clock::unscaledFrameTime();
    if (hideTime > 0) updateHide();
    if (hideTime > 0) return;

    if (selected) {
        // With a width of 40 the offset nears 10, which brings each mark 10 closer.
        selectionOffset = blend(selectionOffset, width * 0.25f, time * speed);
        sineValue = blend(sineValue, 0.0f, time * speed);
    } else {
        sineValue += time * sineSpeed;
        selectionOffset = blend(selectionOffset, 0.0f, time * speed);
    }
    if (sineValue > fullTurn) sineValue -= fullTurn;
    if (selectedObject) object().setPosition(selectedObject->object().position());
    moveMarks(time * speed);
}
