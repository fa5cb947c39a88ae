#pragma once
#include <string>

#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

/// Says from a component's start hook what it can't work without, so that nothing else asks for it:
///
///     void Guard::onStart() {
///         need(*this, body, anim);
///
/// What isn't set is looked for on the component's own object, else below it; fields are left to
/// the scene. If anything is missing, the start hook ends here with one line in the log, and the
/// component stays off.
template <class... Part>
void need(Component& component, Ref<Part>&... parts);

namespace needs {

/// The name of the field at this place that scenes set; nullptr when it is none.
const char* fieldName(const Component& component, const void* place);
[[noreturn]] void missing(Component& component, const std::string& parts);

template <class T>
void check(const Component& component, Ref<T>& part, std::string& missing) {
    if (part) return;
    const char* name = fieldName(component, &part);
    if constexpr (!std::is_same_v<T, SceneObject>) {
        const SceneObject& object = component.object();
        if (!name) {
            part = object.get<T>();
            if (!part) part = object.getInChildren<T>();
            if (!part) part = object.getInChildren<T>(true);
            name = typeOf<T>().name;
        }
        if (part) return;
    }
    if (!missing.empty()) missing += ", ";
    missing += name ? name : "a part";
}

}  // namespace needs

template <class... Part>
void need(Component& component, Ref<Part>&... parts) {
    std::string missing;
    (needs::check(component, parts, missing), ...);
    if (!missing.empty()) needs::missing(component, missing);
}
