#pragma once
#include "engine/engine.h"

class Rectangle;
class UIObject;

/// Two marks that stand on both sides of the selected entry and sway.
class UISelectionCursor : public Component {
public:
    Ref<Rectangle> leftCursor, rightCursor;
    float width = 0;  // the gap beside the entry; with `fixedWidth` from its middle
    float speed = 1;
    bool fixedWidth = false;
    Ref<UIObject> selectedObject;
    float selectionOffset = 0;
    bool selected = false;  // an entry was confirmed: the marks close in
    float sineSpeed = 3;
    float sineDist = 10;
    float sineValue = 0;
    float hideTime = 0;

    void Highlight(UIObject* entry);
    /// The marks are there at once.
    void ForceHighlight(UIObject* entry);
    void OptionSelected() { selected = true; }
    void OptionDeSelected() { selected = false; }
    void clear();
    void Hide(float seconds) { hideTime = seconds; }
    void updateHide() { hideTime -= Clock::unscaledFrameTime(); }

    void onEnable() override { clear(); }
    void onFrame() override;

private:
    /// How far from the middle a mark belongs.
    float reach() const;
    void moveMarks(float factor);
};
