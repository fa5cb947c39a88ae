#pragma once
#include <btBulletCollisionCommon.h>

#include "engine/physics/collider.h"

// Private to engine/physics.

inline btVector3 toBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion toBullet(Quat q) { return {q.x, q.y, q.z, q.w}; }
inline Vec3 fromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quat fromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }

/// What a collider's fields come to once the scale of its object is in them. Places are along the
/// object's axes, counted from the object.
struct ColliderShape {
    enum class Kind : std::uint8_t { nothing, box, sphere, capsule, surface, skin };
    Kind kind = Kind::nothing;
    CapsuleAxis axis = CapsuleAxis::y;
    Vec3 centre{0};
    /// Box: from the centre to a corner. Sphere: the radius. Capsule: the radius, then from the
    /// centre to the middle of a round end. Meshes: the scale.
    Vec3 size{0};
    SharedTriangles mesh;

    friend bool operator==(const ColliderShape&, const ColliderShape&) = default;

    Bounds bounds() const;
    Vec3 closestPoint(Vec3 point) const;
    bool contains(Vec3 point) const;
    void addTriangles(Triangles& to, const Mat4& place) const;

    /// Where the origin of the made shape lies.
    Vec3 shapeCentre() const;
    /// The shape of a mesh only lives as long as its SolidMesh.
    std::unique_ptr<btCollisionShape> make() const;

private:
    Vec3 toCapsuleEnd() const;
};

/// Whether two shapes share a point. One of them at least is convex.
bool overlap(const btCollisionShape& a, const btTransform& placeA, const btCollisionShape& b,
             const btTransform& placeB);

/// A mesh made ready for the simulation; all colliders that use it share it.
class SolidMesh {
public:
    static std::shared_ptr<SolidMesh> of(const SharedTriangles& triangles);
    explicit SolidMesh(const SharedTriangles& triangles);

    const Bounds& bounds() const { return box; }
    btBvhTriangleMeshShape& surface();
    /// The smallest convex mesh around it.
    const Triangles& skin();

private:
    const SharedTriangles triangles;
    Bounds box;
    btTriangleIndexVertexArray vertices;
    std::unique_ptr<btBvhTriangleMeshShape> tree;
    btTriangleInfoMap edges;
    Triangles hull;
};
