#pragma once
#include "engine/scene/scene_object.h"

// Solvers and springs turn bones on top of the pose that they find. What they did lasts for one
// frame: else they would add to their own work wherever no clip poses a bone anew.
namespace bends {

/// The bone has been turned; `pose` is its local rotation from before.
void add(SceneObject& bone, Quat pose);
/// Gives bones their poses back, except where somebody else has turned them since.
void takeBack();

}  // namespace bends
