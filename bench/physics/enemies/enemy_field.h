#pragma once
#include <bit>
#include <cmath>
#include <cstdint>
#include <vector>

#include "engine/core/maths.h"

/// Where everything stands: 300 blocks and as many enemies as wanted. The generator is that of the
/// Godot engine, so that a project there can have the same field.
class EnemyField {
public:
    explicit EnemyField(int enemyCount) {
        next();
        state += 1;  // the seed
        next();
        for (int i = 0; i < 300; ++i) blocks.push_back(place(95, 2));
        for (int i = 0; i < enemyCount; ++i) enemies.push_back(place(90, 0.6f));
    }
    std::vector<Vec3> blocks, enemies;

    static Vec3 preyPlace(int step, float speed = 15) {
        constexpr float round = 30;
        const float angle = float(step) * 0.02f * speed / round;
        return {round * std::cos(angle), 0.6f, round * std::sin(angle)};
    }

private:
    Vec3 place(float reach, float height) {
        const float x = value() * 2 * reach - reach;
        return {x, height, value() * 2 * reach - reach};
    }
    float value() {
        const int zeros = std::countl_zero(next());
        return std::ldexp(float(next() | 0x80000001u), -32 - zeros);
    }
    std::uint32_t next() {
        const std::uint64_t old = state;
        state = old * 6364136223846793005u + (1442695040888963407u << 1 | 1);
        return std::rotr(std::uint32_t((old >> 18 ^ old) >> 27), int(old >> 59));
    }
    std::uint64_t state = 0;
};
