/*
 * Switches components on and off through Life and queues those to be destroyed in the world's
 * state.
 */
#include "engine/scene/component.h"

#include "engine/scene/life.h"
#include "engine/scene/world_state.h"

// The root of all components; it can't be placed in a scene itself.
static const bool componentTold = [] {
    // Entered by hand, since COMPONENT asks for a base class.
    typeEntry<Component>.name = "Component";
    types::add(typeEntry<Component>);
    return true;
}();

void Component::setEnabled(bool on) {
    if (enabled == on) return;
    enabled = on;
    if (on)
        Life::wake(*this);
    else
        Life::sleep(*this);
}

void Component::destroy() {
    // The mark keeps a second call from queueing the component twice; parts of templates aren't
    // queued.
    if (doomed || owner->isTemplate()) return;
    doomed = true;
    world().state->doomedComponents.push_back(this);
}

RoutineHandle Component::startRoutine(Routine routine) {
    return Routines::start(*this, std::move(routine));
}

std::string Component::path() const { return text::join(owner->path(), " (", ownType->name, ')'); }
