/*
 * Gathers a plant's skinned meshes and raises one decay value on all of them.
 */
#include "game/enemies/plants/crumbling.h"

#include "engine/core/living.h"
#include "engine/render/mesh_renderer.h"

void Crumbling::take(const SceneObject& plant) {
    for (SkinnedMeshRenderer* one : plant.getAllInChildren<SkinnedMeshRenderer>())
        meshes.push_back(one);
}

bool Crumbling::goOn(float step) {
    static const ValueName amount = "_Decay";
    constexpr float gone = 2;
    // Once gone, it answers at once and leaves the meshes alone.
    if (decay >= gone) return true;
    decay += step;
    for (Drawable& one : living(meshes)) one.properties.set(amount, decay);
    return decay >= gone;
}
