#pragma once
#include <cstdint>

#include "engine/core/maths.h"

/// A small, fast generator that gives the same numbers for the same seed on every machine.
class Random {
public:
    explicit Random(std::uint64_t seed = 1) { this->seed(seed); }
    void seed(std::uint64_t seed);

    /// In [a, b].
    float range(float a, float b);
    /// In [a, b), and a when both are equal.
    int range(int a, int b);
    /// In [0, 1].
    float value() { return range(0.0f, 1.0f); }
    bool chance(float probability) { return value() < probability || probability >= 1; }
    // Of radius 1.
    Vec3 insideSphere();
    Vec3 onSphere();
    Vec2 insideCircle();

private:
    std::uint32_t next();
    std::uint64_t state = 0;
};

/// The generator that the whole game shares. Seeded at the start, a headless run repeats exactly.
Random& chance();
