/*
 * Puts a corpse into its character's pose: the root takes the target's world position and
 * rotation, then each listed bone takes the local position and rotation of the first object with
 * its name below the target.
 */
#include "game/actors/corpses/ragdoll_clone.h"

COMPONENT(RagdollClone, Component, FIELDS(bones))

namespace {

/// The first one below, a child before its own children.
const SceneObject* findBelow(const SceneObject& top, std::string_view name) {
    for (const SceneObject& child : top.children()) {
        if (child.name == name) return &child;
        if (const SceneObject* found = findBelow(child, name)) return found;
    }
    return nullptr;
}

}  // namespace

void RagdollClone::Generate(SceneObject* target) {
    if (!target) return;
    object().setPose(target->position(), target->rotation());
    for (const Ref<SceneObject>& bone : bones) {
        const SceneObject* twin = bone ? findBelow(*target, bone->name) : nullptr;
        if (!twin) continue;
        // Local values are enough, as the root was placed first; scale is not copied.
        bone->setLocalPosition(twin->localPosition());
        bone->setLocalRotation(twin->localRotation());
    }
}
