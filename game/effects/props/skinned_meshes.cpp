/*
 * Freezes each skinned mesh below the object into a plain mesh at the start, then switches off
 * what animated it. The pose is the one the figure has when onStart runs.
 */
#include "game/effects/props/skinned_meshes.h"

#include "engine/animation/animator.h"
#include "engine/render/mesh_renderer.h"

COMPONENT(SkinnedMeshBaker, Component)

void SkinnedMeshBaker::onStart() {
    for (SkinnedMeshRenderer* skin : object().getAllInChildren<SkinnedMeshRenderer>()) {
        const SceneObject& figure = skin->object();
        SceneObject& baked = createObject("_bakedMesh");
        baked.setParent(&object());
        baked.setPose(figure.position(), figure.rotation());
        baked.setLocalScale(figure.localScale());
        baked.add<MeshRenderer>([&](MeshRenderer& still) {
            still.mesh = skin->bake();
            still.materials = skin->materials;
        });
        // Comes after the mesh and materials have been taken from it, so that figure and copy are
        // not shown together.
        skin->object().setOn(false);
    }
    SceneObject* bones = object().child(0);
    if (bones && bones->name == "Armature") bones->setOn(false);
    if (auto* anim = object().get<Animator>()) anim->setEnabled(false);
}
