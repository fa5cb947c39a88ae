/*
 * Plays out what follows a bomb's landing. The canister shakes harder or softer by a curve, spawns
 * the cloud when its time is up and then fades. The cloud's trigger callbacks keep a list of who
 * is inside, and its step poisons from that list until a tick returns true or its time runs short.
 */
#include "game/enemies/shooters/plague_bomb.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/core/sound_engine.h"

COMPONENT(PlagueCannister, Component,
          FIELDS(can, maxTime, shakeCurve, explosionTemplate, shakePower) CALLS(startExplode))
COMPONENT(PlagueExplosion, Explosion, FIELDS(vignetteShift, active))

void PlagueCannister::onStart() {
    need(*this, can);
    object().setRotation(noTurn);  // however it has landed
    for (MeshRenderer* mesh : object().getAllInChildren<MeshRenderer>()) mRend.push_back(mesh);
}

void PlagueCannister::startExplode() {
    pSys = object().getInChildren<ParticleSystem>();
    if (pSys) pSys->play();
}

void PlagueCannister::showDecay(float amount) {
    static const ValueName decay = "_Decay";
    for (MeshRenderer& mesh : living(mRend)) mesh.properties.set(decay, amount);
}

void PlagueCannister::onFrame() {
    constexpr float vanishing = 2, pulses = 3, brightness = 0.5f, fullTurn = 6.2831853f;
    // Once it has burst, deadTimer falls from 1 at 2 a second, so it fades for half a second while
    // the decay value climbs from 1 to 2. The return keeps it from spawning a second cloud.
    if (deadTimer > 0) {
        const bool isGone = countDown(deadTimer, vanishing * Clock::frameTime());
        showDecay(2 - deadTimer);
        if (isGone) object().destroy();
        return;
    }
    timer += Clock::frameTime() / maxTime;
    const float shake = shakeCurve(timer);
    const auto some = [] { return chance().range(-1.0f, 1.0f); };
    can->setLocalRotation(fromEuler(Vec3(some(), some(), some()) * shake * shakePower));
    if (timer >= 1) {
        spawn(explosionTemplate, object().position());
        deadTimer = 1;
    }
    showDecay(shake * std::sin(timer * fullTurn * pulses) * brightness);
}

// --- PlagueExplosion

void PlagueExplosion::onTriggerEnter(Collider& other) {
    Damageable* who = other.object().tag == "Player" ? Damageable::of(&other) : nullptr;
    if (!who) return;
    for (Breathing& one : dmgList)
        if (one.who == who) {
            // A player may have several colliders; the further ones only raise his count, without
            // a second entry or sound.
            ++one.colliders;
            return;
        }
    dmgList.push_back({who, 1});
    SoundEngine::Event("PoisonEnter", &object());
}

void PlagueExplosion::onTriggerExit(Collider& other) {
    const Damageable* who = Damageable::of(&other);
    // The count drops inside the test, so he leaves the list only with his last collider: two in
    // and one out still breathes.
    const auto left = std::erase_if(
        dmgList, [who](Breathing& one) { return one.who == who && --one.colliders == 0; });
    if (who && left > 0) SoundEngine::Event("PoisonExit", &object());
}

void PlagueExplosion::onStep() {
    constexpr float thinAtLast = 1.5f, breath = 2;  // seconds
    if (!active) return;
    // With maxTime 6 the cloud stops poisoning once its timer passes 4.5.
    if (timer > maxTime - thinAtLast) active = false;
    for (const Breathing& one : dmgList)
        if (one.who && one.who->ApplyPoisonTick(breath, vignetteShift)) active = false;
}

void PlagueExplosion::onDestroy() {
    if (dmgList.empty()) return;
    // Ends the sound for those still listed when the cloud goes.
    SoundEngine::Event("PoisonExit", &object());
    SoundEngine::SetFloat("PoisonAmount", 0);
}
