/*
 * Runs the burn on a victim. SetOnFire finds the burn or spawns it, Init restarts its clocks, and
 * onStep then deals a blow at every tickTime until stop turns flames into smoke for the last
 * second.
 */
#include "game/actors/burn_debuff.h"

#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/core/sound_engine.h"
#include "game/weapons/inventory.h"

COMPONENT(BurnDebuff, Component,
          FIELDS(damage, tickTime, totalTime, particles, smokeParticles, ignoreRotation))

void BurnDebuff::SetOnFire(Damageable& victim, SceneObject* flames) {
    auto* burn = victim.object().getInChildren<BurnDebuff>();
    // Whether the victim feels elements matters only for a new fire; one that already hangs on him
    // is lit again regardless.
    if (!burn && flames && victim.FeelsElements())
        burn = spawn(flames, &victim.object())->get<BurnDebuff>();
    if (burn) burn->Init(victim);
}

void BurnDebuff::Init(Damageable& damageable) {
    logInfo("BURN: Init burn debuff: ", damageable.object().name);
    dmg = &damageable;
    timer = tickTime;
    lifeTimer = 0;
    if (particles) particles->play();
    if (smokeParticles) smokeParticles->stop();
    stopped = false;
    SoundEngine::Event("Burn", &object());
}

void BurnDebuff::onStep() {
    constexpr float smokeTime = 1;
    if (!dmg && !doOverride) {
        // Once this runs out, the clocks below go on without a target, and tick then does nothing.
        doOverride = countDown(failSafe, Clock::stepTime);
        return;
    }
    if (lifeTimer >= totalTime) return;
    lifeTimer += Clock::stepTime;
    // Checked before the tick: with totalTime 5 and tickTime 1.5, blows fall at 1.5 and 3 seconds,
    // and the one due at 4.5 never comes.
    if (lifeTimer >= totalTime - smokeTime) return stop();
    timer -= Clock::stepTime;
    if (timer > 0) return;
    // Added, not set, so that the overshoot of a step doesn't delay later blows.
    timer += tickTime;
    tick();
}

void BurnDebuff::tick() {
    if (!dmg) return;
    const Vec3 here = object().position();
    SoundEngine::Event("BurnDamage", &object());
    dmg->ReceiveDamage({.damage = damage * Inventory::GetMagicDamageModifier(),
                        .poise = 0,
                        .from = here,
                        .type = Damageable::DamageType::FireDot,
                        .force = 0});
}

void BurnDebuff::EndBurn() {
    constexpr float timeLeft = 2.5f;
    lifeTimer = totalTime - timeLeft;
}

void BurnDebuff::stop() {
    // onStep comes here in each step of the last second, and onDestroy once more; smoke and sound
    // must start only once.
    if (std::exchange(stopped, true)) return;
    if (particles) particles->stop();
    if (smokeParticles) smokeParticles->play();
    logInfo("BURN: START SMOKE");
    SoundEngine::Event("BurnEnd", &object());
}

void BurnDebuff::onLateFrame() {
    if (!ignoreRotation) object().setRotation(noTurn);
}
