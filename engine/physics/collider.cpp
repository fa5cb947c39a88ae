/*
 * Turns the fields of each collider into a ColliderShape that is scaled but neither turned nor
 * moved. Questions about the world carry the point into that space, ask the shape and carry the
 * result back by rotation and position. The shape is made afresh for each question, so changed
 * fields count at once here.
 */
#include "engine/physics/collider.h"

#include "engine/physics/simulation.h"

COMPONENT(Collider, Component, FIELDS(isTrigger, friction, bounce))
COMPONENT(BoxCollider, Collider, FIELDS(centre, size))
COMPONENT(SphereCollider, Collider, FIELDS(centre, radius))
COMPONENT(CapsuleCollider, Collider, FIELDS(centre, radius, height, axis))
COMPONENT(MeshCollider, Collider, FIELDS(mesh, convex))

namespace {

constexpr float smallest = 1e-3f;  // the simulation needs some substance

float largest(Vec3 v) { return std::max({std::abs(v.x), std::abs(v.y), std::abs(v.z)}); }

}  // namespace

void Collider::joinWorld() {
    if (Simulation::running) Simulation::running->add(*this);
}

void Collider::leaveWorld() {
    if (twin) Simulation::running->remove(*this);
}

// A body that is off is passed over, and the search goes on above it.
Body* Collider::body() const {
    for (const SceneObject* at = &object(); at; at = at->parent())
        if (Body* body = at->get<Body>(); body && body->isEnabled()) return body;
    return nullptr;
}

Bounds Collider::bounds() const {
    const SceneObject& place = object();
    const Bounds own = shape(place.worldScale()).bounds();
    const glm::mat3 turn = glm::mat3_cast(place.rotation());
    const Vec3 centre = place.position() + turn * own.centre();
    const Vec3 half = own.size() * 0.5f;
    // Each column of the rotation adds its share to every world axis. A cube with half size 1,
    // turned 45 degrees about y, reaches 0.71 + 0.71 = 1.41 along x and z, and 1 along y.
    const Vec3 reach =
        glm::abs(turn[0]) * half.x + glm::abs(turn[1]) * half.y + glm::abs(turn[2]) * half.z;
    return {centre - reach, centre + reach};
}

Vec3 Collider::closestPoint(Vec3 point) const {
    const SceneObject& place = object();
    const Vec3 local = place.directionToLocal(point - place.position());
    const Vec3 closest = shape(place.worldScale()).closestPoint(local);
    // Inside, the point is given back untouched, without the rounding of the way there and back.
    return closest == local ? point : place.position() + place.directionToWorld(closest);
}

bool Collider::contains(Vec3 point) const {
    const SceneObject& place = object();
    return shape(place.worldScale()).contains(place.directionToLocal(point - place.position()));
}

void Collider::addTriangles(Triangles& to) const {
    const SceneObject& place = object();
    // The matrix leaves out the scale, which is already in the shape.
    shape(place.worldScale())
        .addTriangles(to,
                      glm::translate(Mat4(1), place.position()) * glm::mat4_cast(place.rotation()));
}

ColliderShape BoxCollider::shape(Vec3 scale) const {
    // The size is kept as half lengths. A mirrored scale is made positive there but still moves
    // the centre to the other side: size 2 at scale -3 gives 3.
    return {.kind = ColliderShape::Kind::box,
            .centre = centre * scale,
            .size = glm::max(glm::abs(size * scale) * 0.5f, Vec3(smallest))};
}

ColliderShape SphereCollider::shape(Vec3 scale) const {
    return {.kind = ColliderShape::Kind::sphere,
            .centre = centre * scale,
            .size = Vec3(std::max(radius * largest(scale), smallest), 0, 0)};
}

ColliderShape CapsuleCollider::shape(Vec3 scale) const {
    const int along = int(axis);
    Vec3 across = scale;
    // The scale along the axis must not thicken the capsule, so it is taken out before the largest
    // is sought.
    across[along] = 0;
    const float round = std::max(radius * largest(across), smallest);
    // Half the distance between the centres of the round ends. Radius 0.5 and height 2 at scale 3
    // along the axis give 3 - 0.5 = 2.5; squashed below its own thickness, it becomes a ball.
    const float straight = std::max(height * std::abs(scale[along]) * 0.5f - round, 0.0f);
    return {.kind = ColliderShape::Kind::capsule,
            .axis = axis,
            .centre = centre * scale,
            .size = Vec3(round, straight, 0)};
}

ColliderShape MeshCollider::shape(Vec3 scale) const {
    // SolidMesh reads the first corner at once, and `contains` divides by the scale, so a mesh
    // without a triangle or with a flat scale must stop here.
    if (!mesh || mesh->corners.size() < 3 || scale.x * scale.y * scale.z == 0) return {};
    // For meshes `size` carries the scale, not half lengths.
    return {.kind = convex || isTrigger ? ColliderShape::Kind::skin : ColliderShape::Kind::surface,
            .size = scale,
            .mesh = mesh};
}
