/*
 * Works out where interface elements lie from their anchors, pivot and size, and moves their
 * objects along when the anchor shifts. Areas are found by asking upwards: extent() and anchor()
 * need the parent's area, which may need that of its own parent, until a canvas that fills a
 * picture or fixed anchors end the chain. followAnchor(), place() and setPlace() share anchoredAt,
 * the anchor that the object's present position already includes.
 */
#include "engine/ui/rectangle.h"

#include "engine/ui/canvas.h"

COMPONENT(Rectangle, Component, FIELDS(size, anchorMin, anchorMax, pivot, anchoredAt))
COMPONENT(AspectFitter, Component, FIELDS(aspect))

namespace {

CanvasArea parentArea(const SceneObject& object) {
    return object.parent() ? Rectangle::areaOf(*object.parent()) : CanvasArea{};
}

}  // namespace

CanvasArea Rectangle::areaOf(const SceneObject& object) {
    const Canvas* canvas = object.get<Canvas>();
    if (canvas && canvas->fillsPicture()) return canvas->area();
    const Rectangle* rectangle = object.get<Rectangle>();
    return rectangle ? rectangle->area() : CanvasArea{};
}

Vec2 Rectangle::extent() const {
    const Canvas* canvas = object().get<Canvas>();
    if (canvas && canvas->fillsPicture()) return canvas->area().max - canvas->area().min;
    if (anchorMin == anchorMax) return size;
    const CanvasArea around = parentArea(object());
    // With anchors 0 and 1 in a parent 800 wide, a size of -40 gives 760.
    return size + (anchorMax - anchorMin) * (around.max - around.min);
}

CanvasArea Rectangle::area() const {
    const Canvas* canvas = object().get<Canvas>();
    if (canvas && canvas->fillsPicture()) return canvas->area();
    const Vec2 whole = extent();
    // The object sits on the pivot: 200 wide with a pivot of 0.25 reaches from -50 to 150.
    return {-pivot * whole, (Vec2(1) - pivot) * whole};
}

bool Rectangle::contains(Vec2 point) const {
    const CanvasArea own = area();
    return point.x >= own.min.x && point.x <= own.max.x && point.y >= own.min.y &&
           point.y <= own.max.y;
}

Vec2 Rectangle::anchor() const {
    const CanvasArea around = parentArea(object());
    return around.min + (around.max - around.min) * glm::mix(anchorMin, anchorMax, pivot);
}

void Rectangle::followAnchor() {
    SceneObject* const parent = object().parent();
    const Vec2 now = anchor();
    // Under another parent it keeps the pose that it was given there.
    const bool wasReparented = isAnchored && anchoredIn != parent;
    // Only the difference is added, so a place set by hand survives. From scene data anchoredAt is
    // zero and the first call adds the whole anchor; a copy brings its anchoredAt along and isn't
    // moved twice.
    if (!wasReparented && now != anchoredAt)
        object().setLocalPosition(object().localPosition() + Vec3(now - anchoredAt, 0));
    anchoredAt = now;
    anchoredIn = parent;
    isAnchored = true;
}

Vec2 Rectangle::place() const {
    const bool wasReparented = isAnchored && anchoredIn != object().parent();
    // Measured from the anchor that the position was last moved with. If the anchor goes from 400
    // to 500 while the object is still at 410, the place stays 10 before and after followAnchor().
    return Vec2(object().localPosition()) - (wasReparented ? anchor() : anchoredAt);
}

void Rectangle::setPlace(Vec2 place) {
    // A template has no anchor yet, so its position is the bare place, as in scene data. Its
    // copies add the anchor when they join the world.
    const Vec2 from = object().isTemplate() ? Vec2(0) : anchor();
    object().setLocalPosition(Vec3(from + place, object().localPosition().z));
    anchoredAt = from;
    anchoredIn = object().parent();
    isAnchored = !object().isTemplate();
}

void AspectFitter::fit() {
    Rectangle* own = object().get<Rectangle>();
    if (!own || aspect <= 0) return;
    const CanvasArea around = parentArea(object());
    const Vec2 room = around.max - around.min;
    const float width = std::min(room.x, room.y * aspect);
    // The anchors' span is taken off because extent() adds it again. With an aspect of 2 in a room
    // of 1000 by 400 the width is 800; between anchors 0 and 1 the size becomes -200 by 0.
    own->size = Vec2(width, width / aspect) - (own->anchorMax - own->anchorMin) * room;
}
