#pragma once
#include <string>
#include <string_view>

#include "engine/scene/scene_object.h"

/// Looking into a running world, for consoles and playthroughs.
namespace inspect {

/// By its name, or by the way to it: "Gate/Lever".
SceneObject* find(std::string_view path);
/// "Door.open" of an object: the field of the first component of that kind, as text. "none" when there
/// is no such thing.
std::string value(const SceneObject* object, std::string_view place);

}  // namespace inspect
