#pragma once
#include "engine/engine.h"

/// Turns an upright object by a share of what it still lacks to look along `way`.
void turnToFace(SceneObject& who, Vec3 way, float share);
