/*
 * Turns a text into placed characters, glyphs and caps. layOut() runs a Typesetter, which reads
 * the text into marked characters, shapes them on one endless line, breaks that into lines and, if
 * the style asks for it, shrinks or cuts what doesn't fit. place() comes last, since each
 * typeset() builds the characters anew without places. Line breaks are tried at several scales on
 * unscaled widths, and shrink() multiplies the chosen scale in once at the end. The working
 * buffers are shared by all Typesetters, so only one may run at a time.
 */
#include "engine/ui/text_layout.h"

#include <cassert>

#include "engine/ui/font_data.h"
#include "engine/ui/markup.h"

namespace {

struct Line {
    int first = 0, end = 0;  // characters; a line end belongs to the line that it ends
    float width = 0;         // without the blanks at its end
    float size = 0;          // of its largest letters
};

bool isAmong(char32_t code, std::u32string_view set) { return set.find(code) != set.npos; }

// Control characters count as blank, line ends among them. 0xA0 is the no-break space: blank, but
// mayBreakBetween() doesn't end a line after it.
bool isBlank(char32_t code) { return code <= U' ' || code == 0xA0 || code == 0x3000; }

/// Han, kana and their marks: written without blanks, so a line may end between any two.
bool isUnspaced(char32_t code) {
    return (code >= 0x2E80 && code < 0xA000) || (code >= 0xF900 && code < 0xFB00) ||
           (code >= 0xFF00 && code < 0xFFF0) || code >= 0x20000;
}

/// Belongs to the character before it and has to come from the same font.
bool isAttached(char32_t code) {
    return (code >= 0x300 && code < 0x370) || (code >= 0xFE00 && code < 0xFE10) || code == 0x200D;
}

bool mayBreakBetween(char32_t before, char32_t after) {
    if (isBlank(after)) return false;  // a blank hangs over the end of its line
    if (isBlank(before)) return before != 0xA0;
    // After a dash a line may end only before something that sorts behind the digits: "well-known"
    // can be parted, "10-12" can't.
    if (isAmong(before, U"-–—/") && after > U'9') return true;
    if (!isUnspaced(before) && !isUnspaced(after)) return false;
    // Closing marks, small kana and the like may not begin a line, and opening brackets and quotes
    // may not end one. This matters only where at least one neighbour is unspaced; other pairs
    // were refused above.
    static constexpr std::u32string_view neverFirst =
        U"、。，．・：；？！）」』】》〉］｝ー々〜…‥ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ"
        U",.!?:;)]}%’”";
    static constexpr std::u32string_view neverLast = U"（「『【《〈［｛([{‘“";
    return !isAmong(after, neverFirst) && !isAmong(before, neverLast);
}

class Typesetter {
public:
    Typesetter(const TextStyle& style, TextLayout& to)
        : style(style), font(dataOf(style.font)), to(to) {}

    void run(std::string_view text) {
        style.tags ? readMarkup(text, style.size, marked) : readPlain(text, style.size, marked);
        typeset();
        // Shrinking was already tried within typeset(), so only what is too large even at the
        // smallest size is cut.
        if (style.cuts && !fits()) cut();
        place();
    }

private:
    void typeset() {
        to.characters.clear();
        to.colours.clear();
        to.glyphs.clear();
        to.caps.clear();
        for (const MarkedCharacter& one : marked) {
            to.characters.push_back({.code = one.code,
                                     .source = one.source,
                                     .size = one.size,
                                     .isVisible = !isBlank(one.code)});
            to.colours.push_back(one.colour);
        }
        shapeAll();
        breakLines(1);
        if (style.smallestSize > 0 && style.smallestSize < style.size && !fits()) shrink();
    }

    /// As many characters as there is room for, and an ellipsis.
    void cut() {
        // A copy of the whole text, since each trial overwrites `marked`.
        const std::vector<MarkedCharacter> all = marked;
        const auto keep = [&](std::size_t count) {
            marked.assign(all.begin(), all.begin() + std::ptrdiff_t(count));
            marked.push_back({.code = U'…', .source = int(count), .size = style.size});
            typeset();
        };
        // Halves the range between a count that fits and one that doesn't. Of 10 characters with
        // room for 6 and the ellipsis it tries 5, 7 and 6. Each trial is typeset in full, because
        // the ellipsis can change where lines break.
        std::size_t fitting = 0, tooMany = all.size();
        while (tooMany - fitting > 1) {
            const std::size_t between = (fitting + tooMany) / 2;
            keep(between);
            (fits() ? fitting : tooMany) = between;
        }
        // The last trial may have been one too long, so the best count is typeset again. Where
        // nothing fits, the ellipsis stands alone.
        keep(fitting);
    }

    static Font::Data& dataOf(const Font& font) {
        // Looked up at the first use, not at the start of the program, and then kept.
        static const Font usual = Font::find("default");
        Font::Data* data = font ? font.get() : usual.get();
        assert(data);  // also for a font that has no file
        return *data;
    }

    // --- Glyphs and the width of each character, on one endless line.

    void shapeAll() {
        const int count = int(marked.size());
        for (int first = 0, end; first < count; first = end) {
            end = first + 1;
            const MarkedCharacter& one = marked[std::size_t(first)];
            if (one.sprite >= 0) {
                addSprite(first);
            } else if (one.code >= U' ') {
                // Characters below the blank, such as line ends, get neither a glyph nor a width,
                // but they end the run before them.
                Face* face = font.faceFor(one.code, one.isBold);
                while (end < count && joins(first, end, face)) ++end;
                shape(first, end, face);
            }
        }
    }

    bool joins(int first, int next, const Face* face) {
        const MarkedCharacter& a = marked[std::size_t(first)];
        const MarkedCharacter& b = marked[std::size_t(next)];
        if (b.sprite >= 0 || b.code < U' ' || b.size != a.size || b.isBold != a.isBold)
            return false;
        // A run is shaped in one go and so needs one face, size and weight. Attached marks skip
        // the question for the face: from another font they would be shaped apart from their
        // letter.
        return isAttached(b.code) || font.faceFor(b.code, b.isBold) == face;
    }

    void shape(int first, int end, Face* face) {
        const float size = marked[std::size_t(first)].size;
        // Spacing is in hundredths of the size: 5 at a size of 32 adds 1.6 after each character.
        const float space = (font.spacing + style.spacing) / 100 * size;
        if (!face) {
            constexpr float boxWidth = 0.6f;
            for (int i = first; i < end; ++i) {
                to.glyphs.push_back({.character = i, .size = size});
                to.characters[std::size_t(i)].width = boxWidth * size + space;
            }
            return;
        }
        piece.clear();
        for (int i = first; i < end; ++i) piece += marked[std::size_t(i)].code;
        shaped.clear();
        face->shape(piece, shaped);

        const float em = size * font.size;
        for (const Face::Glyph& glyph : shaped) {
            // The face counts characters from the start of the piece, so `first` is added to find
            // them in the text.
            TextCharacter& character =
                to.characters[std::size_t(first) + std::size_t(glyph.character)];
            // A character may consist of several glyphs. Its width so far is where the next of
            // them begins.
            const Vec2 offset = glyph.offset * em + Vec2(character.width, 0);
            to.glyphs.push_back({.face = face,
                                 .id = glyph.id,
                                 .character = first + glyph.character,
                                 .offset = offset,
                                 .size = em});
            character.width += glyph.advance * em;
        }
        // A character without width was merged into a neighbour, as in a ligature, or sits on it
        // as a mark. Spacing there would tear a gap into the joined shape.
        for (int i = first; i < end; ++i)
            if (to.characters[std::size_t(i)].width > 0)
                to.characters[std::size_t(i)].width += space;
    }

    void addSprite(int index) {
        const MarkedCharacter& one = marked[std::size_t(index)];
        const GlyphSheet::Data* sheet = style.glyphs.get();
        GlyphSheet::Data::Glyph cap{"?"};  // a number that the sheet doesn't have
        if (sheet && one.sprite < int(sheet->glyphs.size()))
            cap = sheet->glyphs[std::size_t(one.sprite)];
        const std::string& name = cap.name.empty() ? cap.label : cap.name;
        const std::string local = GlyphSheet::translated ? GlyphSheet::translated(name) : "";
        const bool isLocal = !local.empty() && GlyphSheet::letters;
        Font::Data& letters = sheet ? dataOf(isLocal ? GlyphSheet::letters : sheet->font) : font;

        constexpr float capHeight = 1.16f, labelSize = 0.62f, sideRoom = 0.24f, margin = 0.08f;
        const float size = one.size, em = size * labelSize * letters.size;
        const std::size_t firstGlyph = to.glyphs.size();
        float labelWidth = 0;
        // Read into a buffer of its own, because `one` still refers into `marked`.
        readMarkup(local.empty() ? cap.label : local, em, label);
        for (const MarkedCharacter& letter : label) {
            Face* face = letters.faceFor(letter.code, true);
            // A letter that no face has is left out of the label; no box is drawn for it here.
            if (!face) continue;
            shaped.clear();
            face->shape({&letter.code, 1}, shaped);
            for (const Face::Glyph& glyph : shaped) {
                to.glyphs.push_back({.face = face,
                                     .id = glyph.id,
                                     .character = index,
                                     .offset = {labelWidth, 0},
                                     .size = em,
                                     .colour = cap.colour});
                labelWidth += glyph.advance * em;
            }
        }

        const float high = size * capHeight;
        const bool isRound = cap.shape == GlyphSheet::Data::Shape::round;
        // At a size of 32 a cap is 37.12 high. A label 40 wide gets 7.68 on each side, 55.36 in
        // all, while a short one still gets a cap as wide as it is high. A round cap is a circle
        // whatever its label.
        const float wide = isRound ? high : std::max(high, labelWidth + 2 * sideRoom * size);
        // The middle of the surrounding text's capitals, so that a cap stands level with the
        // letters beside it.
        const float middle = font.capitalHeight() * size / 2;
        const float left = margin * size;
        to.caps.push_back({.character = index,
                           .area = {{left, middle - high / 2}, {left + wide, middle + high / 2}},
                           .rounding = isRound ? high / 2 : high * 0.24f,
                           .colour = cap.colour});
        const Vec2 start(left + (wide - labelWidth) / 2,
                         middle - letters.capitalHeight() * size * labelSize / 2);
        // The label's width is known only now, so its glyphs, set out from 0, are moved to the
        // middle of the cap afterwards.
        for (std::size_t i = firstGlyph; i < to.glyphs.size(); ++i) to.glyphs[i].offset += start;
        to.characters[std::size_t(index)].width = wide + 2 * left;
    }

    // --- Lines. With a scale below 1 the letters are so much smaller.

    void breakLines(float newScale) {
        scale = newScale;
        // Without wrapping or without a rectangle the limit is 0, and only line ends break the
        // text.
        const float limit = style.wraps ? style.upper.x - style.lower.x : 0;
        lines.assign(1, {});
        float width = 0;   // of the line so far, blanks included
        int breakAt = -1;  // the last place where the line may end
        const int count = int(to.characters.size());
        for (int i = 0; i < count; ++i) {
            const TextCharacter& one = to.characters[std::size_t(i)];
            if (i > lines.back().first && mayBreakBetween(codeAt(i - 1), one.code)) breakAt = i;
            width += one.width * scale;
            constexpr float tolerance = 0.01f;
            // Blanks may hang over the edge, and a line keeps at least one character however
            // narrow the room, or the loop would never get on.
            if (limit > 0 && one.isVisible && width > limit + tolerance && i > lines.back().first) {
                // Goes back to the last place for a break, or parts the word if this line has
                // none. Take "ab cd" with 10 for each character and a limit of 45: d reaches 50,
                // so the line ends before c, the width restarts at 10 with c, and d is measured
                // again.
                i = breakAt > lines.back().first ? breakAt : i;
                endLine(i);
                width = to.characters[std::size_t(i)].width * scale;
            }
            if (one.code == U'\n') {
                // The line end stays on the line that it ends. A text that closes with one
                // therefore has an empty last line.
                endLine(i + 1);
                width = 0;
            }
        }
        lines.back().end = count;
        measureLines();
    }

    char32_t codeAt(int index) const { return to.characters[std::size_t(index)].code; }

    void endLine(int end) {
        lines.back().end = end;
        lines.push_back({.first = end});
    }

    void measureLines() {
        to.measured = {};
        for (Line& line : lines) {
            line.size = line.width = 0;
            float width = 0;
            for (int i = line.first; i < line.end; ++i) {
                const TextCharacter& one = to.characters[std::size_t(i)];
                width += one.width * scale;
                // The width stops at the last visible character, so blanks at the end don't push
                // centred or right aligned lines aside.
                if (one.isVisible) line.width = width;
                line.size = std::max(line.size, one.size);
            }
            // Only a line without characters has no size yet. It gets the height of the text's
            // plain letters.
            if (line.size == 0) line.size = style.size;
            to.measured.x = std::max(to.measured.x, line.width);
            to.measured.y += heightOf(line);
        }
        if (to.characters.empty()) to.measured = {};
        to.lines = to.characters.empty() ? 0 : int(lines.size());
    }

    float heightOf(const Line& line) const {
        return line.size * scale * font.lineHeight * style.lineHeight;
    }

    bool fits() const {
        // No room in a direction means no limit there, as for a text without a rectangle. The
        // tolerance absorbs the rounding of summed widths.
        const Vec2 room = style.upper - style.lower;
        constexpr float tolerance = 0.01f;
        return (room.x <= 0 || to.measured.x <= room.x + tolerance) &&
               (room.y <= 0 || to.measured.y <= room.y + tolerance);
    }

    void shrink() {
        // The full size is known to be too large, and the smallest is taken even if it doesn't fit
        // either. Seven halvings leave 1/128 of the range: from 16 to 32 that is an eighth of a
        // unit.
        float fitting = style.smallestSize / style.size, tooLarge = 1;
        for (int i = 0; i < 7; ++i) {
            const float between = (fitting + tooLarge) / 2;
            breakLines(between);
            (fits() ? fitting : tooLarge) = between;
        }
        // The last trial may have been too large, so the lines are broken again at the scale that
        // is kept.
        breakLines(fitting);
        // Must come after the last breakLines(), which multiplies by the scale itself. Line sizes
        // stay unscaled, so heightOf() and place() still apply it to them.
        for (TextCharacter& one : to.characters) {
            one.width *= scale;
            one.size *= scale;
        }
        for (TextGlyph& glyph : to.glyphs) {
            glyph.offset *= scale;
            glyph.size *= scale;
        }
        for (TextCap& cap : to.caps) {
            cap.area = {cap.area.min * scale, cap.area.max * scale};
            cap.rounding *= scale;
        }
    }

    void place() {
        // Negative when the text is taller than its rectangle: it then hangs over at the bottom,
        // on both sides or at the top, depending on the height setting.
        const float room = style.upper.y - style.lower.y - to.measured.y;
        float top = style.upper.y;
        if (style.height == Text::Height::middle) top -= room / 2;
        if (style.height == Text::Height::bottom) top -= room;
        int number = 0;
        for (const Line& line : lines) {
            // Capitals stand in the middle of their line, so that labels sit well in buttons.
            const float high = heightOf(line);
            const float capitals = font.capitalHeight() * line.size * scale;
            Vec2 at(style.lower.x, top - (high + capitals) / 2);
            const float left = style.upper.x - style.lower.x - line.width;
            if (style.align == Text::Align::centre) at.x += left / 2;
            if (style.align == Text::Align::right) at.x += left;
            for (int i = line.first; i < line.end; ++i) {
                TextCharacter& one = to.characters[std::size_t(i)];
                one.place = at;
                one.line = number;
                // Widths already include the scale here, since shrink() multiplied it in.
                at.x += one.width;
            }
            top -= high;
            ++number;
        }
    }

    const TextStyle& style;
    Font::Data& font;
    TextLayout& to;
    float scale = 1;

    // Reused for every text to avoid allocations.
    static inline std::vector<MarkedCharacter> marked, label;
    static inline std::vector<Face::Glyph> shaped;
    static inline std::vector<Line> lines;
    static inline std::u32string piece;
};

}  // namespace

void layOut(std::string_view text, const TextStyle& style, TextLayout& to) {
    Typesetter(style, to).run(text);
}
