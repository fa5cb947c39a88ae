#pragma once
#include <memory>
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/font.h"

/// A character as it stands in a laid out text. Tags are no characters; a <sprite=n> is one.
struct TextCharacter {
    char32_t code = 0;
    int source = 0;  // its position in the text as written, tags included, in characters
    int line = 0;
    Vec2 place{0};  // the left end of its base line, in the element's own places
    float width = 0;
    float size = 0;
    bool isVisible = false;  // no blank, no line end
};

/// Writes in the object's Rectangle; without one, around the object in lines as long as they are.
///
/// Tags: <b>bold</b>  <size=28>larger</size>  <color=#ffcc66>warm</color>  <sprite=3>, in small or
/// capital letters. Whatever is no tag is shown as it is written.
///
/// The fields can be changed at any time; measures and characters always answer for the present
/// ones, also when nothing is drawn. A text that hasn't changed isn't laid out again.
class Text : public CanvasElement {
public:
    std::string text;
    Font font;               // none: the font "default"
    GlyphSheet glyphs;       // where <sprite=n> comes from
    float size = 32;         // of the letters, in the canvas's units
    float smallestSize = 0;  // above 0: shrinks down to this size to fit its rectangle
    float lineHeight = 1;    // of the font's own
    float spacing = 0;       // between letters, in hundredths of their size
    bool wraps = true;
    bool fits = false;  // the rectangle gets the text's size; only its height when lines wrap in it
    bool cuts = false;  // ends in an ellipsis where it wouldn't fit its rectangle even so
    bool tags = true;   // false for what comes from outside, as a player's name: shown as written

    /// A soft ground on which the letters can be read wherever they stand; none by itself.
    Colour dusk = Colour::clear;

    enum class Align { left, centre, right };
    enum class Height { top, middle, bottom };
    Align align = Align::left;
    Height height = Height::top;

    /// What the lines take up.
    Vec2 measured() const;
    float measuredWidth() const { return measured().x; }
    int lineCount() const;

    int characterCount() const;
    const TextCharacter& character(int index) const;

    // Each character can look and stand on its own until the text changes: for letters that appear
    // one by one, shake or wave. A position outside the text is ignored.
    void setAlpha(int index, float alpha);
    void setColour(int index, Colour colour);
    void setOffset(int index, Vec2 offset);

    /// How many texts have been laid out since the start: stands still while nothing changes.
    static int layoutCount();

    Text();
    ~Text() override;
    void draw(const CanvasPass& pass) override;

private:
    struct Layout;
    Layout& layout() const;
    mutable std::unique_ptr<Layout> laidOut;
};
ENUM_NAMES(Text::Align, "left", "centre", "right")
ENUM_NAMES(Text::Height, "top", "middle", "bottom")
