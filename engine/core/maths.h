#pragma once
#define GLM_FORCE_CTOR_INIT
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// Space is x right, y up, z forward. Angles are in degrees. Yaw turns +z towards +x,
// a pitch of -90 makes forward point up.

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

namespace axis {
inline constexpr Vec3 right{1, 0, 0};
inline constexpr Vec3 up{0, 1, 0};
inline constexpr Vec3 forward{0, 0, 1};
}  // namespace axis

inline constexpr Quat noTurn{1, 0, 0, 0};

struct Pose {
    Vec3 position{0};
    Quat rotation = noTurn;
    bool operator==(const Pose&) const = default;
};

/// Four floats in gamma space; values above 1 are kept (they glow).
struct Colour {
    float r = 0, g = 0, b = 0, a = 0;

    constexpr Colour() = default;
    constexpr Colour(float red, float green, float blue, float alpha = 1)
        : r(red), g(green), b(blue), a(alpha) {}

    /// Red, green and blue converted from gamma to linear space; alpha stays.
    Colour linear() const;
    constexpr Colour withAlpha(float alpha) const { return {r, g, b, alpha}; }

    friend constexpr bool operator==(const Colour&, const Colour&) = default;
    friend constexpr Colour operator*(Colour c, float f) {
        return {c.r * f, c.g * f, c.b * f, c.a * f};
    }
    friend constexpr Colour operator*(Colour c, Colour d) {
        return {c.r * d.r, c.g * d.g, c.b * d.b, c.a * d.a};
    }
    friend constexpr Colour operator+(Colour c, Colour d) {
        return {c.r + d.r, c.g + d.g, c.b + d.b, c.a + d.a};
    }
    friend constexpr Colour operator-(Colour c, Colour d) {
        return {c.r - d.r, c.g - d.g, c.b - d.b, c.a - d.a};
    }

    static const Colour white, black, clear, red;
};
inline constexpr Colour Colour::white{1, 1, 1, 1};
inline constexpr Colour Colour::black{0, 0, 0, 1};
inline constexpr Colour Colour::clear{0, 0, 0, 0};
inline constexpr Colour Colour::red{1, 0, 0, 1};

/// An axis-aligned box in the world.
struct Bounds {
    Vec3 min{0}, max{0};
    Vec3 centre() const { return (min + max) * 0.5f; }
    Vec3 size() const { return max - min; }
    bool contains(Vec3 point) const;
    void include(Vec3 point);
    void include(const Bounds& other);
};

constexpr float clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }

/// The vector at length 1; zero when it is 1e-5 long or shorter.
Vec3 unit(Vec3 v);
Vec2 unit(Vec2 v);
float distance(Vec3 a, Vec3 b);
/// The vector without its height.
constexpr Vec3 flat(Vec3 v) { return {v.x, 0, v.z}; }

/// From a to b; the factor is clamped to 0..1.
float blend(float a, float b, float factor);
Vec2 blend(Vec2 a, Vec2 b, float factor);
Vec3 blend(Vec3 a, Vec3 b, float factor);
Colour blend(Colour a, Colour b, float factor);
/// Rotations blend along the shorter arc at even speed.
Quat blend(Quat a, Quat b, float factor);
/// Angles blend the shorter way round.
float blendAngle(float a, float b, float factor);

/// How far b is ahead of a, the shorter way round: -180..180.
float angleDifference(float a, float b);
/// Angle between two directions, 0..180; 0 when one of them has no length.
float angleBetween(Vec3 a, Vec3 b);
float angleBetween(Quat a, Quat b);

/// At most `step` closer to the target, never past it.
float moveTowards(float from, float to, float step);
Vec3 moveTowards(Vec3 from, Vec3 to, float step);
float turnTowards(float fromAngle, float toAngle, float step);
Quat turnTowards(Quat from, Quat to, float step);

/// Heading of a direction: 0 along +z, 90 along +x.
float heading(Vec3 direction);
/// The level direction that has this heading.
Vec3 direction(float heading);

/// Turns about z, then x, then y.
Quat fromEuler(Vec3 angles);
/// Read back as 0 to 360.
Vec3 toEuler(Quat rotation);
Quat turnAbout(Vec3 axis, float angle);
/// The shortest turn that brings one direction to the other; no turn when one has no length.
Quat turnFrom(Vec3 direction, Vec3 other);
/// The rotation whose forward axis is `direction`; no turn for a zero direction.
Quat lookAlong(Vec3 direction, Vec3 up = axis::up);

/// A value that wraps into 0..length.
float repeat(float value, float length);
