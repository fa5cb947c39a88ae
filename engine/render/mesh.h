#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/triangles.h"

/// The numbers behind a mesh: its triangles, and for each of its points how it looks. These lists
/// are as long as `points` or empty.
struct MeshData : Triangles {
    std::vector<Vec3> normals;  // empty: worked out from the triangles
    std::vector<Vec2> uvs;
    std::vector<Colour> colours;  // empty: white

    /// For meshes that follow bones: up to four of them pull at each point.
    struct Pull {
        std::array<std::uint8_t, 4> bones{};
        std::array<float, 4> weights{1, 0, 0, 0};
    };
    std::vector<Pull> pulls;
    struct Bone {
        std::string name;
        Mat4 fromMesh{1};  // the mesh's space to the bone's, in the pose in which it was made
    };
    std::vector<Bone> bones;

    Bounds bounds() const;
    /// Adds the other's triangles as they are, without its parts and bones.
    void add(const MeshData& other);
    void transform(const Mat4& matrix);
    void paint(Colour colour);
    void computeNormals();
};

/// A shape that many objects share; copies of the handle speak of the same one. What is drawn
/// never changes: for another shape make another mesh.
class Mesh {
public:
    Mesh() = default;
    Mesh(std::nullptr_t) {}

    /// assets/models/NAME.json, .gltf, .glb or .obj, read at first use and kept. A missing or
    /// broken file is one line in the log and a stand-in that nobody overlooks.
    static Mesh find(std::string_view name);
    static Mesh make(MeshData data);

    const MeshData& data() const;
    const Bounds& bounds() const;
    /// For each bone, in its own space, around what it pulls at; turned inside out for nothing.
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
