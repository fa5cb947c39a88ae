#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/core/maths.h"

/// An opened system font. Measures are in ems.
class Face {
public:
    struct Glyph {
        std::uint32_t id = 0;
        int character = 0;  // the first of those it shows
        Vec2 offset{0};
        float advance = 0;
    };
    /// Grey values, row by row from the top.
    struct Picture {
        int left = 0, top = 0;  // of its first pixel, from the glyph's place on the base line
        int width = 0, height = 0;
        std::span<const std::uint8_t> pixels;  // valid until the next picture is made
    };

    virtual ~Face() = default;
    virtual bool has(char32_t code) const = 0;
    virtual float capitalHeight() const = 0;
    /// Shapes a run of text. Without ligatures, so that each character has its own glyph wherever
    /// the script allows it.
    virtual void shape(std::u32string_view piece, std::vector<Glyph>& to) const = 0;
    /// `shift`: subpixel position, 0 to 1.
    virtual Picture draw(std::uint32_t glyph, float pixelSize, float shift) = 0;

    /// The closest to the weight (400 is regular, 700 bold) in a family; none when the machine
    /// doesn't have the family.
    static Face* find(const std::string& family, int weight);
    /// Whatever the machine has for a character (0: for plain text), or none.
    static Face* findFor(char32_t code, int weight);
};
