#pragma once
#include "engine/engine.h"

/// Brings a platform to a place within the present step. One with a body takes along who stands on
/// it.
void carryTo(SceneObject& platform, Vec3 place);
