#pragma once
#include <string_view>
#include <vector>

#include "engine/ui/face.h"
#include "engine/ui/text.h"

/// The settings that affect the layout of a text.
struct TextStyle {
    Font font;  // none: "default"
    GlyphSheet glyphs;
    int labels = GlyphSheet::language;
    float size = 0, smallestSize = 0, lineHeight = 1, spacing = 0;
    bool wraps = true;
    bool cuts = false;
    bool tags = true;
    Text::Align align = Text::Align::left;
    Text::Height height = Text::Height::top;
    Vec2 lower{0}, upper{0};  // the rectangle; without width or height it has no end there

    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

struct TextGlyph {
    Face* face = nullptr;  // none: the machine has no picture of the character
    std::uint32_t id = 0;
    int character = 0;
    Vec2 offset{0};  // from the character's place
    float size = 0;
    std::optional<Colour> colour;  // else the character's
};

/// The key cap behind a <sprite=n>.
struct TextCap {
    int character = 0;
    CanvasArea area;  // from the character's place
    float rounding = 0;
    Colour colour;
};

struct TextLayout {
    std::vector<TextCharacter> characters;
    std::vector<std::optional<Colour>> colours;  // of the characters, where a tag gives one
    std::vector<TextGlyph> glyphs;
    std::vector<TextCap> caps;
    int lines = 0;
    Vec2 measured{0};
};

void layOut(std::string_view text, const TextStyle& style, TextLayout& to);
