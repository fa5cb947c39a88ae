#include "engine/core/component.h"

// The root of all components; it can't be placed in a scene itself.
static const bool componentTold = [] {
    typeEntry<Component>.name = "Component";
    types::add(typeEntry<Component>);
    return true;
}();
