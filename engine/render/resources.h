#pragma once
#include <optional>

#include "engine/render/graphics.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/mesh_pieces.h"
#include "engine/render/texture.h"

// The data behind the handles, for the .cpp files of this folder. Uploaded when first drawn.

struct Texture::Data {
    std::string name;
    int width = 1, height = 1;
    Format format = Format::colour;
    Sampling sampling = Sampling::smooth;
    bool repeating = false;
    bool isTarget = false;
    std::vector<std::uint8_t> pixels;        // empty after the upload
    const graphics::Target* lent = nullptr;  // refers to this target while an image effect draws

    Data() = default;
    Data(const Data&) = delete;
    ~Data();
    /// The OpenGL texture; uploads it when needed.
    GLuint picture();
    /// A framebuffer that draws into it.
    GLuint frame();

private:
    void send();
    GLuint texture = 0, framebuffer = 0;
};

/// Made once, without files: "white", "black", "noise" (soft, repeats), "dot" (soft round spot),
/// "cracks", "leaves" (light that falls through them).
/// None for another name.
Texture builtInTexture(std::string_view name);

/// A vertex in the buffer.
struct PackedPoint {
    Vec3 place;
    Vec3 normal;
    Vec2 uv;
    std::uint16_t colour[4];  // linear, half floats: may be above 1
};
struct PackedBoneWeights {
    std::uint8_t bones[4];
    std::uint8_t weights[4];
};
void packColour(Colour colour, std::uint16_t to[4]);
/// Sets the vertex attributes for PackedPoints in the bound buffer.
void describePackedPoints();

struct Mesh::Shape {
    std::string name;
    MeshData data;
    Bounds bounds;
    std::vector<Bounds> boneBounds;
    std::vector<std::vector<MeshPiece>> pieces;  // of each part
    int number;                                  // for sorting

    explicit Shape(MeshData data);
    Shape(const Shape&) = delete;
    ~Shape();
    GLuint vertexArray();

private:
    GLuint points = 0, boneWeights = 0, corners = 0, array = 0;
};

class Shader;

struct Material::Data {
    std::string name;
    std::string shaderName;
    PropertyBlock properties;
    std::optional<int> drawOrder;

    const Shader& shader();
    /// Whether the shader is of this kind; logs an error once when it isn't.
    bool isFor(int shaderKind);
    /// The values in the shader's layout, see Shader::pack.
    const std::vector<Vec4>& packed();
    /// Equal for materials that bind the same textures.
    std::uint64_t textureKey();
    /// See Shader::partsFor.
    int parts();

private:
    void bringUpToDate();
    const Shader* found = nullptr;
    bool wasLogged = false;
    std::uint32_t packedVersion = 0;
    std::vector<Vec4> numbers;
    std::uint64_t textures = 0;
    int wantedParts = 0;
};
