/*
 * Draws an Image in one of four ways: a plain area with rounded or soft edges, a sector like a
 * clock hand's sweep, a single quad, or nine pieces whose outer edges keep their size. Image::draw
 * leaves early when nothing would show, sets matrix and material, and then chooses. Partial fills
 * cut the place and the texture area alike, so the picture is uncovered and not squeezed.
 */
#include "engine/ui/image.h"

#include "engine/ui/brush.h"
#include "engine/ui/rectangle.h"

COMPONENT(Image, CanvasElement,
          FIELDS(texture, part, frame, keepsShape, rounding, softness, border, fill, amount))

namespace {

/// The piece of an area that a fill of this amount leaves.
CanvasArea cut(CanvasArea area, Image::Fill fill, float amount) {
    // With an area from 0 to 200 across and an amount of 0.25, reach.x is 50: rightwards keeps 0
    // to 50, leftwards 150 to 200. The other fills, whole and clockwise, leave the area as it is.
    const Vec2 reach = (area.max - area.min) * amount;
    if (fill == Image::Fill::rightwards) area.max.x = area.min.x + reach.x;
    if (fill == Image::Fill::leftwards) area.min.x = area.max.x - reach.x;
    if (fill == Image::Fill::upwards) area.max.y = area.min.y + reach.y;
    if (fill == Image::Fill::downwards) area.min.y = area.max.y - reach.y;
    return area;
}

/// The area with the texture's shape, in the middle of its place.
CanvasArea fitted(CanvasArea place, Vec2 shape) {
    const Vec2 room = place.max - place.min, middle = (place.min + place.max) / 2.0f;
    // Halved because it is applied to both sides of the middle. A shape of 200 by 100 in a room of
    // 100 by 100 gives 0.25, so the area is 100 by 50.
    const float scale = std::min(room.x / shape.x, room.y / shape.y) / 2;
    return {middle - shape * scale, middle + shape * scale};
}

/// Like the hand of a clock: from the top, the way it turns.
void drawSector(Brush& brush, const Texture& texture, CanvasArea place, CanvasArea uv, float amount,
                Colour colour) {
    const Vec2 half = (place.max - place.min) / 2.0f, middle = place.min + half;
    // Room for the most there can be: the middle, the start, four corners of the rectangle and the
    // end.
    CanvasVertex corners[7];
    int count = 0;
    const auto add = [&](Vec2 at) {  // -1 to 1 from the middle
        const Vec2 share = at * 0.5f + 0.5f;
        corners[count++] = {Vec3(middle + at * half, 0), uv.min + (uv.max - uv.min) * share,
                            colour};
    };
    const auto edge = [&](float turn) {
        const float angle = glm::radians(turn * 360);
        const Vec2 hand(std::sin(angle), std::cos(angle));
        // Dividing by the longer component moves the hand's tip from the circle out to the square:
        // at 45 degrees (0.71, 0.71) becomes (1, 1).
        add(hand / std::max(std::abs(hand.x), std::abs(hand.y)));
    };
    add({0, 0});
    edge(0);
    // The corners lie at turns of 0.125, 0.375, 0.625 and 0.875. An amount of 0.5 passes the first
    // two and then ends at the middle of the lower edge.
    for (int corner = 0; corner < 4; ++corner)
        if (const float turn = 0.125f + 0.25f * float(corner); turn < amount) edge(turn);
    edge(amount);
    brush.fan(texture, {corners, std::size_t(count)});
}

}  // namespace

void Image::draw(const CanvasPass& pass) {
    const Colour seen = colour.withAlpha(colour.a * pass.alpha);
    const float shown = fill == Fill::whole ? 1 : clamp01(amount);
    CanvasArea place = Rectangle::areaOf(object());
    if (seen.a <= 0 || shown <= 0 || place.max == place.min) return;

    pass.setMatrix(pass.matrixOf(object()));
    pass.to.setMaterial(material);
    Brush brush(pass);
    const bool isSector = fill == Fill::clockwise;
    if (!texture && !isSector) {
        return brush.area(cut(place, fill, shown), {rounding, softness, border},
                          pass.pixelsPerUnit(object()), seen);
    }

    CanvasArea uv{{part.x, part.y}, {part.z, part.w}};
    Texture picture = texture;
    if (!texture) {
        const PictureAtlas::Picture& plain = PictureAtlas::get().plain();
        picture = *plain.texture;
        // Both ends are the same point, so every vertex of a plain sector samples one spot of the
        // atlas.
        uv.min = uv.max = (plain.uv.min + plain.uv.max) / 2.0f;
    }
    const Vec2 pixels(std::max(picture.width(), 1), std::max(picture.height(), 1));
    // The shape is that of the part in pixels, not of the whole texture. Its absolute value allows
    // for a mirrored part, whose right edge is less than its left.
    if (texture && keepsShape) place = fitted(place, glm::abs(uv.max - uv.min) * pixels);
    if (isSector) return drawSector(brush, picture, place, uv, shown, seen);
    if (frame == Vec4(0))
        return brush.quad(picture, cut(place, fill, shown), cut(uv, fill, shown), seen);

    // The frame's edges keep their size, unless there is no room for both.
    const Vec2 room = place.max - place.min;
    const Vec2 edges(frame.x + frame.z, frame.y + frame.w);
    // Edges of 8 pixels on each side in a room 10 wide give 10 / 16 = 0.625, which leaves the
    // middle column no width. The lower limit of 1 avoids a division by zero without edges.
    const float scale =
        std::min({1.0f, room.x / std::max(edges.x, 1.0f), room.y / std::max(edges.y, 1.0f)});
    const Vec2 lower = Vec2(frame.x, frame.y), upper = Vec2(frame.z, frame.w);
    const Vec2 at[] = {place.min, place.min + lower * scale, place.max - upper * scale, place.max};
    const Vec2 from[] = {uv.min, uv.min + lower / pixels, uv.max - upper / pixels, uv.max};
    const CanvasArea filled = cut(place, fill, shown);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            const Vec2 lowest(at[column].x, at[row].y), highest(at[column + 1].x, at[row + 1].y);
            const Vec2 first(from[column].x, from[row].y),
                last(from[column + 1].x, from[row + 1].y);
            const CanvasArea piece{glm::max(lowest, filled.min), glm::min(highest, filled.max)};
            // Skips what the fill cuts off and cells without extent, for which uvAt would divide
            // by zero.
            if (piece.min.x >= piece.max.x || piece.min.y >= piece.max.y) continue;
            const auto uvAt = [&](Vec2 corner) {
                // Measured against the uncut cell, so that a partly filled cell shows the matching
                // part of its texture.
                return first + (corner - lowest) / (highest - lowest) * (last - first);
            };
            brush.quad(picture, piece, {uvAt(piece.min), uvAt(piece.max)}, seen);
        }
}
