#pragma once
#include "engine/engine.h"

/// A copy of the template, as that part of it which somebody goes on with:
///
///     if (auto* bullet = spawnPart<Bullet>(shotTemplate, muzzle)) bullet->Shoot(ahead, 1);
///
/// None without a template, or if it has no such part.
template <class Part, class... Place>
Part* spawnPart(const Ref<SceneObject>& original, Place&&... place) {
    const Ref<SceneObject> copy = spawn(original, std::forward<Place>(place)...);
    return copy ? copy->get<Part>() : nullptr;
}
