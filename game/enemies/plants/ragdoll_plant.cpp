#include "game/enemies/plants/ragdoll_plant.h"

#include "engine/render/mesh_renderer.h"

COMPONENT(RagdollPlant, Component)

void RagdollPlant::onStart() {
    for (SkinnedMeshRenderer* one : object().getAllInChildren<SkinnedMeshRenderer>())
        meshes.push_back(one);
}

void RagdollPlant::onFrame() {
    static const ValueName amount = "_Decay";
    constexpr float gone = 2, pace = 0.5f;  // a second
    decay += pace * Clock::frameTime();
    for (const Ref<Drawable>& one : meshes)
        if (one) one->properties.set(amount, decay);
    if (decay >= gone) object().destroy();
}
