/*
 * Finds fonts of the machine with Fontconfig, shapes text with HarfBuzz and draws glyphs with
 * FreeType. Both searches build a pattern, take the closest match and check that it really has the
 * family or character asked for, else they return null. open() keeps one FontFile for each file
 * and index, so callers share faces and must not delete them. The glyph numbers from shape() are
 * those that draw() expects.
 */
#include "engine/ui/face.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include <hb.h>

#include <map>
#include <memory>

#include "engine/core/log.h"
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H

namespace {

// Owns the FreeType face it is given. shape() and draw() reuse members as working space, so one
// face can't serve two threads at once.
class FontFile final : public Face {
public:
    FontFile(FT_Face letters, const std::string& file, int index) : letters(letters) {
        hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
        hb_face_t* face = hb_face_create(blob, unsigned(index));
        shaper = hb_font_create(face);
        // Turns font units into parts of the font size: with 1000 units per em, an advance of 500
        // becomes 0.5.
        unit = 1.0f / float(hb_face_get_upem(face));
        // Only gives up this reference; the shaper holds its own to the face, and the face to the
        // blob.
        hb_face_destroy(face);
        hb_blob_destroy(blob);
        buffer = hb_buffer_create();

        const auto* table = static_cast<TT_OS2*>(FT_Get_Sfnt_Table(letters, FT_SFNT_OS2));
        // The table has this field only from version 2 on. Without it the default of 0.7 stays.
        if (table && table->version >= 2 && table->sCapHeight > 0)
            capitals = float(table->sCapHeight) * unit;
    }
    ~FontFile() override {
        hb_buffer_destroy(buffer);
        hb_font_destroy(shaper);
        FT_Done_Face(letters);
    }

    // Glyph 0 stands for a missing character.
    bool has(char32_t code) const override { return FT_Get_Char_Index(letters, code) != 0; }
    float capitalHeight() const override { return capitals; }

    void shape(std::u32string_view piece, std::vector<Glyph>& to) const override {
        static constexpr const char* off[] = {"-liga", "-clig", "-dlig"};
        hb_feature_t features[std::size(off)];
        for (std::size_t i = 0; i < std::size(off); ++i)
            hb_feature_from_string(off[i], -1, &features[i]);

        hb_buffer_clear_contents(buffer);
        const int length = int(piece.size());
        hb_buffer_add_codepoints(buffer, reinterpret_cast<const hb_codepoint_t*>(piece.data()),
                                 length, 0, length);
        // Set before the guess, which fills in only what is still open: script and language are
        // guessed, the direction stays left to right.
        hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(shaper, buffer, features, unsigned(std::size(features)));

        unsigned count = 0;
        const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
        for (unsigned i = 0; i < count; ++i)
            to.push_back({glyphs[i].codepoint, int(glyphs[i].cluster),
                          Vec2(places[i].x_offset, places[i].y_offset) * unit,
                          float(places[i].x_advance) * unit});
    }

    Picture draw(std::uint32_t glyph, float pixelSize, float shift) override {
        // FreeType counts in 64ths, and at 72 dots per inch a point is a pixel: 12.5 pixels are
        // passed as 800.
        FT_Set_Char_Size(letters, 0, FT_F26Dot6(pixelSize * 64), 72, 72);
        // Light hinting moves outlines only vertically, so the sideways shift below keeps its
        // meaning. An error gives an empty picture.
        if (FT_Load_Glyph(letters, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return {};
        FT_GlyphSlot slot = letters->glyph;
        // The shift is a part of a pixel, 0.25 being 16 64ths, and must come before the glyph is
        // rendered.
        if (slot->format == FT_GLYPH_FORMAT_OUTLINE)
            FT_Outline_Translate(&slot->outline, FT_Pos(shift * 64), 0);
        if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) return {};
        const FT_Bitmap& bitmap = slot->bitmap;
        const int width = int(bitmap.width), height = int(bitmap.rows);
        pixels.resize(std::size_t(width) * std::size_t(height));
        // Row by row, as the bitmap's rows may be padded; the copy has none.
        for (int row = 0; row < height; ++row)
            std::copy_n(bitmap.buffer + row * bitmap.pitch, width, pixels.begin() + row * width);
        return {slot->bitmap_left, slot->bitmap_top, width, height, pixels};
    }

private:
    FT_Face letters;
    hb_font_t* shaper;
    hb_buffer_t* buffer;
    float unit;
    float capitals = 0.7f;
    std::vector<std::uint8_t> pixels;
};

Face* open(const std::string& file, int index) {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    // Kept until the program ends: all texts share them.
    static auto& faces = *new std::map<std::pair<std::string, int>, std::unique_ptr<Face>>;
    // The entry is made before the file is opened. A file that fails leaves null there, so it is
    // logged once and not tried again.
    const auto [entry, isNew] = faces.try_emplace({file, index});
    if (!isNew) return entry->second.get();
    FT_Face letters = nullptr;
    if (!library || FT_New_Face(library, file.c_str(), index, &letters)) {
        logError(file, ": expected a font");
        return nullptr;
    }
    entry->second = std::make_unique<FontFile>(letters, file, index);
    return entry->second.get();
}

struct PatternEnd {
    void operator()(FcPattern* pattern) const { FcPatternDestroy(pattern); }
};
using Pattern = std::unique_ptr<FcPattern, PatternEnd>;

/// The machine's best font for what is wanted.
Pattern match(const Pattern& wanted) {
    // Both substitutions have to come before the match, which relies on the values they fill in.
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result = FcResultNoMatch;
    return Pattern(FcFontMatch(nullptr, wanted.get(), &result));
}

Pattern plainPattern(int weight) {
    Pattern pattern(FcPatternCreate());
    // The weight comes on the OpenType scale, where 400 is regular; Fontconfig has its own. This
    // and the settings below are wishes, which the match may miss.
    FcPatternAddInteger(pattern.get(), FC_WEIGHT, FcWeightFromOpenType(weight));
    FcPatternAddInteger(pattern.get(), FC_SLANT, FC_SLANT_ROMAN);
    FcPatternAddBool(pattern.get(), FC_SCALABLE, FcTrue);
    FcPatternAddBool(pattern.get(), FC_COLOR, FcFalse);
    FcPatternAddBool(pattern.get(), FC_VARIABLE, FcFalse);
    return pattern;
}

Face* open(const Pattern& found) {
    FcChar8* file = nullptr;
    int index = 0;
    if (!found || FcPatternGetString(found.get(), FC_FILE, 0, &file) != FcResultMatch)
        return nullptr;
    FcPatternGetInteger(found.get(), FC_INDEX, 0, &index);
    // The name belongs to the pattern; open() gets a copy as a string, so the pattern may go
    // afterwards.
    return open(reinterpret_cast<const char*>(file), index);
}

const FcChar8* letters(const std::string& text) {
    return reinterpret_cast<const FcChar8*>(text.c_str());
}

}  // namespace

Face* Face::find(const std::string& family, int weight) {
    const Pattern wanted = plainPattern(weight);
    FcPatternAddString(wanted.get(), FC_FAMILY, letters(family));
    const Pattern found = match(wanted);
    if (!found) return nullptr;
    // The match is the closest that there is, which may be something else altogether.
    FcChar8* name = nullptr;
    // A font may carry several family names, for instance in other languages; one that agrees, in
    // capitals or not, is enough.
    for (int i = 0; FcPatternGetString(found.get(), FC_FAMILY, i, &name) == FcResultMatch; ++i)
        if (FcStrCmpIgnoreCase(name, letters(family)) == 0) return open(found);
    return nullptr;
}

Face* Face::findFor(char32_t code, int weight) {
    const Pattern wanted = plainPattern(weight);
    if (code) {
        FcCharSet* needed = FcCharSetCreate();
        FcCharSetAddChar(needed, code);
        FcPatternAddCharSet(wanted.get(), FC_CHARSET, needed);
        // The pattern keeps its own hold on the set.
        FcCharSetDestroy(needed);
    }
    Face* face = open(match(wanted));
    // Code 0 asks for no character and accepts any face. Otherwise the closest match may still
    // lack the character, so the font itself is asked.
    return face && (!code || face->has(code)) ? face : nullptr;
}
