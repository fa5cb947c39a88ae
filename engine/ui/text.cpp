#include "engine/ui/text.h"

#include "engine/ui/brush.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text_layout.h"

COMPONENT(Text, CanvasElement,
          FIELDS(text, font, glyphs, size, smallestSize, lineHeight, spacing, wraps, fits, align,
                 height))

namespace {

int layouts = 0;

/// How one character departs from the rest.
struct Look {
    float alpha = 1;
    std::optional<Colour> colour;
    Vec2 offset{0};
};

}  // namespace

struct Text::Layout {
    std::string text;
    TextStyle style;
    TextLayout result;
    std::vector<Look> looks;  // empty: none departs

    // For how many pixels a unit the letters were last drawn, and would have been in the picture
    // before. Letters of a text that is growing or shrinking aren't drawn anew for each size.
    float restingScale = 0, lastScale = 0;

    Look* look(int index) {
        if (index < 0 || index >= int(result.characters.size())) return nullptr;
        if (looks.empty()) looks.resize(result.characters.size());
        return &looks[std::size_t(index)];
    }
};

Text::Text() = default;
Text::~Text() = default;

Text::Layout& Text::layout() const {
    static const Font usual = Font::find("default");
    const CanvasArea area = Rectangle::areaOf(object());
    const TextStyle style{.font = font ? font : usual,
                          .glyphs = glyphs,
                          .size = size,
                          .smallestSize = smallestSize,
                          .lineHeight = lineHeight,
                          .spacing = spacing,
                          .wraps = wraps,
                          .align = align,
                          .height = height,
                          .lower = area.min,
                          .upper = area.max};
    if (!laidOut) laidOut = std::make_unique<Layout>();
    Layout& is = *laidOut;
    if (is.style == style && is.text == text) return is;
    // A new place or size of the same letters keeps their looks.
    if (is.text != text) is.looks.clear();
    is.text = text;
    is.style = style;
    layOut(text, style, is.result);
    ++layouts;
    return is;
}

int Text::layoutCount() { return layouts; }
Vec2 Text::measured() const { return layout().result.measured; }
int Text::lineCount() const { return layout().result.lines; }
int Text::characterCount() const { return int(layout().result.characters.size()); }

const TextCharacter& Text::character(int index) const {
    static const TextCharacter none;
    const auto& all = layout().result.characters;
    return index >= 0 && index < int(all.size()) ? all[std::size_t(index)] : none;
}

void Text::setAlpha(int index, float alpha) {
    if (Look* look = layout().look(index)) look->alpha = alpha;
}
void Text::setColour(int index, Colour wanted) {
    if (Look* look = layout().look(index)) look->colour = wanted;
}
void Text::setOffset(int index, Vec2 offset) {
    if (Look* look = layout().look(index)) look->offset = offset;
}
void Text::resetCharacters() { layout().looks.clear(); }

namespace {

/// Draws the letters of one text.
class Writer {
public:
    Writer(const Text& text, const CanvasPass& pass, float restingScale, bool isStill)
        : matrix(text.object().toWorld()), scale(restingScale), brush(pass) {
        const bool isUpright = matrix[0].y == 0 && matrix[1].x == 0 && matrix[0].x > 0 &&
                               std::abs(matrix[0].x - matrix[1].y) < 1e-4f * matrix[0].x;
        // Letters at rest on the screen stand on whole pixels, as sharp as they can be.
        onPixels = !pass.seenBy && isUpright && isStill;
        Mat4 depth(1);
        depth[3].z = matrix[3].z;
        pass.to.setMatrix(onPixels ? depth : matrix);
    }

    void letter(Face& face, std::uint32_t glyph, Vec2 at, float size, Colour colour) {
        constexpr float largest = 300;  // in pixels; still larger letters are stretched
        const float pixels = std::min(size * scale, largest);
        const float steps = std::max(std::round(pixels * 4), 4.0f) / 4;
        PictureAtlas& atlas = PictureAtlas::get();
        if (onPixels && pixels < largest) {
            const Vec2 place(matrix * Vec4(at, 0, 1));
            const float quarters = std::floor(place.x * 4 + 0.5f);
            const float whole = std::floor(quarters / 4);
            const auto& picture = atlas.letter(face, glyph, steps, int(quarters - whole * 4));
            if (!picture.texture) return;
            const Vec2 corner = Vec2(whole, std::round(place.y)) + picture.offset;
            brush.quad(*picture.texture, {corner, corner + picture.size}, upright(picture), colour);
        } else {
            const auto& picture = atlas.letter(face, glyph, steps, 0);
            if (!picture.texture) return;
            const float unit = size / steps;
            const Vec2 corner = at + picture.offset * unit;
            brush.quad(*picture.texture, {corner, corner + picture.size * unit}, upright(picture),
                       colour);
        }
    }

    void area(CanvasArea place, Brush::Edge edge, Colour colour) {
        if (!onPixels) return brush.area(place, edge, scale, colour);
        const auto there = [&](Vec2 at) { return glm::round(Vec2(matrix * Vec4(at, 0, 1))); };
        brush.area({there(place.min), there(place.max)},
                   {edge.rounding * scale, edge.softness * scale, edge.border * scale}, 1, colour);
    }

private:
    /// Letters are kept with their top row first.
    static CanvasArea upright(const PictureAtlas::Picture& picture) {
        return {{picture.uv.min.x, picture.uv.max.y}, {picture.uv.max.x, picture.uv.min.y}};
    }

    const Mat4& matrix;
    float scale;
    bool onPixels = false;
    Brush brush;
};

}  // namespace

void Text::draw(const CanvasPass& pass) {
    Layout& is = layout();
    const float scale = pass.pixelsPerUnit(object());
    if (is.result.characters.empty() || colour.a * pass.alpha <= 0 || !(scale > 0)) return;

    const bool isStill = scale == is.lastScale;
    is.lastScale = scale;
    constexpr float tooCoarse = 1.5f;
    if (pass.seenBy)
        is.restingScale = std::exp2(std::ceil(std::log2(scale) * 2) / 2);
    else if (isStill || scale > is.restingScale * tooCoarse)
        is.restingScale = scale;

    pass.to.setMaterial(material);
    Writer writer(*this, pass, is.restingScale, isStill);
    const auto seen = [&](int character, const std::optional<Colour>& own) {
        const auto index = std::size_t(character);
        const Look look = is.looks.empty() ? Look() : is.looks[index];
        Colour result = look.colour ? *look.colour
                        : own       ? *own
                                    : is.result.colours[index].value_or(colour);
        // What has a colour of its own still fades with the text.
        if (look.colour || own || is.result.colours[index]) result.a *= colour.a;
        result.a *= look.alpha * pass.alpha;
        return result;
    };
    const auto placeOf = [&](int character) {
        const auto index = std::size_t(character);
        return is.result.characters[index].place +
               (is.looks.empty() ? Vec2(0) : is.looks[index].offset);
    };

    for (const TextCap& cap : is.result.caps) {
        const Vec2 at = placeOf(cap.character);
        const CanvasArea place{at + cap.area.min, at + cap.area.max};
        const Colour rim = seen(cap.character, cap.colour);
        constexpr float rimWidth = 0.06f;
        const float border = rimWidth * (place.max.y - place.min.y);
        writer.area(place, {.rounding = cap.rounding}, Colour(0.08f, 0.08f, 0.1f, 0.85f * rim.a));
        writer.area(place, {.rounding = cap.rounding, .border = border}, rim);
    }
    for (const TextGlyph& glyph : is.result.glyphs) {
        const Colour ink = seen(glyph.character, glyph.colour);
        if (ink.a <= 0) continue;
        const Vec2 at = placeOf(glyph.character) + glyph.offset;
        if (glyph.face) {
            writer.letter(*glyph.face, glyph.id, at, glyph.size, ink);
        } else {
            const Vec2 box = glyph.size * Vec2(0.5f, 0.7f);
            writer.area({at, at + box}, {.border = 0.05f * glyph.size}, ink);
        }
    }
}
