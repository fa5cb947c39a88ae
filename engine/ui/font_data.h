#pragma once
#include <unordered_map>
#include <vector>

#include "engine/ui/face.h"
#include "engine/ui/font.h"

struct Font::Data {
    std::string name;

    // Set by the file.
    std::vector<std::string> families;
    int weight = 400, boldWeight = 700;
    float size = 1;           // for fonts whose letters are small for their size
    float lineHeight = 1.3f;  // in sizes
    float spacing = 0;        // between letters, in hundredths of their size

    /// Where a character comes from, or none when the machine can't show it.
    Face* faceFor(char32_t code, bool bold);
    /// Of the first family: lines are centred on their capitals.
    float capitalHeight();

private:
    struct Weight {
        std::vector<Face*> faces;
        std::unordered_map<char32_t, Face*> strays;  // characters that no family has
        bool isOpen = false;
    };
    Weight& open(bool bold);
    Weight weights[2];
};

struct GlyphSheet::Data {
    enum class Shape { round, key };
    struct Glyph {
        std::string label;
        std::string name;  // empty: the label
        Shape shape = Shape::round;
        Colour colour = Colour::white;  // of the label and the rim
    };
    std::string name;
    Font font;
    std::vector<Glyph> glyphs;
};
ENUM_NAMES(GlyphSheet::Data::Shape, "round", "key")
