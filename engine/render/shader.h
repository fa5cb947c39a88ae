#pragma once
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/render/graphics.h"
#include "engine/render/material.h"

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
    bool readsDepth = true;  // hidden by what is nearer
    bool movesPoints = false;
    bool mayHaveHoles = false;
    /// Whether these values open holes. Without them a surface is drawn by a faster program, and
    /// its shadow by the one that all share.
    bool hasHoles(const Vec4* slots) const;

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
    std::span<const Value> textures() const { return textureValues; }

    /// An object's vectors: its place in the first three, then the values. A decal has its
    /// strength and how far surfaces may turn away between them.
    static constexpr int placeSlots = 3, decalSlots = 4;
    int firstValueSlot() const { return kind == Kind::decal ? decalSlots : placeSlots; }
    int slots() const { return slotCount; }
    /// The shader's own values.
    void packDefaults(Vec4* slots) const;
    /// Overwrites what the block has.
    void pack(const PropertyBlock& block, Vec4* slots) const;

    enum Variant { plain = 0, skinned = 1, shadow = 2, holed = 4 };  // added up
    /// Ready to be used; its view, objects and textures stand at the places of shader_text.h.
    GLuint program(int variant) const;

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
        std::vector<GLint> globals;
        std::uint32_t globalsVersion = 0;
    };
    std::string writtenOut(int variant, GLenum stage) const;
    Program build(int variant) const;
    void sendGlobals(Program& to) const;

    std::vector<Value> values;  // numbers and vectors
    std::vector<Value> textureValues;
    std::vector<Global> globals;
    std::vector<ValueName> holeValues;  // above 0 they open holes; none: there always are
    int slotCount = 0;
    std::string pointsText, surfaceText;  // the functions of the file
    int pointsLine = 0, surfaceLine = 0;
    mutable std::array<std::optional<Program>, 8> programs;
};

void setBlending(Shader::Blend blend);

/// A matrix is kept as four vectors of these names: "_Mirror.0" to "_Mirror.3".
ValueName columnName(ValueName matrix, int column);

/// What shaderWide holds, for the programs that ask.
struct ShaderWideValue {
    std::vector<Vec4> numbers;
    Texture texture;
};
const ShaderWideValue* findShaderWide(ValueName name);
/// Another number after every change.
std::uint32_t shaderWideVersion();
