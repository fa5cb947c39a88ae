/*
 * Geometry on top of glm: angles, directions, rotations and steps towards a target. Most of it
 * rests on a few helpers: unitOrZero turns vectors too short to have a direction into zero, which
 * callers test for, and wrapDegrees brings angles into one turn, from which angleDifference finds
 * the shorter way round. Cosines are clamped before acos or asin, since rounding can push them
 * just past 1 and the result would be NaN.
 */
#include "engine/core/maths.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float shortest = 1e-5f;

float wrapDegrees(float angle) {
    float wrapped = std::fmod(angle, 360.0f);
    if (wrapped < 0) wrapped += 360.0f;
    // Adding 360 to a tiny negative angle can round to 360 itself, which has to count as 0. So the
    // result is below 360: -90 gives 270.
    return wrapped >= 360.0f ? 0.0f : wrapped;
}

template <class V>
V unitOrZero(V v) {
    const float length = glm::length(v);
    return length > shortest ? v / length : V(0);
}

}  // namespace

Colour Colour::linear() const {
    auto convert = [](float c) {
        if (c <= 0.04045f) return c / 12.92f;
        // Above 1 a plain power takes over from the sRGB curve; both give 1 at 1, so glowing
        // colours join on without a jump.
        return c < 1.0f ? std::pow((c + 0.055f) / 1.055f, 2.4f) : std::pow(c, 2.2f);
    };
    return {convert(r), convert(g), convert(b), a};
}

bool Bounds::contains(Vec3 p) const {
    return p.x >= min.x && p.y >= min.y && p.z >= min.z && p.x <= max.x && p.y <= max.y &&
           p.z <= max.z;
}

// A new Bounds is the point 0 and not an empty box, so set min and max to the first point before
// including others, or the origin stays inside.
void Bounds::include(Vec3 point) {
    min = glm::min(min, point);
    max = glm::max(max, point);
}

void Bounds::include(const Bounds& other) {
    include(other.min);
    include(other.max);
}

Vec3 unit(Vec3 v) { return unitOrZero(v); }
Vec2 unit(Vec2 v) { return unitOrZero(v); }
float distance(Vec3 a, Vec3 b) { return glm::length(a - b); }

float blend(float a, float b, float factor) { return a + (b - a) * clamp01(factor); }
Vec2 blend(Vec2 a, Vec2 b, float factor) { return a + (b - a) * clamp01(factor); }
Vec3 blend(Vec3 a, Vec3 b, float factor) { return a + (b - a) * clamp01(factor); }
Colour blend(Colour a, Colour b, float factor) { return a + (b - a) * clamp01(factor); }
Quat blend(Quat a, Quat b, float factor) { return glm::slerp(a, b, clamp01(factor)); }

// The result isn't wrapped: halfway from 350 to 10 is 360.
float blendAngle(float a, float b, float factor) {
    return a + angleDifference(a, b) * clamp01(factor);
}

float angleDifference(float a, float b) {
    const float ahead = wrapDegrees(b - a);
    // From 10 to 350 is 340 ahead, so -20. Exactly opposite angles give 180, not -180.
    return ahead > 180.0f ? ahead - 360.0f : ahead;
}

float angleBetween(Vec3 a, Vec3 b) {
    const float lengths = glm::length(a) * glm::length(b);
    if (lengths <= 1e-15f) return 0;
    return glm::degrees(std::acos(std::clamp(glm::dot(a, b) / lengths, -1.0f, 1.0f)));
}

float angleBetween(Quat a, Quat b) {
    // A quaternion and its negative are the same rotation, hence the abs. Angles below about 0.16
    // degrees count as 0, and turnTowards then goes straight to its target.
    const float cosine = std::min(std::abs(glm::dot(a, b)), 1.0f);
    return cosine > 1.0f - 1e-6f ? 0.0f : glm::degrees(2.0f * std::acos(cosine));
}

float moveTowards(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

Vec3 moveTowards(Vec3 from, Vec3 to, float step) {
    const float left = distance(from, to);
    return left <= step || left == 0 ? to : from + (to - from) / left * step;
}

float turnTowards(float from, float to, float step) {
    // Arrives at exactly `to`, but is not wrapped on the way: from 350 towards 10 by 15 gives 365.
    const float ahead = angleDifference(from, to);
    return std::abs(ahead) <= step ? to : from + std::copysign(step, ahead);
}

Quat turnTowards(Quat from, Quat to, float step) {
    const float angle = angleBetween(from, to);
    // A step of 30 on a turn of 90 blends by a third; a step beyond the target is clamped by
    // blend.
    return angle == 0 ? to : blend(from, to, step / angle);
}

float heading(Vec3 d) { return glm::degrees(std::atan2(d.x, d.z)); }

Vec3 direction(float heading) {
    const float a = glm::radians(heading);
    return {std::sin(a), 0, std::cos(a)};
}

Quat fromEuler(Vec3 angles) {
    return turnAbout(axis::up, angles.y) * turnAbout(axis::right, angles.x) *
           turnAbout(axis::forward, angles.z);
}

Vec3 toEuler(Quat q) {
    const Vec3 ahead = q * axis::forward;
    // Positive pitch looks down, hence the minus.
    const float pitch = std::asin(std::clamp(-ahead.y, -1.0f, 1.0f));
    float yaw, roll;
    if (std::abs(ahead.y) > 0.99999f) {
        // Straight up or down only the sum of yaw and roll can be told: all of it is yaw.
        const Vec3 side = q * axis::right;
        yaw = std::atan2(-side.z, side.x);
        roll = 0;
    } else {
        yaw = std::atan2(ahead.x, ahead.z);
        // Taking yaw and pitch out again leaves only the turn about z, which shows in where the
        // right axis has gone.
        const Quat rest = glm::inverse(fromEuler({glm::degrees(pitch), glm::degrees(yaw), 0})) * q;
        const Vec3 side = rest * axis::right;
        roll = std::atan2(side.y, side.x);
    }
    return {wrapDegrees(glm::degrees(pitch)), wrapDegrees(glm::degrees(yaw)),
            wrapDegrees(glm::degrees(roll))};
}

Quat turnAbout(Vec3 axis, float angle) {
    const Vec3 about = unit(axis);
    return about == Vec3(0) ? noTurn : glm::angleAxis(glm::radians(angle), about);
}

Quat turnFrom(Vec3 direction, Vec3 other) {
    const Vec3 from = unit(direction), to = unit(other);
    if (from == Vec3(0) || to == Vec3(0)) return noTurn;
    const float cosine = glm::dot(from, to);
    // Normalizing (1 + cosine, cross) gives the quaternion of half the angle without any
    // trigonometry. Near opposite directions both parts vanish, so those are handled below.
    if (cosine > -0.9999f) return glm::normalize(Quat(1 + cosine, glm::cross(from, to)));
    // Right behind: any axis across will do, best the one that keeps the head up.
    const Vec3 side = glm::cross(from, axis::up);
    return turnAbout(glm::length(side) > 0.01f ? glm::cross(side, from) : axis::right, 180);
}

Quat lookAlong(Vec3 direction, Vec3 up) {
    const Vec3 ahead = unit(direction);
    if (ahead == Vec3(0)) return noTurn;
    // Zero when looking along `up`. The next choice then gives, for straight up or down, the same
    // rotation as pitching from +z; the last is for an `up` and direction that both lie along z.
    Vec3 side = unit(glm::cross(up, ahead));
    if (side == Vec3(0))
        side = unit(glm::cross(ahead.y > 0 ? -axis::forward : axis::forward, ahead));
    if (side == Vec3(0)) side = axis::right;
    return glm::normalize(glm::quat_cast(glm::mat3(side, glm::cross(ahead, side), ahead)));
}

float repeat(float value, float length) {
    // floor rather than fmod, so that negative values wrap upwards: -1 in a length of 3 gives 2.
    return length <= 0 ? 0 : std::clamp(value - std::floor(value / length) * length, 0.0f, length);
}
