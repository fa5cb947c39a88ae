/*
 * Turns names into shared font and glyph sheet data and picks a face of the machine for each
 * character. Both find functions go through kept, which reads a name's JSON file on the first
 * request only, so later handles of that name share the data and compare equal. Faces are looked
 * up later still, when faceFor or capitalHeight first opens a weight.
 */
#include "engine/ui/font.h"

#include <map>

#include "engine/core/assets.h"
#include "engine/core/record_reader.h"
#include "engine/ui/font_data.h"

using FontData = Font::Data;
using GlyphData = GlyphSheet::Data::Glyph;
RECORD(FontData, FIELDS(families, weight, boldWeight, size, lineHeight, spacing))
RECORD(GlyphData, FIELDS(label, name, shape, colour))

namespace {

/// The file's content, or null after one line in the log.
Json readFile(std::string_view folder, std::string_view name) {
    const auto file = assets::find(folder, name);
    if (!file.empty()) return assets::readJson(file);
    logError(folder, '/', name, ".json: there is no such file");
    return {};
}

/// Everything requested so far, also missing files, so that each is logged once.
template <class Data>
std::shared_ptr<Data>& kept(std::string_view name) {
    // Allocated and never deleted, so no destructor runs at exit while handles may remain. As this
    // is a template, fonts and glyph sheets each have a map of their own.
    static auto& all = *new std::map<std::string, std::shared_ptr<Data>, std::less<>>;
    const auto found = all.find(name);
    // A new name gets a null pointer, which the caller fills through the reference. References
    // into a std::map stay valid when more names are added.
    return found != all.end() ? found->second : all[std::string(name)];
}

}  // namespace

Font Font::find(std::string_view name) {
    std::shared_ptr<Data>& data = kept<Data>(name);
    if (!data) {
        // Fills the slot before the file is read, so a missing file leaves the defaults in place
        // and isn't looked for again.
        data = std::make_shared<Data>();
        data->name = name;
        RecordReader reader(text::join("fonts/", name, ".json"));
        fields::readAll(data.get(), typeOf<Data>(), readFile("fonts", name), reader);
    }
    Font font;
    font.data = data;
    return font;
}

const std::string& Font::name() const {
    static const std::string none;
    return data ? data->name : none;
}

Font::Data::Weight& Font::Data::open(bool bold) {
    Weight& chosen = weights[bold];
    if (chosen.isOpen) return chosen;
    // Set before the search, so that a weight without a single face isn't searched again either.
    chosen.isOpen = true;
    const int wanted = bold ? boldWeight : weight;
    for (const std::string& family : families) {
        // A missing family is logged only while the other weight is still unopened, hence once and
        // not for both.
        if (Face* face = Face::find(family, wanted))
            chosen.faces.push_back(face);
        else if (!weights[!bold].isOpen)
            logError("fonts/", name, ".json: this machine has no font \"", family, '"');
    }
    if (chosen.faces.empty())
        if (Face* face = Face::findFor(0, wanted)) chosen.faces.push_back(face);
    return chosen;
}

Face* Font::Data::faceFor(char32_t code, bool bold) {
    Weight& chosen = open(bold);
    for (Face* face : chosen.faces)
        if (face->has(code)) return face;
    // A null result is kept as well, so a character that the machine can't show costs one search
    // per weight.
    const auto [stray, isNew] = chosen.strays.try_emplace(code);
    if (isNew) stray->second = Face::findFor(code, bold ? boldWeight : weight);
    return stray->second;
}

float Font::Data::capitalHeight() {
    const Weight& chosen = open(false);
    return size * (chosen.faces.empty() ? 0.7f : chosen.faces.front()->capitalHeight());
}

GlyphSheet GlyphSheet::find(std::string_view name) {
    std::shared_ptr<Data>& data = kept<Data>(name);
    if (!data) {
        data = std::make_shared<Data>();
        data->name = name;
        const Json json = readFile("glyphs", name);
        RecordReader reader(text::join("glyphs/", name, ".json"));
        data->font = Font::find(json["font"].toText("default"));
        reader.read("glyphs", json["glyphs"], data->glyphs);
    }
    GlyphSheet sheet;
    sheet.data = data;
    return sheet;
}

const std::string& GlyphSheet::name() const {
    static const std::string none;
    return data ? data->name : none;
}
int GlyphSheet::count() const { return data ? int(data->glyphs.size()) : 0; }

// The first match wins. A glyph that has a name isn't found by its label, and an empty handle
// counts 0 glyphs and gives -1.
int GlyphSheet::numberOf(std::string_view glyph) const {
    for (int i = 0; i < count(); ++i) {
        const Data::Glyph& one = data->glyphs[std::size_t(i)];
        if ((one.name.empty() ? one.label : one.name) == glyph) return i;
    }
    return -1;
}

void FieldTraits<Font>::read(Font& field, const Json& from, FieldSource& source) {
    if (!from.isText()) return source.wrong("the name of a font", from);
    // Empty text means no font and looks for no file. It is also what print writes for an empty
    // handle.
    field = from.text().empty() ? Font() : Font::find(from.text());
}
void FieldTraits<Font>::print(const Font& field, std::string& to) { to += field.name(); }

void FieldTraits<GlyphSheet>::read(GlyphSheet& field, const Json& from, FieldSource& source) {
    if (!from.isText()) return source.wrong("the name of a glyph sheet", from);
    field = from.text().empty() ? GlyphSheet() : GlyphSheet::find(from.text());
}
void FieldTraits<GlyphSheet>::print(const GlyphSheet& field, std::string& to) {
    to += field.name();
}
