#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/render/graphics.h"
#include "engine/render/material.h"
#include "engine/render/view.h"

/// Matrices are stored as four columns with these names: "_Mirror.0" to "_Mirror.3".
ValueName columnName(ValueName matrix, int column);

/// A shader file, assets/shaders/NAME.glsl: declarations, then functions. docs/rendering.md
/// explains the format, shader_text.h the text around it.
///
/// The instances of one draw call share program and textures. All other values are stored per
/// instance, so different materials of one shader fit into one draw call.
class Shader {
public:
    enum class Kind { surface, decal, canvas, screen };
    enum class Blend { none, alpha, add, multiply };

    /// A missing or broken file logs an error and gives a magenta stand-in.
    static const Shader& find(std::string_view name);
    /// For the shadows of everything without holes and moving points.
    static const Shader& plainShadow();

    /// The stand-in, without an error of its own.
    static constexpr std::string_view missing = "missing";

    std::string name;
    bool isStandIn = false;
    int number = 0;  // for sorting
    Kind kind = Kind::surface;
    Blend blend = Blend::none;
    bool bothSides = false;
    bool lit = true;
    bool writesDepth = true;
    bool readsDepth = true;     // depth test
    bool isSeenBehind = false;  // reversed depth test: drawn only where it is hidden
    bool movesPoints = false;

    /// Optional parts of the text, a bit for each. A part is compiled in when one of its values
    /// differs from the shader's default. Two parts exist in every shader: objects without holes
    /// share one shadow program, and a silhouette is drawn with a shader of its own.
    enum Parts { none = 0, holes = 1, silhouette = 2 };
    int partsFor(const Vec4* slots) const;
    int partsFor(const PropertyBlock& textures) const;
    int partCount() const { return int(parts.size()); }

    struct Value {
        enum class Type { number, vector, colour, texture };
        ValueName name;
        Type type;
        int slot = 0;       // index of its vector in the instance data; for a texture its unit
        int component = 0;  // of that vector, for numbers
        Vec4 numbers{0};    // the default
        Texture texture;
    };
    const Value* value(ValueName name) const;
    /// Also whole matrices.
    bool knows(ValueName name) const { return value(name) || value(columnName(name, 0)); }
    /// Logs once when the shader doesn't have it.
    void expect(ValueName name, std::string_view setOn) const;
    std::span<const Value> textures() const { return textureValues; }

    /// Layout of the instance data, in vectors: three rows of the transform, for decals strength
    /// and fade angle, then the values.
    static constexpr int placeSlots = 3, decalSlots = 4;
    int firstValueSlot() const { return kind == Kind::decal ? decalSlots : placeSlots; }
    int slots() const { return slotCount; }
    /// Instance data with the default values.
    const std::vector<Vec4>& packedDefaults() const { return defaults; }
    /// Overwrites the values that the block has.
    void pack(const PropertyBlock& block, Vec4* slots) const;

    enum Variant { plain = 0, skinned = 1, shadow = 2, passing = 4, quick = 8 };  // flags
    /// Binds the program. The bindings of blocks and textures are those of shader_text.h.
    void use(int variant, int parts = none) const;

private:
    friend class ShaderReader;
    struct Global {
        ValueName name;
        std::string declaration;
        int count = 0;  // of array elements; 0: no array
        bool isTexture = false;
    };
    struct Program {
        GLuint program = 0;
        ViewPlace view;
        std::vector<GLint> globals;
        std::uint32_t globalsVersion = 0;
    };
    struct Part {
        std::string name;
        std::vector<ValueName> values;
    };
    std::string writtenOut(int variant, int parts, GLenum stage) const;
    Program build(int variant, int parts) const;
    void sendGlobals(Program& to) const;

    std::vector<Value> values;  // numbers and vectors
    std::vector<Value> textureValues;
    std::vector<std::pair<ValueName, ValueName>> otherNames;  // alias, name
    std::vector<Global> globals;
    std::vector<Part> parts{{"HOLES", {}}, {"SILHOUETTE", {}}};
    bool alwaysHasHoles = false;
    std::vector<Vec4> defaults;
    int slotCount = 0;
    std::string pointsText, surfaceText;  // the functions of the file
    int pointsLine = 0, surfaceLine = 0;
    mutable std::map<int, Program> programs;
};

void setBlending(Shader::Blend blend);

/// A value of shaderWide.
struct ShaderWideValue {
    std::vector<Vec4> numbers;
    Texture texture;
};
const ShaderWideValue* findShaderWide(ValueName name);
/// Incremented by every change.
std::uint32_t shaderWideVersion();
