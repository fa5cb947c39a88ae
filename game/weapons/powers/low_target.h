#pragma once
#include <optional>

#include "game/actors/damageable.h"

class Bullet;

/// What a shot in level flight would pass over: it is low, or stands on lower ground.
struct LowTarget {
    Damageable* target;
    Vec3 place;  // where to hit it
};

/// The first one along `way` to which the shot could sink.
std::optional<LowTarget> findLowTarget(const Bullet& shot, Vec3 way, float reach);
/// The enemy next to the aim, up to `angle` degrees to either side.
std::optional<LowTarget> findLowEnemyBeside(const Bullet& shot, Vec3 aim, float angle, float reach);
