#pragma once
#include "engine/core/component.h"

/// Places the children of its object in a row, a column or a grid, in their order. Children that
/// are off take no room. A child as large as nothing (size 0) gets the room that its text or its
/// own box needs.
class LayoutBox : public Component {
public:
    enum class Kind { row, column, grid };
    Kind kind = Kind::column;
    int columns = 2;         // of a grid
    Vec2 spacing{0};         // between children
    Vec4 padding{0};         // left, lower, right, upper
    Vec2 align{0, 1};        // of the children in the box: 0 left and lower, 1 right and upper edge
    bool stretches = false;  // children of a row get the box's height, of a column its width
    bool fits = false;       // the box gets the size of its contents

    void arrange();
    /// What the children and the padding take up.
    Vec2 wantedSize() const;
};
ENUM_NAMES(LayoutBox::Kind, "row", "column", "grid")
