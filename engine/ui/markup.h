#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/maths.h"

/// A character of a text after its tags have been read.
struct MarkedCharacter {
    static constexpr char32_t spriteCode = 0xFFFC;

    char32_t code = 0;
    int source = 0;   // its position in the text as written
    int sprite = -1;  // number in the glyph sheet; code is then spriteCode
    float size = 0;
    bool isBold = false;
    std::optional<Colour> colour;
};

/// Reads the tags described in text.h. `to` is emptied first, and keeps its memory.
void readMarkup(std::string_view text, float size, std::vector<MarkedCharacter>& to);
/// The same for a text without tags.
void readPlain(std::string_view text, float size, std::vector<MarkedCharacter>& to);
