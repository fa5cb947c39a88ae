#pragma once
#include "engine/engine.h"

class BoxCollider;

/// Brings a platform to a place within the present step. One with a body takes along who stands on
/// it.
void carryTo(SceneObject& platform, Vec3 place);

/// Somebody is where the box of a platform belongs: if it came back now, it would close around him.
/// Who stands on it or beside it is not in its way.
bool wouldEnclose(const BoxCollider& box, const Pose& place);
