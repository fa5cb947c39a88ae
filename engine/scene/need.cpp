/*
 * Finds a field's name by comparing addresses through all base types, and stops a component that
 * lacks something by disabling it and throwing.
 */
#include "engine/scene/need.h"

#include <stdexcept>

const char* needs::fieldName(const Component& component, const void* place) {
    for (const Type* type = &component.type(); type; type = type->base)
        for (const Field& field : type->fields)
            if (field.in(&component) == place) return field.name;
    return nullptr;
}

void needs::missing(Component& component, const std::string& parts) {
    // Comes first, because the throw leaves the start hook at once.
    component.setEnabled(false);
    throw std::runtime_error("needs " + parts);
}
