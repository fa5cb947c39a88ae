/*
 * Holds health, the damage types that are ignored and the poison that builds up. ReceiveDamage
 * here only registers a hit, with timer, sound and poise, and leaves health alone; that changes
 * through applyHealthChange. Hits are refused until onStart has run. ApplyPoisonTick fills the
 * poison and marks the step, and updatePoison, called from onStep, drains it in steps without a
 * mark.
 */
#include "game/actors/damageable.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/actors/poise_control.h"
#include "game/core/sound_engine.h"

COMPONENT(Damageable, Component,
          FIELDS(currentHealth, maxHealth, homingTarget, soundTakeDamageId, soundHitType,
                 soundDeathType, refuelArrowCharge, sparkOnHit, ignoreDamage,
                 useLargeExplosionRadius, playerDamageOnly, playDefaultEnemyKillSound,
                 canPotentiallyDodge, hookshotTarget, spawnSlashEffects))

Damageable* Damageable::of(const Collider* collider) {
    return collider ? collider->object().get<Damageable>() : nullptr;
}

void Damageable::onStart() {
    currentHealth = maxHealth;
    poiseControl = object().get<PoiseControl>();
    finishedStartup = true;
}

bool Damageable::CanHit(Vec3, DamageType type) { return CanGetHitByDamageType(type); }

bool Damageable::CanGetHitByDamageType(DamageType type) const {
    return std::find(ignoreDamage.begin(), ignoreDamage.end(), type) == ignoreDamage.end();
}

bool Damageable::ReceiveDamage(const Hit& hit) {
    constexpr float justGotHitTime = 0.2f;
    if (!finishedStartup) return false;
    justGotHitTimer = justGotHitTime;
    if (!soundTakeDamageId.empty()) SoundEngine::Event(soundTakeDamageId, &object());
    if (poiseControl) poiseControl->ReceivePoiseDamage(hit.poise);
    return true;
}

void Damageable::applyHealthChange(float value) {
    // Stays between 0 and maxHealth: with 3 of 5 left, +4 gives 5 and -4 gives 0.
    currentHealth = std::min(std::max(currentHealth + value, 0.0f), maxHealth);
}

void Damageable::HealToFull() {
    // Healing does not bring back the dead.
    if (!IsAlive()) return;
    logInfo("Current: ", currentHealth, " max: ", maxHealth);
    applyHealthChange(maxHealth - currentHealth);
}

SceneObject* Damageable::GetCorpseTransform() const {
    const Body* body = corpseTransform ? corpseTransform->getInChildren<Body>() : nullptr;
    return body ? &body->object() : nullptr;
}

void Damageable::onStep() {
    if (justGotHitTimer > 0) justGotHitTimer -= Clock::stepTime;
    updatePoison();
}

bool Damageable::ApplyPoisonTick(float maxTime, Colour vignetteShift) {
    poisonVignetteShift = vignetteShift;
    poisonFrame = true;
    // With a maxTime of 2, each second of standing in poison adds 0.5, so it strikes after two.
    poisonStack += Clock::stepTime / maxTime;
    SoundEngine::SetFloat("PoisonAmount", poisonStack);
    if (poisonStack < 1) return false;
    poisonStack = 0;
    const Vec3 here = object().position();
    // Goes through the virtual call, so a derived class decides what the strike does. Damage stays
    // at the default 1, without loss of poise or push.
    ReceiveDamage({.poise = 0, .from = here, .type = DamageType::Poison, .force = 0});
    return true;
}

void Damageable::updatePoison() {
    constexpr float decayPerSecond = 0.5f;
    // The mark lasts for one step, in which nothing drains. Later steps take off 0.5 a second: a
    // stack of 0.8 is gone after 1.6 seconds.
    if (poisonFrame)
        poisonFrame = false;
    else if (poisonStack > 0)
        poisonStack = std::max(0.0f, poisonStack - decayPerSecond * Clock::stepTime);
}
