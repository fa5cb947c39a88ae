/*
 * Makes a corpse's bones float in water and sound when they strike. Each component works on its
 * own bone.
 */
#include "game/actors/corpses/ragdoll_bones.h"

#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "game/core/sound_engine.h"

COMPONENT(RagdollWaterChecker, Component)
COMPONENT(RagdollImpact, Component, FIELDS(impactSoundId, velocityId, limiter))

void RagdollWaterChecker::onTriggerEnter(Collider& other) {
    if (other.object().layer() != layers::find("Water")) return;
    // The water object's own height counts as the surface.
    surface = other.object().position().y;
    floating = true;
    // From here on the lift and sink in onStep replace gravity.
    if (auto* body = object().get<Body>()) body->useGravity = false;
}

void RagdollWaterChecker::onStep() {
    constexpr float deep = 0.1f, lift = 0.8f, sink = 0.6f, drag = 0.98f, bobDrag = 0.85f;
    auto* body = object().get<Body>();
    if (!floating || !body) return;
    const float height = object().position().y;
    Vec3 speed = body->velocity();
    // Changes of speed per step. In the 0.1 units below the surface neither applies, and the drag
    // lets the bobbing die down.
    if (height < surface - deep)
        speed.y += lift;
    else if (height > surface)
        speed.y -= sink;
    body->setVelocity(
        {speed.x * drag, height < surface ? speed.y * bobDrag : speed.y, speed.z * drag});
}

void RagdollImpact::onCollisionEnter(const Collision& collision) {
    if (stop) return;
    if (!velocityId.empty())
        SoundEngine::SetFloat(velocityId, glm::length(collision.relativeVelocity), &object());
    if (!impactSoundId.empty()) SoundEngine::Event(impactSoundId, &object());
    // With limiter 2 the second sound sets stop; 0 is never counted down.
    if (limiter > 0) stop = --limiter == 0;
}
