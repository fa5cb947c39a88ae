/*
 * Turns a seed into a stream of 32-bit numbers and shapes them into floats, integers and points.
 * Every draw goes through next() and moves the one state, so the order of calls decides what each
 * caller gets.
 */
#include "engine/core/random.h"

#include <cmath>

void Random::seed(std::uint64_t seed) {
    state = seed * 6364136223846793005ull + 1442695040888963407ull;
    next();
}

std::uint32_t Random::next() {
    const std::uint64_t old = state;
    state = old * 6364136223846793005ull + 1442695040888963407ull;
    const auto mixed = std::uint32_t(((old >> 18u) ^ old) >> 27u);
    const auto turn = std::uint32_t(old >> 59u);
    return (mixed >> turn) | (mixed << ((32 - turn) & 31));
}

float Random::range(float a, float b) {
    const float share = float(next() >> 8) / float((1u << 24) - 1);
    return a + (b - a) * share;
}

int Random::range(int a, int b) {
    if (a == b) return a;
    // Backwards bounds give (b, a]: range(5, 2) has low 3 and width 3, so 3 to 5. In 64 bits
    // neither b + 1 nor the difference overflows.
    const std::int64_t low = a < b ? a : std::int64_t(b) + 1;
    const std::int64_t width = a < b ? std::int64_t(b) - a : std::int64_t(a) - b;
    return int(low + std::int64_t((std::uint64_t(next()) * std::uint64_t(width)) >> 32));
}

Vec3 Random::onSphere() {
    const float height = range(-1.0f, 1.0f);
    const float angle = range(0.0f, 360.0f);
    return direction(angle) * std::sqrt(1 - height * height) + axis::up * height;
}

// The cube root keeps points from crowding at the centre, as half the radius holds an eighth of
// the volume.
Vec3 Random::insideSphere() { return onSphere() * std::cbrt(value()); }

Vec2 Random::insideCircle() {
    const Vec3 way = direction(range(0.0f, 360.0f)) * std::sqrt(value());
    return {way.x, way.z};
}

Random& chance() {
    static Random shared;
    return shared;
}
