/*
 * Puts splashes and rings on water. RippleSpawner casts a ray down at each physics step while the
 * player is near, and decides from the hit on a splash, a ring, both or neither; a Ripple then
 * grows, fades and destroys itself. RippleGenerator doesn't look for water: it spawns prefabs at
 * its own place on a timer. SingleRipple keeps its size and changes only its material until it is
 * done.
 */
#include "game/world/objects/water/ripples.h"

#include "engine/core/looks.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/core/spawn_part.h"
#include "game/rooms/environment_mesh_control.h"
#include "game/world/objects/water/water_area.h"

COMPONENT(RippleSpawner, Component,
          FIELDS(ripplePrefab, splashPrefab, frequency, layer, objectHeight, offset, splashScale,
                 alterRippleSpeed, maxSpeed, dontUseGlobalWaterPlane))
COMPONENT(Ripple, Component, FIELDS(mainScale, expandTime, expandTween))
COMPONENT(RippleGenerator, Component, FIELDS(singleRipplePrefab, timeBetweenRipples))
COMPONENT(SingleRipple, Component, FIELDS(lifetime))

namespace {

constexpr float wholeTurn = 360;

/// The level's own colour of splashes and rings, if it has one.
const Colour* waterColour() {
    const auto* environment = EnvironmentMeshControl::instance.get();
    return environment && environment->rippleColor.a > 0 ? &environment->rippleColor : nullptr;
}

}  // namespace

// --- RippleSpawner

void RippleSpawner::onStart() { oldPosition = object().position(); }

void RippleSpawner::onStep() {
    constexpr float earshot = 40;  // units from the player
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const Vec3 here = object().position();
    const float moved = glm::length(flat(here - oldPosition));
    // Kept up to date before the way out below, or the first step back within earshot would count
    // the whole way since then as one step's movement.
    oldPosition = here;
    if (!player || distance(here, player->object().position()) > earshot) return;

    timer += Clock::stepTime;
    // The ray starts objectHeight above the offset place and ends there, so only a surface between
    // the two counts.
    const auto water =
        physics::ray(here + offset + axis::up * objectHeight, -axis::up, objectHeight, layer);
    if (!water) {
        countDown(inWaterTimer, Clock::stepTime);
        return;
    }
    if (inWaterTimer <= 0) splash(water->point, water->collider->object());
    // Set again on each step in water and counted down outside it: the player must be out for 0.4
    // seconds, others for 2, before they splash again.
    inWaterTimer = object().tag == "Player" ? 0.4f : 2;
    if (timer < frequency) return;
    // Set to 0 instead of less one interval: the timer also runs on land, and what it gathered
    // there would come out as a burst of rings.
    timer = 0;
    ring(water->point, 1 - moved / maxSpeed);
}

void RippleSpawner::splash(Vec3 place, SceneObject& water) {
    if (!splashPrefab) return;
    SoundEngine::Event("GeneralSplash", &object());
    const Ref<SceneObject> drops =
        spawn(splashPrefab, place, turnAbout(axis::up, looks().range(0.0f, wholeTurn)));
    if (!drops) return;
    drops->setLocalScale(drops->localScale() * looks().range(0.9f, 1.1f) * splashScale);
    const Colour* colour = waterColour();
    if (colour)
        for (MeshRenderer* one : drops->getAllInChildren<MeshRenderer>())
            one->properties.set("_BloodColor", *colour);
    auto* particles = drops->getInChildren<ParticleSystem>();
    if (!particles) return;
    const WaterArea* surface = WaterArea::waterKillPlane.get();
    const bool isOwn = !surface || (dontUseGlobalWaterPlane && !surface->forceUseKillPlane);
    particles->collisionPlanes = {isOwn ? &water : &surface->object()};
    if (colour) particles->properties.set("_Color", *colour);
}

void RippleSpawner::ring(Vec3 place, float stillness) {
    constexpr float above = 0.05f, slowest = 4, quickest = 1.5f;  // units; seconds
    if (!ripplePrefab) return;
    auto* ripple = spawnPart<Ripple>(ripplePrefab, place + axis::up * above);
    // At rest a ring takes 4 seconds; at 0.1 units a step with a maxSpeed of 0.25 stillness is 0.6
    // and it takes 2.4. Beyond maxSpeed stillness is negative, and the lower bound of 1.5 keeps
    // the time positive.
    if (ripple && alterRippleSpeed) ripple->expandTime = std::max(stillness * slowest, quickest);
}

// --- Ripple

void Ripple::onStart() {
    need(*this, meshRenderer);
    object().setLocalRotation(fromEuler({90, looks().range(0.0f, wholeTurn), 0}));
    startScale = object().localScale();
    const float size = looks().range(0.8f, 1.2f) * mainScale;
    fullScale = {size, size, 1};
}

void Ripple::onFrame() {
    constexpr float visible = 0.75f;
    static const ValueName cutoff = "_Cutoff", colourName = "_Color";
    tween += Clock::frameTime() / expandTime;
    if (tween > 1) {
        tween = 1;
        object().destroy();
    }
    const float spread = expandTween(tween);
    object().setLocalScale(blend(startScale, fullScale, spread));
    // At a spread of 0 the cutoff is 0.25, at half 0.625 and at 1 it is 1, so the ring thins out
    // as it grows.
    meshRenderer->properties.set(cutoff, 1 - visible * (1 - spread));
    if (const Colour* colour = waterColour()) meshRenderer->properties.set(colourName, *colour);
}

// --- RippleGenerator

void RippleGenerator::onStart() {
    if (object().parent()) body = object().parent()->getInParents<Body>();
}

void RippleGenerator::onFrame() {
    constexpr float still = 0.1f, slowly = 0.5f;  // units a second; seconds
    timer += Clock::frameTime();
    const bool moves = body && glm::length(flat(body->velocity())) > still;
    const float interval = moves ? timeBetweenRipples : slowly;
    if (timer < interval) return;
    timer -= interval;
    spawn(singleRipplePrefab, object().position(),
          turnAbout(axis::up, looks().range(0.0f, wholeTurn)));
}

// --- SingleRipple

void SingleRipple::onStart() {
    need(*this, surface);
    surface->properties.set("_Cutoff", 1);
}

void SingleRipple::onFrame() {
    constexpr float appearing = 0.1f, least = 0.05f;
    // At first offset and fadeIn add up to about 1, which hides the ring; fadeIn is used up in 0.1
    // seconds, then offset alone climbs to 1. As it starts at 0.05, a lifetime of 1 lasts 0.95
    // seconds.
    offset += Clock::frameTime() / lifetime;
    fadeIn = std::max(fadeIn - Clock::frameTime() / appearing, 0.0f);
    surface->properties.set("_Cutoff", std::max(offset + fadeIn, least));
    if (offset >= 1) object().destroy();
}
