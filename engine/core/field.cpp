/*
 * Reads JSON values into the fields of C++ objects, prints fields as text and remaps the
 * references in them. readAll, printAll and remapAll walk the field list of a type and call each
 * field's kind, which leads to the matching FieldTraits functions here or in the header; a
 * record's kind calls back into the three. A reader that gets an unfit value reports it to the
 * FieldSource and returns, so the remaining fields are still read. The single-value readers here
 * leave their field untouched in that case.
 */
#include "engine/core/field.h"

#include <cmath>

namespace {

/// "#rrggbb" or "#rrggbbaa"
bool readHexColour(std::string_view text, Colour& colour) {
    if (text.empty() || text[0] != '#' || (text.size() != 7 && text.size() != 9)) return false;
    float parts[4] = {0, 0, 0, 1};
    // Two digits for each part: i is 1, 3, 5 and perhaps 7, so i / 2 gives the places 0 to 3.
    // "#ff8000" becomes 1, 128/255 and 0, with alpha still at 1.
    for (std::size_t i = 1; i + 1 < text.size(); i += 2) {
        int value = 0;
        for (char digit : text.substr(i, 2)) {
            const char* digits = "0123456789abcdef";
            const char lower = digit >= 'A' && digit <= 'F' ? char(digit - 'A' + 'a') : digit;
            // Searches just the 16 digits, so the zero byte that ends the string can't match.
            const char* at = std::char_traits<char>::find(digits, 16, lower);
            if (!at) return false;
            value = value * 16 + int(at - digits);
        }
        parts[i / 2] = float(value) / 255.0f;
    }
    colour = {parts[0], parts[1], parts[2], parts[3]};
    return true;
}

// Writes between least and most numbers to consecutive floats. Callers pass the address of a
// struct's first member, so the members have to be floats without gaps, in the order of the list.
bool readFloats(float* to, std::size_t least, std::size_t most, const Json& from) {
    const auto& list = from.list();
    if (!from.isList() || list.size() < least || list.size() > most) return false;
    // All elements are tested before the first is written, so a bad list changes nothing.
    for (const Json& element : list)
        if (!element.isNumber()) return false;
    for (std::size_t i = 0; i < list.size(); ++i) to[i] = list[i].toFloat();
    return true;
}

}  // namespace

void FieldTraits<bool>::read(bool& field, const Json& from, FieldSource& source) {
    if (!from.isBool()) return source.wrong("true or false", from);
    field = from.toBool();
}
void FieldTraits<int>::read(int& field, const Json& from, FieldSource& source) {
    // The fallback 0.5 isn't whole, so a value that is no number fails the same test as 2.5 does.
    const double value = from.toDouble(0.5);
    // The limit is the same on both sides, so -2147483648 is refused although an int could hold
    // it. 3.0 passes as 3.
    if (std::floor(value) != value || std::abs(value) > 2147483647.0)
        return source.wrong("a whole number", from);
    field = int(value);
}
void FieldTraits<std::int64_t>::read(std::int64_t& field, const Json& from, FieldSource& source) {
    if (!from.isWhole()) return source.wrong("a whole number", from);
    field = from.toInt64();
}
void FieldTraits<float>::read(float& field, const Json& from, FieldSource& source) {
    if (!from.isNumber()) return source.wrong("a number", from);
    field = from.toFloat();
}
void FieldTraits<double>::read(double& field, const Json& from, FieldSource& source) {
    if (!from.isNumber()) return source.wrong("a number", from);
    field = from.toDouble();
}
void FieldTraits<std::string>::read(std::string& field, const Json& from, FieldSource& source) {
    if (!from.isText()) return source.wrong("a text", from);
    field = from.toText();
}
void FieldTraits<Vec2>::read(Vec2& field, const Json& from, FieldSource& source) {
    if (!readFloats(&field.x, 2, 2, from)) source.wrong("a list of 2 numbers", from);
}
void FieldTraits<Vec3>::read(Vec3& field, const Json& from, FieldSource& source) {
    if (!readFloats(&field.x, 3, 3, from)) source.wrong("a list of 3 numbers", from);
}
void FieldTraits<Vec4>::read(Vec4& field, const Json& from, FieldSource& source) {
    if (!readFloats(&field.x, 4, 4, from)) source.wrong("a list of 4 numbers", from);
}
void FieldTraits<Colour>::read(Colour& field, const Json& from, FieldSource& source) {
    // Alpha starts at 1 for lists of three numbers. Reading into a local keeps the field as it was
    // when both forms fail.
    Colour colour{0, 0, 0, 1};
    if (!readHexColour(from.text(), colour) && !readFloats(&colour.r, 3, 4, from))
        return source.wrong("a colour: \"#rrggbb\" or a list of 3 or 4 numbers", from);
    field = colour;
}
void FieldTraits<Quat>::read(Quat& field, const Json& from, FieldSource& source) {
    Vec3 angles;
    if (!readFloats(&angles.x, 3, 3, from)) return source.wrong("a list of 3 angles", from);
    field = fromEuler(angles);
}
void FieldTraits<Curve>::read(Curve& field, const Json& from, FieldSource& source) {
    if (!from.isList()) return source.wrong("a curve: a list of [time, value] points", from);
    std::vector<std::pair<float, float>> straight;
    std::vector<Curve::Key> smooth;
    for (const Json& element : from.list()) {
        Curve::Key key;
        // Fills the key's four floats in the order of their declaration; slopes that aren't given
        // stay 0.
        if (!readFloats(&key.time, 2, 4, element))
            return source.wrong("a point: [time, value] or [time, value, slopeIn, slopeOut]",
                                element);
        straight.push_back({key.time, key.value});
        // A single slope holds for both sides: [1, 5, 2] arrives and leaves with slope 2.
        if (element.list().size() == 3) key.slopeOut = key.slopeIn;
        if (element.list().size() > 2) smooth.push_back(key);
    }
    // smooth has just the points with slopes, so a smaller count means that some came without.
    // Using it then would drop those points.
    if (!smooth.empty() && smooth.size() != straight.size())
        return source.wrong("slopes for all points or for none", from);
    // Points without slopes are joined by straight lines. An empty list gives a curve without
    // keys, which runs from 0 to 1.
    field = smooth.empty() ? Curve::through(straight) : Curve(smooth);
}

void FieldTraits<bool>::print(const bool& field, std::string& to) { text::append(to, field); }
void FieldTraits<int>::print(const int& field, std::string& to) { text::append(to, field); }
void FieldTraits<std::int64_t>::print(const std::int64_t& f, std::string& to) {
    text::append(to, f);
}
void FieldTraits<float>::print(const float& field, std::string& to) { text::append(to, field); }
void FieldTraits<double>::print(const double& field, std::string& to) { text::append(to, field); }
void FieldTraits<std::string>::print(const std::string& f, std::string& to) { to += f; }
void FieldTraits<Vec2>::print(const Vec2& field, std::string& to) { text::append(to, field); }
void FieldTraits<Vec3>::print(const Vec3& field, std::string& to) { text::append(to, field); }
void FieldTraits<Vec4>::print(const Vec4& v, std::string& to) {
    // Borrows the Quat form of text::append, with w handed over first.
    text::append(to, Quat(v.w, v.x, v.y, v.z));
}
void FieldTraits<Colour>::print(const Colour& field, std::string& to) { text::append(to, field); }
// As Euler angles, the form in which read takes a rotation.
void FieldTraits<Quat>::print(const Quat& f, std::string& to) { text::append(to, toEuler(f)); }
void FieldTraits<Curve>::print(const Curve& field, std::string& to) {
    to += '[';
    // Slopes are left out, so curves that differ just in these print alike.
    for (const Curve::Key& key : field.points()) text::append(to, Vec2(key.time, key.value));
    to += ']';
}

namespace fields {

// Goes by the members of the table, not by the fields of the type: a field that the data doesn't
// mention keeps its value, and a member that matches no field is reported.
void readAll(void* owner, const Type& type, const Json& from, FieldSource& source) {
    if (!type.name) return source.wrong("nothing: this struct has no RECORD line", from);
    for (const auto& [name, value] : from.table()) {
        // Each enter needs its leave, or the place named in later messages would be wrong. That is
        // why the unknown member doesn't return early.
        source.enter(name);
        if (const Field* field = type.field(name))
            field->kind->read(field->in(owner), value, source);
        else
            source.wrong(text::join("a field of ", type.name), value);
        source.leave();
    }
}

void printAll(const void* owner, const Type& type, std::string& to) {
    to += '{';
    // Lives outside both loops, so the comma is also right between the fields of two levels, or
    // when a level has none.
    const char* between = "";
    // Own fields come first, then those of each base. The same owner pointer serves every level,
    // so a base has to begin where the whole object does.
    for (const Type* level = &type; level; level = level->base)
        for (const Field& field : level->fields) {
            to += between;
            to += field.name;
            to += ": ";
            field.kind->print(field.in(owner), to);
            between = ", ";
        }
    to += '}';
}

void remapAll(void* owner, const Type& type, CopyMap& map) {
    // Kinds without references have no remap function, hence the test before the call.
    for (const Type* level = &type; level; level = level->base)
        for (const Field& field : level->fields)
            if (field.kind->remap) field.kind->remap(field.in(owner), map);
}

// Takes a value by number or by name. With the names "box" and "ball", both 1 and "ball" give 1,
// while 2 is reported as wrong. An enumeration without names takes whole numbers from 0 up.
int readEnum(const Json& from, std::span<const char* const> names, FieldSource& source) {
    // -1 marks everything that can't be used as a number, negative ones included, and leads on to
    // the names.
    const int number = from.isWhole() ? from.toInt(-1) : -1;
    if (number >= 0 && (names.empty() || number < int(names.size()))) return number;
    for (std::size_t i = 0; i < names.size(); ++i)
        if (from.text() == names[i]) return int(i);
    std::string expected = names.empty() ? "a whole number" : "one of";
    for (const char* name : names) expected += text::join(" \"", name, '"');
    source.wrong(expected, from);
    // No value has this number; the enum reader takes it as a sign to leave its field alone.
    return -1;
}

}  // namespace fields
