/*
 * Saves work by switching components and objects off at a distance. RangedActivationCheck measures
 * from the camera, on each step and when enabled, and calls apply when the state changes; its
 * meshes are gathered on the first check. ScriptGroup measures from the player, only about every
 * tickRate seconds, and sets its scripts at each look, changed or not.
 */
#include "game/rooms/ranged_activation_check.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(RangedActivationCheck, Component,
          FIELDS(scriptList, objectList, range, cullSkinnedMeshRenderers, destroyOnDeactivation,
                 useBodyPos, state) CALLS(ClearAnimator))
COMPONENT(ScriptGroup, Component, FIELDS(radius, tickRate))

void RangedActivationCheck::init() {
    if (std::exchange(didInit, true)) return;
    anim = object().get<Animator>();
    if (cullSkinnedMeshRenderers)
        for (auto* mesh : object().getAllInChildren<SkinnedMeshRenderer>(true))
            meshes.push_back(mesh);
    if (useBodyPos) body = object().getInChildren<Body>();
    // check applies only changes. If the scene sets state to false and the camera is far away,
    // there is none, so the lists are switched off here.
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
    // Remembered, so that the distance still counts from the body's last place once the body is
    // gone.
    if (body) storedBodyPos = body->object().position();
    return storedBodyPos.value_or(object().position());
}

void RangedActivationCheck::apply() {
    for (Component& one : living(scriptList)) one.setEnabled(state);
    for (SceneObject& one : living(objectList)) one.setOn(state);
    for (SkinnedMeshRenderer& one : living(meshes)) one.setEnabled(state);
    if (anim) anim->setEnabled(state);
}

void RangedActivationCheck::RemoveMesh(const SkinnedMeshRenderer& mesh) {
    std::erase_if(meshes, [&](const auto& one) { return one == &mesh; });
}

// --- ScriptGroup

void ScriptGroup::onStart() {
    findScripts();
    timer = chance().range(0.0f, tickRate);  // not all groups in the same step
}

void ScriptGroup::findScripts() {
    constexpr std::uint32_t runs =
        1u << int(Hook::step) | 1u << int(Hook::frame) | 1u << int(Hook::lateFrame);
    // The group leaves itself out: switched off, it would get no more steps and couldn't switch
    // anything on again.
    for (Component* one : object().getAllInChildren<Component>(true))
        if (one != this && one->type().hooks & runs) scripts.push_back(one);
}

void ScriptGroup::onStep() {
    timer -= Clock::stepTime;
    // Without a player the timer runs on below 0, so the look comes in the first step that has
    // one.
    if (timer > 0 || !PlayerGlobal::instance) return;
    timer = tickRate;
    const Vec3 player = PlayerGlobal::instance->object().position();
    const bool isNear = distance(player, object().position()) < radius;
    for (Component& one : living(scripts)) one.setEnabled(isNear);
}
