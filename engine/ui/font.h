#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/field.h"

/// The letters of a text: assets/fonts/NAME.json says which of the machine's fonts to take.
///
///     {"families": ["EB Garamond", "Noto Serif CJK JP"], "weight": 400, "boldWeight": 700,
///      "size": 1, "lineHeight": 1.2, "spacing": 0}
///
/// A letter comes from the first family that has it, else from whatever font of the machine does.
/// A handle: copies refer to the same font.
class Font {
public:
    Font() = default;
    Font(std::nullptr_t) {}

    /// Cached. A missing or broken file logs an error and gives the system's default font.
    static Font find(std::string_view name);

    const std::string& name() const;
    explicit operator bool() const { return data != nullptr; }
    friend bool operator==(const Font&, const Font&) = default;

    struct Data;
    Data* get() const { return data.get(); }

private:
    std::shared_ptr<Data> data;
};

/// The small pictures that a text names by number: <sprite=3>. assets/glyphs/NAME.json describes
/// them as key caps, each with a label and a shape ("round" or "key"):
///
///     {"font": "default", "glyphs": [{"label": "A", "shape": "round", "colour": "#6fbf73"}]}
///
/// A "name" is for code that looks for a picture by it; without one the label serves.
class GlyphSheet {
public:
    /// The label in the player's language, by the picture's name; empty: that of the file.
    static inline std::string (*translated)(const std::string& name) = nullptr;
    /// The letters of those labels; none: the sheet's.
    static inline Font letters;
    /// Texts are laid out anew when it changes.
    static inline int language = 0;

    GlyphSheet() = default;
    GlyphSheet(std::nullptr_t) {}
    static GlyphSheet find(std::string_view name);

    const std::string& name() const;
    int count() const;
    /// Its number, or -1.
    int numberOf(std::string_view glyph) const;
    explicit operator bool() const { return data != nullptr; }
    friend bool operator==(const GlyphSheet&, const GlyphSheet&) = default;

    struct Data;
    Data* get() const { return data.get(); }

private:
    std::shared_ptr<Data> data;
};

/// Scene data names them: "title".
template <>
struct FieldTraits<Font> {
    static void read(Font& field, const Json& from, FieldSource& source);
    static void print(const Font& field, std::string& to);
};
template <>
struct FieldTraits<GlyphSheet> {
    static void read(GlyphSheet& field, const Json& from, FieldSource& source);
    static void print(const GlyphSheet& field, std::string& to);
};
