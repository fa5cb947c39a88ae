#pragma once
#include "engine/physics/physics.h"

/// The nearest of what stops a walker or a shot: walls and floors, no triggers.
std::optional<physics::Hit> findSolid(Vec3 from, Vec3 way, float length);
