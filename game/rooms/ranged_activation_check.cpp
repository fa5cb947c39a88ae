#include "game/rooms/ranged_activation_check.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/mesh_renderer.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(RangedActivationCheck, Component,
          FIELDS(scriptList, objectList, range, cullSkinnedMeshRenderers, destroyOnDeactivation,
                 useBodyPos, state) CALLS(ClearAnimator))

void RangedActivationCheck::init() {
    if (std::exchange(didInit, true)) return;
    anim = object().get<Animator>();
    if (cullSkinnedMeshRenderers)
        for (auto* mesh : object().getAllInChildren<SkinnedMeshRenderer>(true))
            meshes.push_back(mesh);
    if (useBodyPos) body = object().getInChildren<Body>();
    if (!state) apply();
}

void RangedActivationCheck::check() {
    init();
    const auto* rig = CameraMovementControl::instance.get();
    if (!rig) return;
    const bool isNear = distance(place(), rig->object().position()) < range;
    if (std::exchange(state, isNear) != isNear) apply();
    if (!isNear && destroyOnDeactivation) object().destroy();
}

Vec3 RangedActivationCheck::place() {
    if (body) storedBodyPos = body->object().position();
    return storedBodyPos.value_or(object().position());
}

void RangedActivationCheck::apply() {
    for (const Ref<Component>& one : scriptList)
        if (one) one->setEnabled(state);
    for (const Ref<SceneObject>& one : objectList)
        if (one) one->setOn(state);
    for (const Ref<SkinnedMeshRenderer>& one : meshes)
        if (one) one->setEnabled(state);
    if (anim) anim->setEnabled(state);
}

void RangedActivationCheck::RemoveMesh(const SkinnedMeshRenderer& mesh) {
    std::erase_if(meshes, [&](const auto& one) { return one == &mesh; });
}
