#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/render/graphics.h"
#include "engine/render/material.h"
#include "engine/render/view.h"

/// A matrix is kept as four vectors of these names: "_Mirror.0" to "_Mirror.3".
ValueName columnName(ValueName matrix, int column);

/// A shader file, assets/shaders/NAME.glsl: first what it says about itself, then its functions.
/// docs/rendering.md explains the format, shader_text.h what surrounds it.
///
/// Everything that is drawn in one call shares a program and its textures. The named numbers
/// travel with each object, so materials of one shader don't need calls of their own.
class Shader {
public:
    enum class Kind { surface, decal, canvas, screen };
    enum class Blend { none, alpha, add, multiply };

    /// A missing or broken file is one line in the log, and the stand-in's colour on all that
    /// wears it.
    static const Shader& find(std::string_view name);
    /// Fills the shadow map for all that have no shadow program of their own.
    static const Shader& plainShadow();

    /// What a missing material names: the stand-in, without a second line in the log.
    static constexpr std::string_view missing = "missing";

    std::string name;
    bool isStandIn = false;
    int number = 0;  // equal ones stand together in the list of what is drawn
    Kind kind = Kind::surface;
    Blend blend = Blend::none;
    bool bothSides = false;
    bool lit = true;
    bool writesDepth = true;
    bool readsDepth = true;     // hidden by what is nearer
    bool isSeenBehind = false;  // only where something nearer hides it
    bool movesPoints = false;

    /// Parts of the text that not every surface needs are compiled only for those that do: each
    /// names the values that call for it as soon as they aren't the shader's own. A bit for each.
    /// Two are known everywhere: without holes all shadows share one program, and a silhouette is
    /// drawn by a shader of its own.
    enum Parts { none = 0, holes = 1, silhouette = 2 };
    int partsFor(const Vec4* slots) const;
    int partsFor(const PropertyBlock& textures) const;
    int partCount() const { return int(parts.size()); }

    struct Value {
        enum class Type { number, vector, colour, texture };
        ValueName name;
        Type type;
        int slot = 0;       // among an object's vectors; for a texture its unit
        int component = 0;  // of that vector, for a number
        Vec4 numbers{0};    // unless somebody says otherwise
        Texture texture;
    };
    const Value* value(ValueName name) const;
    /// Also whole matrices.
    bool knows(ValueName name) const { return value(name) || value(columnName(name, 0)); }
    /// Says once when it doesn't: setting the value changes nothing.
    void expect(ValueName name, std::string_view setOn) const;
    std::span<const Value> textures() const { return textureValues; }

    /// An object's vectors: its place in the first three, then the values. A decal has its
    /// strength and how far surfaces may turn away between them.
    static constexpr int placeSlots = 3, decalSlots = 4;
    int firstValueSlot() const { return kind == Kind::decal ? decalSlots : placeSlots; }
    int slots() const { return slotCount; }
    /// The shader's own values, with room for the place.
    const std::vector<Vec4>& packedDefaults() const { return defaults; }
    /// Overwrites what the block has.
    void pack(const PropertyBlock& block, Vec4* slots) const;

    enum Variant { plain = 0, skinned = 1, shadow = 2, passing = 4 };  // added up
    /// Draws with it from now on; objects and textures stand at the places of shader_text.h.
    void use(int variant, int parts = none) const;

private:
    friend class ShaderReader;
    struct Global {
        ValueName name;
        std::string declaration;
        int count = 0;  // of an array; 0: a single one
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
    std::vector<std::pair<ValueName, ValueName>> otherNames;  // and the value that each means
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

/// What shaderWide holds, for the programs that ask.
struct ShaderWideValue {
    std::vector<Vec4> numbers;
    Texture texture;
};
const ShaderWideValue* findShaderWide(ValueName name);
/// Another number after every change.
std::uint32_t shaderWideVersion();
