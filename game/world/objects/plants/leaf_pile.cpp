/*
 * Keeps a list of the bodies inside the trigger and goes through it in each step. Those faster
 * than 3 press into the leaf material and may throw up leaves with a sound, the more likely the
 * faster they are. A slashing player throws leaves in each step, and a dashing one has a sound
 * with its own short pause.
 */
#include "game/world/objects/plants/leaf_pile.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"

COMPONENT(LeafPile, Component,
          FIELDS(angleDisperse, shakePower, shakeChance, minTimeBetweenLeafSounds))

void LeafPile::onStart() {
    need(*this, particles);
    if (auto* mesh = object().getInChildren<MeshRenderer>()) leafMaterial = mesh->materials[0];
}

void LeafPile::onTriggerEnter(Collider& other) {
    if (Body* body = other.body()) bodyList.push_back(body);
}

void LeafPile::onTriggerExit(Collider& other) {
    // A body is listed once for each collider that enters, and each exit strikes out one entry, so
    // it stays until the last has left.
    const auto found = std::find(bodyList.begin(), bodyList.end(), Ref<Body>(other.body()));
    if (found != bodyList.end()) bodyList.erase(found);
}

void LeafPile::onStep() {
    constexpr float slowest = 3;
    countDown(leafTimer, Clock::stepTime);
    countDown(rollCooldown, Clock::stepTime);
    // Refs that have become null must go before the loop below reads through them.
    std::erase_if(bodyList, [](const Ref<Body>& one) { return !one; });
    bool hasPlayer = false;
    for (const Ref<Body>& body : bodyList) {
        if (glm::length(body->velocity()) <= slowest) continue;
        const bool isPlayer = body->object().tag == "Player";
        hasPlayer |= isPlayer;
        // The material holds one source point, so the last writer wins. The fast player always
        // writes, and bodies after him in the list no longer do.
        if (isPlayer || !hasPlayer) deform(*body);
        stir(*body, isPlayer);
    }
}

void LeafPile::stir(const Body& body, bool isPlayer) {
    constexpr float slowest = 3, fastest = 13, mostChances = 1.5f;
    if (isPlayer && PlayerGlobal::instance) {
        if (PlayerGlobal::instance->IsSlashing()) {
            throwLeaf(body, 1.5f * angleDisperse, 7, 9);
            emitSound(true);
        }
        if (PlayerGlobal::instance->IsDashing()) emitSoundRoll();
    }
    const float haste = clamp01((glm::length(body.velocity()) - slowest) / (fastest - slowest));
    // At a speed of 8 haste is 0.5, which gives one chance in three per step; from 13 on it is two
    // in three.
    if (chance().range(0.0f, mostChances) >= haste) return;
    throwLeaf(body, angleDisperse, 4, 6);
    emitSound(false);
}

void LeafPile::throwLeaf(const Body& body, float widest, float slowest, float fastest) {
    const Quat aside = turnAbout(axis::up, chance().range(-widest, widest));
    // The body must be moving, or its velocity has no direction; onStep passes on only those
    // faster than 3. For level movement the leaves fly up at 45 degrees.
    const Vec3 way = unit(aside * unit(body.velocity())) + axis::up;
    particles->emitAt(body.object().position() + way, way * chance().range(slowest, fastest));
}

void LeafPile::deform(const Body& body) {
    constexpr float follow = 4;  // share of the way a second
    const auto push = [this] { return chance().range(-shakePower, shakePower); };
    // Drifts towards a new random push in each step instead of jumping to it.
    shake = blend(shake, Vec2(push(), push()), follow * Clock::stepTime);
    leafMaterial.set("_SourcePoint", body.object().position());
    if (chance().chance(shakeChance)) leafMaterial.set("_Shake", shake);
}

void LeafPile::emitSound(bool forced) {
    // Forced sounds neither wait for the timer nor restart it.
    if (!forced && leafTimer > 0) return;
    SoundEngine::Event("LeafStep", &object());
    if (!forced) leafTimer = minTimeBetweenLeafSounds;
}

void LeafPile::emitSoundRoll() {
    constexpr float pause = 0.05f;
    if (rollCooldown > 0) return;
    SoundEngine::Event("LeafStep", &object());
    rollCooldown = pause;
}
