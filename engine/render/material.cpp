/*
 * Keeps the values that shaders are fed with: blocks of named values, materials that lay such a
 * block over their shader's defaults, and values shared by all shaders. Names are interned as
 * numbers, so comparing them is cheap. Materials come from files through a cache or from tables in
 * scene data, and look up their shader only when it is first needed. Setting a value raises a
 * version; Material::Data compares it when it is next asked for packed numbers, parts or the
 * texture key, and packs again only if it differs.
 */
#include "engine/render/material.h"

#include <deque>
#include <map>
#include <unordered_map>

#include "engine/core/assets.h"
#include "engine/core/record_reader.h"
#include "engine/render/resources.h"
#include "engine/render/shader.h"

// --- Names

namespace {

// A name's number is its index in `texts`. The deque doesn't move its strings as it grows, so
// references given out by text() stay valid.
struct Names {
    std::map<std::string, int, std::less<>> numbers;
    std::deque<std::string> texts;
};
Names& names() {
    // Made on first use, so that constants of type ValueName in other files can be created before
    // main.
    static Names all;
    return all;
}

}  // namespace

ValueName::ValueName(std::string_view text) {
    const auto found = names().numbers.find(text);
    if (found != names().numbers.end()) {
        number = found->second;
        return;
    }
    number = int(names().texts.size());
    names().texts.emplace_back(text);
    names().numbers.emplace(std::string(text), number);
}

const std::string& ValueName::text() const { return names().texts[std::size_t(number)]; }

// --- Property blocks

ValueName columnName(ValueName matrix, int column) {
    // Column 2 of "_Bones" becomes "_Bones.2". One character holds the column, so it must be 0 to
    // 9.
    return ValueName(matrix.text() + '.' + char('0' + column));
}

const PropertyBlock::Value* PropertyBlock::find(ValueName name) const {
    for (const Value& value : values)
        if (value.name == name) return &value;
    return nullptr;
}

PropertyBlock::Value& PropertyBlock::at(ValueName name) {
    // Counts even if the same value is set again. The reference returned lasts only until another
    // name is added, which may move the list.
    ++changes;
    for (Value& value : values)
        if (value.name == name) return value;
    return values.emplace_back(Value{name, Vec4(0), {}});
}

void PropertyBlock::set(ValueName name, float value) { at(name).numbers = Vec4(value, 0, 0, 0); }
void PropertyBlock::set(ValueName name, Vec4 value) { at(name).numbers = value; }
void PropertyBlock::set(ValueName name, const Texture& value) { at(name).texture = value; }
void PropertyBlock::set(ValueName name, const Mat4& value) {
    for (int i = 0; i < 4; ++i) set(columnName(name, i), Vec4(value[i]));
}

float PropertyBlock::number(ValueName name) const { return vector(name).x; }
Vec4 PropertyBlock::vector(ValueName name) const {
    const Value* value = find(name);
    return value ? value->numbers : Vec4(0);
}
Colour PropertyBlock::colour(ValueName name) const {
    const Vec4 numbers = vector(name);
    return {numbers.x, numbers.y, numbers.z, numbers.w};
}
Texture PropertyBlock::texture(ValueName name) const {
    const Value* value = find(name);
    return value ? value->texture : Texture();
}

void PropertyBlock::merge(const PropertyBlock& other) {
    // Replaces the whole entry, numbers and texture alike. An empty block changes nothing, not
    // even the version.
    for (const Value& value : other.values) at(value.name) = value;
}

void PropertyBlock::clear() {
    values.clear();
    // The version goes on rather than starting over, so that whoever remembers an old one notices
    // the change.
    ++changes;
}

// --- Materials

namespace {

std::unordered_map<std::string, Material>& known() {
    static std::unordered_map<std::string, Material> all;
    return all;
}

/// {"shader": "standard", "_Color": "#ff8040", "_Glow": 2, "_MainTex": "leaves"}
Material readMaterial(const Json& from, FieldSource& source) {
    if (!from.isTable()) {
        source.wrong("a table with a shader and its values", from);
        return Material::make("standard");
    }
    const Json& shaderName = from["shader"];
    if (!shaderName.isNull() && !shaderName.isText())
        source.wrong("the name of a shader", shaderName);
    // A missing shader name, or one that isn't text, falls back to "standard".
    Material material = Material::make(shaderName.toText("standard"));
    for (const auto& [name, json] : from.table()) {
        if (name == "shader") continue;
        source.enter(name);
        if (name == "order") {
            int order = 0;
            FieldTraits<int>::read(order, json, source);
            material.setOrder(order);
            // Each enter needs its leave, also on this early way out, or later messages would name
            // the wrong place.
            source.leave();
            continue;
        }
        // The type that the shader declares decides how the value is read, not the form of the
        // JSON.
        const Shader::Value* value = material.get()->shader().value(name);
        if (!value) {
            source.wrong("a value that the shader " + material.shader() + " has", json);
        } else if (value->type == Shader::Value::Type::texture) {
            Texture texture;
            FieldTraits<Texture>::read(texture, json, source);
            material.set(name, texture);
        } else if (value->type == Shader::Value::Type::number) {
            float number = value->numbers.x;
            FieldTraits<float>::read(number, json, source);
            material.set(name, number);
        } else if (value->type == Shader::Value::Type::colour) {
            Colour colour;
            FieldTraits<Colour>::read(colour, json, source);
            material.set(name, colour);
        } else if (Vec4 vector{0}; !json.isList() || json.list().size() > 4) {
            source.wrong("a list of up to 4 numbers", json);
        } else {
            // A short list leaves the rest at zero: [1, 2] gives (1, 2, 0, 0).
            for (std::size_t i = 0; i < json.list().size(); ++i)
                vector[int(i)] = json.list()[i].toFloat();
            material.set(name, vector);
        }
        source.leave();
    }
    return material;
}

}  // namespace

Material Material::find(std::string_view name) {
    if (name.empty()) return {};
    Material& material = known()[std::string(name)];
    if (material) return material;
    const auto file = assets::find("materials", name);
    if (file.empty()) {
        logError("There is no material materials/", name, ".json");
        material = make(Shader::missing);
    } else {
        const Json json = assets::readJson(file);
        RecordReader source(assets::shortName(file));
        material = json.isNull() ? make(Shader::missing) : readMaterial(json, source);
    }
    material.data->name = name;
    return material;
}

Material Material::make(std::string_view shader) {
    Material material;
    material.data = std::make_shared<Data>();
    // Only the name of the shader is noted here; Data::shader() looks it up later.
    material.data->shaderName = shader;
    return material;
}

Material Material::copy() const {
    if (!data) return {};
    Material twin = make(data->shaderName);
    // The twin bears the same name but isn't in the cache, so `find` still gives the original.
    twin.data->name = data->name;
    twin.data->properties = data->properties;
    twin.data->drawOrder = data->drawOrder;
    return twin;
}

const std::string& Material::name() const {
    static const std::string none;
    return data ? data->name : none;
}
const std::string& Material::shader() const {
    static const std::string none;
    return data ? data->shaderName : none;
}
bool Material::knows(ValueName name) const { return data && data->shader().knows(name); }
void Material::setOrder(int order) {
    if (data) data->drawOrder = order;
}

PropertyBlock& Material::properties(ValueName toChange) {
    // Asks the shader only the first time a name is set, because the value is stored even if the
    // shader doesn't have it. The caller must have checked that `data` exists.
    if (!data->properties.has(toChange)) data->shader().expect(toChange, data->name);
    return data->properties;
}

float Material::number(ValueName name) const { return vector(name).x; }
Vec4 Material::vector(ValueName name) const {
    if (!data) return Vec4(0);
    // The material's own value comes first, then the shader's default, then zero. `has` is needed
    // because the block answers zero for an absent name, which would hide the default.
    if (data->properties.has(name)) return data->properties.vector(name);
    const Shader::Value* value = data->shader().value(name);
    return value ? value->numbers : Vec4(0);
}
Colour Material::colour(ValueName name) const {
    const Vec4 numbers = vector(name);
    return {numbers.x, numbers.y, numbers.z, numbers.w};
}
Texture Material::texture(ValueName name) const {
    if (!data) return {};
    if (data->properties.has(name)) return data->properties.texture(name);
    const Shader::Value* value = data->shader().value(name);
    return value ? value->texture : Texture();
}

const Shader& Material::Data::shader() {
    if (!found) found = &Shader::find(shaderName);
    return *found;
}

bool Material::Data::isFor(int shaderKind) {
    // Indexed by shader kind, so the order must match that enumeration.
    static constexpr const char* uses[] = {"things", "decals", "canvases", "the whole screen"};
    const int kind = int(shader().kind);
    if (kind == shaderKind) return true;
    if (!shader().isStandIn && !std::exchange(wasLogged, true))
        logError("Material ", name.empty() ? shaderName : name, " is worn by ", uses[shaderKind],
                 ", but its shader ", shaderName, " is made for ", uses[kind]);
    return false;
}

void Material::Data::bringUpToDate() {
    if (packedVersion == properties.version()) return;
    packedVersion = properties.version();
    // Starts from the shader's defaults and lays the set values over them, so a value that was
    // cleared goes back to its default.
    numbers = shader().packedDefaults();
    shader().pack(properties, numbers.data());
    wantedParts = shader().partsFor(numbers.data()) | shader().partsFor(properties);
    textures = 0;
    for (const Shader::Value& value : shader().textures()) {
        const Texture own = properties.texture(value.name);
        const Texture::Data* picture = own ? own.get() : value.texture.get();
        // The factor makes the order count: pictures A and B give another key than B and A.
        // Addresses are hashed, so a key means nothing outside this run.
        textures = textures * 1000003 + reinterpret_cast<std::uintptr_t>(picture);
    }
}

const std::vector<Vec4>& Material::Data::packed() {
    bringUpToDate();
    return numbers;
}
std::uint64_t Material::Data::textureKey() {
    bringUpToDate();
    return textures;
}
int Material::Data::parts() {
    bringUpToDate();
    return wantedParts;
}

void FieldTraits<Material>::read(Material& field, const Json& from, FieldSource& source) {
    if (from.isNull()) return void(field = nullptr);
    if (from.isText()) return void(field = Material::find(from.text()));
    if (!from.isTable()) return source.wrong("the name of a material, or one written down", from);
    // A table makes a new, nameless material at each reading, while a name shares the cached one.
    field = readMaterial(from, source);
}

void FieldTraits<Material>::print(const Material& field, std::string& to) {
    to += !field ? "none" : field.name().empty() ? field.shader() : field.name();
}

// --- Shader-wide values

namespace {

std::unordered_map<int, ShaderWideValue>& wide() {
    static std::unordered_map<int, ShaderWideValue> all;
    return all;
}
// Starts at 1, so a reader that begins with 0 takes its first look as a change.
std::uint32_t wideChanges = 1;

ShaderWideValue& wideAt(ValueName name) {
    ++wideChanges;
    return wide()[name.id()];
}

}  // namespace

void shaderWide::set(ValueName name, float value) { set(name, Vec4(value, 0, 0, 0)); }
void shaderWide::set(ValueName name, Vec3 value) { set(name, Vec4(value, 0)); }
// Leaves exactly one element, even if an array was set under this name before.
void shaderWide::set(ValueName name, Vec4 value) { wideAt(name).numbers.assign(1, value); }
void shaderWide::set(ValueName name, Colour value) {
    set(name, Vec4(value.r, value.g, value.b, value.a));
}
void shaderWide::set(ValueName name, const Texture& value) { wideAt(name).texture = value; }
void shaderWide::set(ValueName name, std::span<const Vec4> values) {
    wideAt(name).numbers.assign(values.begin(), values.end());
}
float shaderWide::number(ValueName name) { return vector(name).x; }
Vec4 shaderWide::vector(ValueName name) {
    const ShaderWideValue* value = findShaderWide(name);
    return value && !value->numbers.empty() ? value->numbers[0] : Vec4(0);
}

const ShaderWideValue* findShaderWide(ValueName name) {
    const auto found = wide().find(name.id());
    // Entries are never erased, so the pointer stays valid, though its contents change with later
    // calls of `set`.
    return found == wide().end() ? nullptr : &found->second;
}
std::uint32_t shaderWideVersion() { return wideChanges; }
