#pragma once
#include <span>

#include "engine/physics/collider.h"

struct ContactPoint {
    Vec3 point{0};   // on the struck surface
    Vec3 normal{0};  // from there towards the own body
};

/// Two solid colliders that touch, told from the side of one of them. Valid during the hook.
struct Collision {
    Collider& own;
    Collider& other;
    Body* otherBody;  // none for what stands still
    /// At least one; none when the touch has ended.
    std::span<const ContactPoint> contacts;
    /// Of the own body against the other, just before the blow.
    Vec3 relativeVelocity{0};

    SceneObject& object() const { return other.object(); }
};
