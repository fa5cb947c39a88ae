/*
 * Finds objects by path and gives the fields of their components as text, or "none" where a step
 * of the lookup fails.
 */
#include "engine/scene/inspect.h"

#include "engine/scene/world.h"

SceneObject* inspect::find(std::string_view path) {
    // For "Room/Gate/Lock" the world looks up "Room", and that object its child "Gate/Lock".
    const auto slash = path.find('/');
    SceneObject* object = world().find(path.substr(0, slash));
    return object && slash != path.npos ? object->child(path.substr(slash + 1)) : object;
}

std::string inspect::value(const SceneObject* object, std::string_view place) {
    const auto dot = place.find('.');
    const Type* type = types::find(place.substr(0, dot));
    if (!object || !type || dot == place.npos) return "none";
    // The first component that is of the type, or derived from it, and has the field answers.
    for (const Component* part : object->components()) {
        const Field* field =
            part->type().isA(*type) ? part->type().field(place.substr(dot + 1)) : nullptr;
        if (!field) continue;
        std::string text;
        field->kind->print(field->in(static_cast<const void*>(part)), text);
        return text;
    }
    return "none";
}
