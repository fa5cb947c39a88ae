/*
 * Measures an object's children and moves them into a row, a column or a grid. wantedSize and
 * arrange both visit them through forEachChild, so children that are off or have no Rectangle
 * count in neither. arrange takes the measured size to align the contents as a whole, then places
 * child after child, with x growing and y falling.
 */
#include "engine/ui/layout_box.h"

#include "engine/ui/rectangle.h"

COMPONENT(LayoutBox, Component, FIELDS(kind, columns, spacing, padding, align, stretches, fits))

namespace {

template <class Visit>
void forEachChild(const SceneObject& object, Visit visit) {
    for (SceneObject& child : object.children())
        if (Rectangle* rectangle = child.isOn() ? child.get<Rectangle>() : nullptr)
            visit(*rectangle, rectangle->extent());
}

/// Puts a child's rectangle with its lower left corner there, as the box's object sees it.
void put(Rectangle& child, Vec2 corner) {
    const Vec3 now = child.object().localPosition();
    // A position refers to the pivot: a child of 100 by 40 with its pivot in the middle and its
    // corner at (10, 20) goes to (60, 40). Its depth stays.
    const Vec3 wanted(corner + child.pivot * child.extent(), now.z);
    if (now != wanted) child.object().setLocalPosition(wanted);
}

}  // namespace

Vec2 LayoutBox::wantedSize() const {
    int count = 0;
    Vec2 sum{0}, largest{0};
    forEachChild(object(), [&](const Rectangle&, Vec2 size) {
        // Spacing comes before each child but the first: widths of 30 and 50 with a spacing of 10
        // give 90.
        sum += size + (count++ ? spacing : Vec2(0));
        largest = glm::max(largest, size);
    });
    Vec2 inner = largest;
    if (kind == Kind::row) inner.x = sum.x;
    if (kind == Kind::column) inner.y = sum.y;
    if (kind == Kind::grid) {
        // Never more columns than children: two children in a grid of three take two cells across.
        // Five take three across and (5 + 2) / 3 = 2 rows. Without children it is 1, which keeps
        // the division below valid.
        const int across = std::clamp(count, 1, std::max(columns, 1));
        const Vec2 cells(across, (count + across - 1) / across);
        inner = cells * largest + glm::max(cells - 1.0f, Vec2(0)) * spacing;
    }
    return inner + Vec2(padding.x + padding.z, padding.y + padding.w);
}

void LayoutBox::arrange() {
    const CanvasArea whole = Rectangle::areaOf(object());
    const CanvasArea inner{whole.min + Vec2(padding.x, padding.y),
                           whole.max - Vec2(padding.z, padding.w)};
    const Vec2 room = inner.max - inner.min;
    const Vec2 contents = wantedSize() - Vec2(padding.x + padding.z, padding.y + padding.w);
    // From the upper left corner of the contents, on and down.
    const Vec2 start(inner.min.x + (room.x - contents.x) * align.x,
                     inner.max.y - (room.y - contents.y) * (1 - align.y));

    Vec2 cell{0};
    forEachChild(object(), [&](const Rectangle&, Vec2 size) { cell = glm::max(cell, size); });
    Vec2 at = start;
    int number = 0;
    forEachChild(object(), [&](Rectangle& child, Vec2 size) {
        switch (kind) {
            case Kind::row:
                // Adds the difference to the child's own size, then updates the local copy, which
                // put's corner and the next step rely on.
                if (stretches) child.size.y += room.y - size.y, size.y = room.y;
                put(child, {at.x, inner.min.y + (room.y - size.y) * align.y});
                at.x += size.x + spacing.x;
                break;
            case Kind::column:
                if (stretches) child.size.x += room.x - size.x, size.x = room.x;
                put(child, {inner.min.x + (room.x - size.x) * align.x, at.y - size.y});
                at.y -= size.y + spacing.y;
                break;
            case Kind::grid: {
                // Not limited by the number of children as in wantedSize, but with fewer children
                // than columns nothing wraps, so both agree.
                const int across = std::max(columns, 1);
                const Vec2 upperLeft =
                    start + Vec2(number % across, -(number / across)) * (cell + spacing);
                // From the cell's upper edge down to the child's lower one: a child 30 high in a
                // cell of 50 with align.y 0 goes down by 30 + 20, onto the cell's lower edge.
                put(child, upperLeft + Vec2((cell.x - size.x) * align.x,
                                            -size.y - (cell.y - size.y) * (1 - align.y)));
                ++number;
            }
        }
    });
}
