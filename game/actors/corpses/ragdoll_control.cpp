/*
 * Runs a corpse on two clocks. Frames raise dissolve, fade the renderers and let the soul go;
 * steps count down to the removal of joints, bodies and colliders. Either clock can reach end(),
 * which sets done and thereby stops the dissolving. Init() collects what both need and works only
 * once, so it may be called ahead of onStart().
 */
#include "game/actors/corpses/ragdoll_control.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/physics/joint.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/corpses/enemy_drop.h"
#include "game/actors/corpses/ragdoll_bones.h"

COMPONENT(RagdollControl, Component,
          FIELDS(survivingObjects, separateSurvivngObjects, physicsKillTimer, destroyOnDissolve))

void RagdollControl::Init() {
    if (std::exchange(initialisedRagdoll, true)) return;
    body = object().getInChildren<Body>();
    drop = object().getInChildren<EnemyDrop>();
    for (Drawable* one : object().getAllInChildren<MeshRenderer>()) renderers.push_back(one);
    for (Drawable* one : object().getAllInChildren<SkinnedMeshRenderer>()) renderers.push_back(one);
}

void RagdollControl::onStart() {
    Init();
    if (auto* particles = object().get<ParticleSystem>()) particles->play();
}

void RagdollControl::onFrame() {
    constexpr float dissolveTime = 1.5f, soulLeaves = 0.6f;
    static const ValueName amount = "_DissolveAmount";
    if (done || !(dissolveCorpses || localDissolve)) return;
    // From -1 to 1 takes 2 * 1.5 = 3 seconds: it lies for 1.5, then dissolves for 1.5, and the
    // soul leaves at 0.6, after 2.4 seconds.
    dissolve += Clock::frameTime() / dissolveTime;
    for (Drawable& one : living(renderers)) one.properties.set(amount, std::max(0.0f, dissolve));
    if (dissolve >= soulLeaves && !std::exchange(droppedSoul, true) && drop) drop->DropSoul();
    if (dissolve >= 1) end();
}

void RagdollControl::end() {
    // Moved up beside the corpse first, so they are no longer below it when it is destroyed.
    for (SceneObject& one : living(survivingObjects)) one.setParent(object().parent());
    if (destroyOnDissolve) object().destroy();
    done = true;
}

void RagdollControl::onStep() {
    if (countDown(physicsKillTimer, Clock::stepTime)) endPhysics();
}

void RagdollControl::endPhysics() {
    const auto remove = [](const auto& all) {
        for (Component* one : all) one->destroy();
    };
    if (separateSurvivngObjects) end();
    // Joints and helpers go before the bodies they work with.
    remove(object().getAllInChildren<Joint>());
    remove(object().getAllInChildren<RagdollWaterChecker>());
    remove(object().getAllInChildren<RagdollImpact>());
    for (Body* bone : object().getAllInChildren<Body>()) {
        bone->setVelocity(Vec3(0));
        bone->frozen = Frozen::all;
        bone->destroy();
    }
    remove(object().getAllInChildren<Collider>());
    setEnabled(false);
}
