#pragma once
#include "engine/core/triangles.h"
#include "engine/scene/scene_object.h"

class Body;
struct ColliderShape;
struct ColliderTwin;

/// A solid shape, or a volume that notices who is inside. The nearest Body on its object or above
/// carries it; without one it stands still and takes part by its place alone.
///
/// Its fields may change at any time. Whether it is a trigger counts at once, a new shape from the
/// next physics step on.
class Collider : public Component {
public:
    bool isTrigger = false;
    float friction = 0.6f;  // 0: ice; two surfaces share the geometric mean
    float bounce = 0;       // 0 to 1: how much of the speed comes back

    /// The body that carries it, or none.
    Body* body() const;

    // These answer by the present place and shape, also while the collider is off.
    Bounds bounds() const;  // in the world
    /// The point itself when it lies inside.
    Vec3 closestPoint(Vec3 point) const;
    bool contains(Vec3 point) const;

    /// Adds its surface in the world; round shapes become a few flat faces.
    void addTriangles(Triangles& to) const;

protected:
    void joinWorld() override;
    void leaveWorld() override;

private:
    friend class Simulation;
    friend class Contacts;
    /// What the fields come to on an object of this scale.
    virtual ColliderShape shape(Vec3 scale) const = 0;
    ColliderTwin* twin = nullptr;  // what the simulation keeps of it
};

class BoxCollider : public Collider {
public:
    Vec3 centre{0};
    Vec3 size{1};

private:
    ColliderShape shape(Vec3 scale) const override;
};

/// Stays round under an uneven scale: the largest counts.
class SphereCollider : public Collider {
public:
    Vec3 centre{0};
    float radius = 0.5f;

private:
    ColliderShape shape(Vec3 scale) const override;
};

enum class CapsuleAxis { x, y, z };
ENUM_NAMES(CapsuleAxis, "x", "y", "z")

class CapsuleCollider : public Collider {
public:
    Vec3 centre{0};
    float radius = 0.5f;
    float height = 2;  // with both round ends
    CapsuleAxis axis = CapsuleAxis::y;

private:
    ColliderShape shape(Vec3 scale) const override;
};

/// The triangles themselves, for what stands still or is kinematic; or the tight convex skin around
/// them. Triggers and bodies that physics moves always get the skin.
class MeshCollider : public Collider {
public:
    SharedTriangles mesh;  // in the object's own space
    bool convex = false;

private:
    ColliderShape shape(Vec3 scale) const override;
};
