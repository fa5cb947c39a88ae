/*
 * Draws laid out text on a canvas and keeps the layout, so that an unchanged text isn't laid out
 * again. Measures, character queries, overrides and draw() go through layout(), which compares
 * text and style with those of the last time and calls layOut() only when one differs. draw() then
 * chooses the scale at which letters are rasterised and hands the ground, the caps and the glyphs
 * to a Writer, in this order. The Writer takes letter pictures from the PictureAtlas and draws
 * them as quads, aligned to whole pixels when the text stands upright and still.
 */
#include "engine/ui/text.h"

#include "engine/ui/brush.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text_layout.h"

COMPONENT(Text, CanvasElement,
          FIELDS(text, font, glyphs, size, smallestSize, lineHeight, spacing, wraps, fits, cuts,
                 tags, dusk, align, height))

namespace {

int layouts = 0;

/// Overrides for one character.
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
    std::vector<Look> looks;  // empty: no overrides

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
    const CanvasArea area = Rectangle::areaOf(object());
    const TextStyle style{.font = font,
                          .glyphs = glyphs,
                          .size = size,
                          .smallestSize = smallestSize,
                          .lineHeight = lineHeight,
                          .spacing = spacing,
                          .wraps = wraps,
                          .cuts = cuts,
                          .tags = tags,
                          .align = align,
                          .height = height,
                          .lower = area.min,
                          .upper = area.max};
    if (!laidOut) laidOut = std::make_unique<Layout>();
    Layout& is = *laidOut;
    // The style holds the edges of the rectangle too, so a resized rectangle leads to a new layout
    // without anybody having to report it.
    if (is.style == style && is.text == text) return is;
    // A new layout of the same characters keeps their overrides.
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
    // Returned by reference for an index outside the text, so it has to outlive the call.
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

namespace {

/// Draws the letters of one text, on the screen in pixels, else in the text's own places.
class Writer {
public:
    Writer(const Text& text, const CanvasPass& pass, float pixelsPerUnit, bool isStill)
        : matrix(pass.matrixOf(text.object())), scale(pixelsPerUnit), brush(pass) {
        // Pixels can be aligned only where the text's axes are those of the screen: not turned,
        // not mirrored, and scaled alike both ways.
        const bool isUpright = matrix[0].y == 0 && matrix[1].x == 0 && matrix[0].x > 0 &&
                               std::abs(matrix[0].x - matrix[1].y) < 1e-4f * matrix[0].x;
        inPixels = !pass.seenBy && isUpright && isStill;
        // In pixels toCanvas() applies the matrix to each place itself. The pass then gets only
        // the depth, or the letters would be moved twice.
        Mat4 depth(1);
        depth[3].z = matrix[3].z;
        pass.setMatrix(inPixels ? depth : matrix);
    }

    /// Text that doesn't move is aligned to whole pixels, to be sharp.
    void letter(Face& face, std::uint32_t glyph, Vec2 at, float size, Colour colour, bool rests) {
        if (!(size > 0)) return;
        constexpr float largest = 300;  // in pixels; still larger letters are stretched
        // Quarter steps limit how many sizes the atlas has to hold. 18.3 pixels are rasterised at
        // 18.25, and `pixel` below stretches the picture by the small rest, unless the letter is
        // sharp.
        const float pixels = std::round(std::clamp(size * scale, 1.0f, largest) * 4) / 4;
        const bool isSharp = inPixels && rests && pixels < largest;
        Vec2 place = toCanvas(at);
        float quarters = 0, pixel = size * (inPixels ? scale : 1) / pixels;
        if (isSharp) {
            // A place of 10.6 becomes 10.5: the quad starts at pixel 10 and shows the picture for
            // 2 quarters. Rounding comes before the floor, so 10.9 becomes pixel 11 with 0
            // quarters, and quarters stay between 0 and 3.
            const float left = std::round(place.x * 4) / 4;
            place = {std::floor(left), std::round(place.y)};
            quarters = (left - place.x) * 4;
            // One pixel of the picture for one on the screen; a stretched letter would blur.
            pixel = 1;
        }
        const auto& picture = PictureAtlas::get().letter(face, glyph, pixels, int(quarters));
        if (!picture.texture) return;
        const Vec2 corner = place + picture.offset * pixel;
        // Letters are kept with their top row first.
        const CanvasArea uv{{picture.uv.min.x, picture.uv.max.y},
                            {picture.uv.max.x, picture.uv.min.y}};
        brush.quad(*picture.texture, {corner, corner + picture.size * pixel}, uv, colour);
    }

    void area(CanvasArea place, Brush::Edge edge, Colour colour) {
        if (!inPixels) return brush.area(place, edge, scale, colour);
        // The place is in pixels already, so the edge's measures are scaled here and the brush
        // gets a scale of 1.
        brush.area({glm::round(toCanvas(place.min)), glm::round(toCanvas(place.max))},
                   {edge.rounding * scale, edge.softness * scale, edge.border * scale}, 1, colour);
    }

private:
    Vec2 toCanvas(Vec2 at) const { return inPixels ? Vec2(matrix * Vec4(at, 0, 1)) : at; }

    const Mat4 matrix;
    float scale;
    bool inPixels = false;
    Brush brush;
};

/// Around all visible letters, with room to fade out.
CanvasArea groundOf(const TextLayout& letters, float room) {
    // Starts inside out, so that the first visible character sets both corners.
    CanvasArea ground{Vec2(INFINITY), Vec2(-INFINITY)};
    for (const TextCharacter& one : letters.characters) {
        if (!one.isVisible) continue;
        constexpr float capitals = 0.7f;
        ground.min = glm::min(ground.min, one.place);
        ground.max = glm::max(ground.max, one.place + Vec2(one.width, capitals * one.size));
    }
    return {ground.min - room, ground.max + room};
}

}  // namespace

void Text::draw(const CanvasPass& pass) {
    Layout& is = layout();
    const float scale = pass.pixelsPerUnit(object());
    if (is.result.characters.empty() || colour.a * pass.alpha <= 0 || !(scale > 0)) return;

    // A lastScale of 0 means never drawn, which counts as still. Afterwards the scale must be
    // exactly that of the drawing before.
    const bool isStill = scale == is.lastScale || is.lastScale == 0;
    is.lastScale = scale;
    constexpr float tooCoarse = 1.5f;
    if (pass.seenBy) {
        // Rounded up to the next half power of two, so that a gliding scale asks for few sizes:
        // 2.5 becomes about 2.83, and 3 becomes 4.
        is.restingScale = std::exp2(std::ceil(std::log2(scale) * 2) / 2);
    } else if (isStill) {
        is.restingScale = scale;
    } else if (scale > is.restingScale * tooCoarse) {
        // A growing text is rasterised at its final size at once.
        const Canvas* canvas = Canvas::of(object());
        // Up to 1.5 times the resting scale the old pictures are stretched. A text first drawn at
        // 0.2 on a canvas with a scale of 1 is thus rasterised anew just above 0.3, and at 1
        // straight away. A shrinking text keeps the pictures it has.
        is.restingScale = std::max(scale, canvas ? canvas->scale() : 1);
    }

    pass.to.setMaterial(material);
    Writer writer(*this, pass, is.restingScale, isStill);
    const auto lookOf = [&](int character) {
        return is.looks.empty() ? Look() : is.looks[std::size_t(character)];
    };
    const auto fade = [&](Colour own, const Look& look) {
        return own.withAlpha(own.a * colour.a * look.alpha * pass.alpha);
    };

    // Drawn before everything else, so that caps and letters lie on it.
    if (dusk.a > 0)
        writer.area(groundOf(is.result, size), {.softness = 2 * size}, fade(dusk, Look()));
    for (const TextCap& cap : is.result.caps) {
        const Look look = lookOf(cap.character);
        const Vec2 at = is.result.characters[std::size_t(cap.character)].place + look.offset;
        const CanvasArea place{at + cap.area.min, at + cap.area.max};
        constexpr float rimWidth = 0.06f;
        // A cap 50 high gets a rim of 3. The dark ground is filled first and the rim in the cap's
        // own colour goes over it.
        const float border = rimWidth * (place.max.y - place.min.y);
        constexpr Colour ground{0.08f, 0.08f, 0.1f, 0.85f};
        writer.area(place, {.rounding = cap.rounding}, fade(ground, look));
        writer.area(place, {.rounding = cap.rounding, .border = border}, fade(cap.colour, look));
    }
    for (const TextGlyph& glyph : is.result.glyphs) {
        const auto character = std::size_t(glyph.character);
        const Look look = lookOf(glyph.character);
        // The first that is set wins: the glyph's own colour, as on a cap's label, then the
        // override, then the tag's, then the text's. The last is made opaque because fade()
        // multiplies by colour.a anyway; at 0.5 it would otherwise end up at 0.25.
        const Colour own = glyph.colour ? *glyph.colour
                           : look.colour
                               ? *look.colour
                               : is.result.colours[character].value_or(colour.withAlpha(1));
        const Colour ink = fade(own, look);
        if (ink.a <= 0) continue;
        const Vec2 at = is.result.characters[character].place + look.offset + glyph.offset;
        if (glyph.face) {
            // A letter with an offset doesn't rest. It is placed between pixels, so that it shakes
            // or waves smoothly instead of jumping from pixel to pixel.
            writer.letter(*glyph.face, glyph.id, at, glyph.size, ink, look.offset == Vec2(0));
        } else {
            // No font had a face for this character, so an empty box stands for it. It is half a
            // size wide, within the 0.6 that the layout keeps free.
            const Vec2 box = glyph.size * Vec2(0.5f, 0.7f);
            writer.area({at, at + box}, {.border = 0.05f * glyph.size}, ink);
        }
    }
}
