/*
 * Draws letters and rounded corners when they are first asked for, packs them into shared textures
 * and remembers where each one lies. letter and corner look up their key and call add only for a
 * new one; add fills the last page row by row. Entries aren't freed singly: clear drops all pages
 * and pictures together, because the pictures point to the pages' textures.
 */
#include "engine/ui/picture_atlas.h"

#include <cmath>

namespace {

constexpr int pageSize = 1024;
constexpr int gap = 1;  // pixels between entries, against bleeding
constexpr std::size_t mostPages = 8;

float smooth(float t) {
    t = clamp01(t);
    return t * t * (3 - 2 * t);
}

/// Coverage of a pixel by its distance to the edge.
float cover(float depth, float softness) {
    // A soft edge fades inwards, from nothing at the edge to full at a depth of `softness`. A hard
    // one is blended over one pixel, with half coverage at depth 0.
    return softness > 1 ? smooth(depth / softness) : clamp01(depth + 0.5f);
}

}  // namespace

PictureAtlas& PictureAtlas::get() {
    static auto& atlas = *new PictureAtlas;
    return atlas;
}

std::size_t PictureAtlas::KeyHash::operator()(const Key& key) const {
    std::size_t hash = std::hash<const void*>()(key.face) ^ key.glyph * 0x9E3779B97F4A7C15u;
    for (float measure : key.measures) hash = hash * 31 + std::hash<float>()(measure);
    return hash;
}

const PictureAtlas::Picture& PictureAtlas::letter(Face& face, std::uint32_t glyph, float pixelSize,
                                                  int quarter) {
    // The key holds the quarter and not the exact shift, which limits a glyph to one picture per
    // quarter pixel used. Corners have a null face and so can't be mistaken for letters.
    const auto [entry, isNew] = pictures.try_emplace({&face, glyph, {pixelSize, float(quarter)}});
    if (!isNew) return entry->second;
    const Face::Picture drawn = face.draw(glyph, pixelSize, float(quarter) / 4);
    // A glyph without pixels, such as a space, keeps an entry without a texture and isn't drawn
    // again.
    if (drawn.width > 0 && drawn.height > 0)
        entry->second = add(drawn.width, drawn.height, drawn.pixels.data());
    // From the top edge to the lower one: a top of 10 and a height of 14 give -4.
    entry->second.offset = {drawn.left, drawn.top - drawn.height};
    return entry->second;
}

const PictureAtlas::Picture& PictureAtlas::corner(const Corner& wanted) {
    const auto [entry, isNew] =
        pictures.try_emplace({nullptr, 0, {wanted.rounding, wanted.softness, wanted.border}});
    if (!isNew) return entry->second;

    // A soft edge needs a corner at least as round, or its diagonal would show.
    const float radius = std::max(wanted.rounding, wanted.softness);
    const int side = 2 + int(std::ceil(std::max(radius, wanted.border + wanted.softness)));
    drawing.clear();
    for (int row = 0; row < side; ++row)
        for (int column = 0; column < side; ++column) {
            const Vec2 at(float(column) + 0.5f, float(row) + 0.5f);
            const Vec2 toCentre = Vec2(radius) - at;
            // Within the rounded part the depth is measured from the circle, elsewhere from the
            // nearer straight edge. With a radius of 8 the outermost pixel has 8 - 10.6 = -2.6 and
            // stays empty.
            const float depth = toCentre.x > 0 && toCentre.y > 0 ? radius - glm::length(toCentre)
                                                                 : std::min(at.x, at.y);
            float covered = cover(depth, wanted.softness);
            // Takes away the same shape moved inwards by the border: with a hard border of 2, a
            // depth of 1 stays covered and a depth of 5 becomes empty.
            if (wanted.border > 0) covered *= 1 - cover(depth - wanted.border, wanted.softness);
            drawing.push_back(std::uint8_t(std::lround(covered * 255)));
        }
    entry->second = add(side, side, drawing.data());
    return entry->second;
}

PictureAtlas::Picture PictureAtlas::add(int width, int height, const std::uint8_t* pixels) {
    // Too large for a page: the result has no texture, and the callers keep it like any other.
    if (width + gap > pageSize || height + gap > pageSize) return {};
    Page* page = pages.empty() ? nullptr : &pages.back();
    if (page && page->left + width + gap > pageSize) {
        page->left = 0;
        page->top += page->rowHeight;
        page->rowHeight = 0;
    }
    if (!page || page->top + height + gap > pageSize) {
        // Pictures hold pointers to the textures of earlier pages, so adding a page must not move
        // those already there.
        page = &pages.emplace_back();
        page->texture = Texture::make(pageSize, pageSize, Texture::Format::alpha);
    }
    page->texture.update(page->left, page->top, width, height, pixels);

    Picture picture;
    picture.texture = &page->texture;
    picture.size = {width, height};
    const Vec2 first(page->left, page->top);
    picture.uv = {first / float(pageSize), (first + picture.size) / float(pageSize)};
    page->left += width + gap;
    page->rowHeight = std::max(page->rowHeight, height + gap);
    return picture;
}

void PictureAtlas::tidy() {
    // Clearing invalidates the references that letter and corner have returned, so this belongs
    // before a frame's drawing, not within it.
    if (pages.size() > mostPages) clear();
}

void PictureAtlas::clear() {
    pages.clear();
    pictures.clear();
}
