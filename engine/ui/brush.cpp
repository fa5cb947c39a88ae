/*
 * Gathers textured triangles in shared lists and sends them to the canvas drawing in batches. The
 * quads of area() and quad() end in fan(), which first lets startWith() send the old batch if the
 * texture changes or the corners would be too many. The destructor sends what is left. As the
 * lists are static, only one brush may be collecting at a time.
 */
#include "engine/ui/brush.h"

void Brush::send() {
    if (!indices.empty()) to.triangles(texture, corners, indices);
    corners.clear();
    indices.clear();
}

void Brush::startWith(const Texture& next, std::size_t more) {
    // Indices have 16 bits. With 65530 corners gathered, a quad still fits (65534); the next would
    // make 65538, so it starts a new batch.
    if (next == texture && corners.size() + more <= 0xFFFF) return;
    send();
    texture = next;
}

void Brush::quad(const Texture& from, CanvasArea place, CanvasArea uv, Colour colour) {
    const CanvasVertex around[] = {{Vec3(place.min, 0), uv.min, colour},
                                   {{place.max.x, place.min.y, 0}, {uv.max.x, uv.min.y}, colour},
                                   {Vec3(place.max, 0), uv.max, colour},
                                   {{place.min.x, place.max.y, 0}, {uv.min.x, uv.max.y}, colour}};
    fan(from, around);
}

void Brush::fan(const Texture& from, std::span<const CanvasVertex> around) {
    startWith(from, around.size());
    const std::size_t first = corners.size();
    corners.insert(corners.end(), around.begin(), around.end());
    // Four corners added after ten others give the triangles 10 11 12 and 10 12 13. Fewer than
    // three give none.
    for (std::size_t i = first + 2; i < corners.size(); ++i)
        indices.insert(indices.end(),
                       {std::uint16_t(first), std::uint16_t(i - 1), std::uint16_t(i)});
}

namespace {

/// Rounds the size to few different values, so that an element that grows needs few cached corners.
/// They are scaled by the rest.
float step(float pixels) {
    constexpr float even = 8;  // below it, every half pixel
    if (pixels <= even) return std::round(pixels * 2) / 2;
    // Eight values for each doubling: 100 pixels become 2^6.625, about 98.7.
    return std::exp2(std::round(std::log2(pixels) * 8) / 8);
}

}  // namespace

void Brush::area(CanvasArea place, Edge edge, float pixelsPerUnit, Colour colour) {
    PictureAtlas& atlas = PictureAtlas::get();
    const Vec2 size = place.max - place.min;
    // Asked this way round, sizes that are no numbers end here, too.
    if (!(size.x > 0 && size.y > 0 && pixelsPerUnit > 0)) return;
    if (edge.rounding <= 0 && edge.softness <= 0 && edge.border <= 0) {
        const PictureAtlas::Picture& plain = atlas.plain();
        const Vec2 middle = (plain.uv.min + plain.uv.max) / 2.0f;
        return quad(*plain.texture, place, {middle, middle}, colour);
    }

    // Very large corners are drawn smaller than they are seen.
    constexpr float mostPixels = 250;
    const float half = std::min(size.x, size.y) / 2;
    // With a half of 500 units at 1 pixel a unit, the density falls to 0.5.
    const float density = std::min(pixelsPerUnit, mostPixels / half);
    const auto pixels = [&](float units) {
        const float most = clamp01(units / half) * half * density;
        return most > 0 ? step(most) : 0;  // also when it is no number
    };
    const PictureAtlas::Picture& corner =
        atlas.corner({pixels(edge.rounding), pixels(edge.softness), pixels(edge.border)});

    // Three by three pieces; those in the middle stretch the corner's last pixels.
    const float reach = std::min((corner.size.x - 0.5f) / density, half);
    // The reach ends half a pixel before the picture's edge: 20 pixels at density 2 reach 9.75
    // units and show 0.975 of the picture.
    const float shown = reach * density / corner.size.x;
    const float x[] = {place.min.x, place.min.x + reach, place.max.x - reach, place.max.x};
    const float y[] = {place.min.y, place.min.y + reach, place.max.y - reach, place.max.y};
    const Vec2 inner = corner.uv.min + (corner.uv.max - corner.uv.min) * shown;
    // The far side runs backwards, so that one corner, mirrored, serves all four.
    const float u[] = {corner.uv.min.x, inner.x, inner.x, corner.uv.min.x};
    const float v[] = {corner.uv.min.y, inner.y, inner.y, corner.uv.min.y};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            const bool isEmpty = row == 1 && column == 1 && edge.border > 0;
            if (isEmpty || x[column + 1] <= x[column] || y[row + 1] <= y[row]) continue;
            quad(*corner.texture, {{x[column], y[row]}, {x[column + 1], y[row + 1]}},
                 {{u[column], v[row]}, {u[column + 1], v[row + 1]}}, colour);
        }
}
