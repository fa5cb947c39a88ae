#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/field.h"
#include "engine/core/maths.h"

/// The bare form of a mesh: what colliders and walkable ground are made from.
struct Triangles {
    std::vector<Vec3> points;
    std::vector<std::uint32_t> corners;  // three to a triangle, clockwise seen from its front

    /// Runs of triangles that have a material of their own; empty: all are one part.
    struct Part {
        std::uint32_t firstCorner = 0, cornerCount = 0;
    };
    std::vector<Part> parts;

    int partCount() const { return parts.empty() ? 1 : int(parts.size()); }
    std::span<const std::uint32_t> part(int index) const;
    /// Adds some triangles of another mesh, moved into place.
    void add(const Triangles& other, std::span<const std::uint32_t> corners, const Mat4& place);
    void add(const Triangles& other, const Mat4& place = Mat4(1)) {
        add(other, other.corners, place);
    }
};

/// Shared by all who use the mesh and never changed.
using SharedTriangles = std::shared_ptr<const Triangles>;

/// In scene data a mesh, written as for whoever draws it. The part of the engine that reads meshes
/// puts its reader here; it answers none after saying what is wrong.
template <>
struct FieldTraits<SharedTriangles> {
    static void read(SharedTriangles& field, const Json& from, FieldSource& source);
    static void print(const SharedTriangles& field, std::string& to);
    static inline SharedTriangles (*reader)(const Json& from, FieldSource& source) = nullptr;
};
