#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/triangles.h"

/// Triangles with their vertex attributes. Each list of attributes is as long as `points` or empty.
struct MeshData : Triangles {
    std::vector<Vec3> normals;  // empty: computed from the triangles
    std::vector<Vec2> uvs;
    std::vector<Colour> colours;  // empty: white

    /// For skinned meshes: up to four bones move each point.
    struct BoneWeights {
        std::array<std::uint8_t, 4> bones{};
        std::array<float, 4> weights{1, 0, 0, 0};
    };
    std::vector<BoneWeights> boneWeights;
    struct Bone {
        std::string name;
        Mat4 fromMesh{1};  // bind pose: from mesh space to bone space
    };
    std::vector<Bone> bones;

    Bounds bounds() const;
    /// Adds the other's triangles as they are, without its parts and bones.
    void add(const MeshData& other);
    void transform(const Mat4& matrix);
    void paint(Colour colour);
    void computeNormals();
};

/// An immutable mesh that many objects share. A handle: copies refer to the same mesh.
class Mesh {
public:
    Mesh() = default;
    Mesh(std::nullptr_t) {}

    /// assets/models/NAME.json, .gltf, .glb or .obj, cached. A missing or broken file logs an error
    /// and gives a spiky stand-in.
    static Mesh find(std::string_view name);
    static Mesh make(MeshData data);

    const MeshData& data() const;
    const Bounds& bounds() const;
    /// For each bone, in its own space, the bounds of the points that it moves; min > max: none.
    const std::vector<Bounds>& boneBounds() const;
    const std::string& name() const;

    explicit operator bool() const { return shape != nullptr; }
    friend bool operator==(const Mesh&, const Mesh&) = default;

    struct Shape;
    Shape* get() const { return shape.get(); }

private:
    std::shared_ptr<Shape> shape;
};

/// Scene data names a file or writes a shape down where it is used (see shapes.h):
/// {"shape": "box", "size": [1, 2, 1], "bevel": 0.05}. Equal ones share one mesh.
template <>
struct FieldTraits<Mesh> {
    static void read(Mesh& field, const Json& from, FieldSource& source);
    static void print(const Mesh& field, std::string& to);
};
