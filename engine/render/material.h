#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/field.h"
#include "engine/core/maths.h"
#include "engine/render/texture.h"

/// The interned name of a shader value, such as "_Glow". Creating one from a text is a look-up in a
/// table, so code that sets many values a frame keeps it in a constant.
class ValueName {
public:
    ValueName(std::string_view text);
    ValueName(const char* text) : ValueName(std::string_view(text)) {}
    ValueName(const std::string& text) : ValueName(std::string_view(text)) {}
    const std::string& text() const;
    int id() const { return number; }
    friend bool operator==(ValueName, ValueName) = default;

private:
    int number;
};

/// Named values for shaders: numbers, vectors, colours, textures.
class PropertyBlock {
public:
    void set(ValueName name, float value);
    void set(ValueName name, Vec2 value) { set(name, Vec4(value, 0, 0)); }
    void set(ValueName name, Vec3 value) { set(name, Vec4(value, 0)); }
    void set(ValueName name, Vec4 value);
    void set(ValueName name, Colour value) { set(name, Vec4(value.r, value.g, value.b, value.a)); }
    void set(ValueName name, const Texture& value);
    void set(ValueName name, const Mat4& value);

    bool has(ValueName name) const { return find(name) != nullptr; }
    /// Zero or none when the block has no such value.
    float number(ValueName name) const;
    Vec4 vector(ValueName name) const;
    Colour colour(ValueName name) const;
    Texture texture(ValueName name) const;

    /// Takes over the other's values by name; the rest stays.
    void merge(const PropertyBlock& other);
    void clear();
    bool isEmpty() const { return values.empty(); }

    struct Value {
        ValueName name;
        Vec4 numbers{0};
        Texture texture;
    };
    /// In the order in which their names were first set.
    const std::vector<Value>& all() const { return values; }
    /// Incremented by every change.
    std::uint32_t version() const { return changes; }

private:
    const Value* find(ValueName name) const;
    Value& at(ValueName name);
    std::vector<Value> values;
    std::uint32_t changes = 1;
};

/// A shader and its values. A handle: copies refer to the same material, and a change affects every
/// object that uses it. `copy` makes a new one.
class Material {
public:
    Material() = default;
    Material(std::nullptr_t) {}

    /// assets/materials/NAME.json, cached. A missing or broken file logs an error and gives a
    /// magenta stand-in.
    static Material find(std::string_view name);
    /// A new one with the shader's own values.
    static Material make(std::string_view shader);
    Material copy() const;

    const std::string& name() const;
    const std::string& shader() const;
    /// Whether the shader knows a value of this name.
    bool knows(ValueName name) const;

    /// On an empty handle setting does nothing, and asking answers zero. A value that the shader
    /// doesn't have is one line in the log.
    template <class V>
    void set(ValueName name, const V& value) {
        if (data) properties(name).set(name, value);
    }
    float number(ValueName name) const;
    Vec4 vector(ValueName name) const;
    Colour colour(ValueName name) const;
    Texture texture(ValueName name) const;

    /// Its place in the drawing order, "order" in its file. Opaque shaders have 2000, transparent
    /// ones 3000, drawn back to front. Decals and ambient occlusion come after 2500.
    void setOrder(int order);

    explicit operator bool() const { return data != nullptr; }
    friend bool operator==(const Material&, const Material&) = default;

    struct Data;
    Data* get() const { return data.get(); }

private:
    PropertyBlock& properties(ValueName toChange);
    std::shared_ptr<Data> data;
};

/// Scene data names it, or writes it down where it is used:
/// {"shader": "standard", "_Color": [1, 0.5, 0.2]}.
template <>
struct FieldTraits<Material> {
    static void read(Material& field, const Json& from, FieldSource& source);
    static void print(const Material& field, std::string& to);
};

/// Values for all shaders that declare them: `global vec4 _Positions[100]`.
namespace shaderWide {
void set(ValueName name, float value);
void set(ValueName name, Vec3 value);
void set(ValueName name, Vec4 value);
void set(ValueName name, Colour value);
void set(ValueName name, const Texture& value);
void set(ValueName name, std::span<const Vec4> values);
float number(ValueName name);
Vec4 vector(ValueName name);
}  // namespace shaderWide
