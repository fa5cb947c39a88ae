#pragma once
#include "engine/scene/scene_object.h"

/// Places the children of its object in a row, a column or a grid, in their order. Children that
/// are off take no room.
class LayoutBox : public Component {
public:
    enum class Kind { row, column, grid };
    Kind kind = Kind::column;
    int columns = 2;         // of a grid, whose cells are as large as the largest child
    Vec2 spacing{0};         // between children
    Vec4 padding{0};         // left, lower, right, upper
    Vec2 align{0.5f};        // of the children in the box: 0 left and lower, 1 right and upper edge
    bool stretches = false;  // children of a row get the box's height, of a column its width
    bool fits = false;       // the box gets the size of its contents

    /// What the children and the padding take up.
    Vec2 wantedSize() const;
    /// Done once a frame.
    void arrange();
};
ENUM_NAMES(LayoutBox::Kind, "row", "column", "grid")
