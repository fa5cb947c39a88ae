/*
 * Gives damageable things other ways to take a hit: one dies into a cloud of dust, parts of a body
 * hand their hits on to a target, and a bump is only thrown back. The dust runs on two timers, one
 * after the other, started by Die and watched in onFrame. Parts ask their target whether they can
 * be hurt, then forward a copy of the hit.
 */
#include "game/actors/damageable_variants.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/collision.h"
#include "engine/render/particle_system.h"
#include "game/actors/movement/character_knock_back.h"

COMPONENT(DamageSingle, DamageableCharacter)
COMPONENT(DamageableStiltman, DamageableCharacter)
COMPONENT(DamageableDust, DamageableCharacter, FIELDS(dustGenerator))
COMPONENT(DamageDiversion, Damageable, FIELDS(target))
COMPONENT(DamageableLimb, DamageDiversion, FIELDS(impactEffectPrefab))
COMPONENT(DamageableBump, Damageable, FIELDS(bumpPower, bumpTime))

void DamageableDust::onStart() {
    DamageableCharacter::onStart();
    need(*this, dustGenerator);
    anim = object().getInChildren<Animator>();
}

void DamageableDust::Die() {
    constexpr float untilDust = 0.05f;
    DamageableCharacter::Die();
    deadTimer = untilDust;
    dustGenerator->object().setOn(true);
    for (Collider* collider : object().getAll<Collider>()) collider->setEnabled(false);
    if (anim) anim->setEnabled(false);
}

void DamageableDust::onFrame() {
    constexpr float untilGone = 2;
    DamageableCharacter::onFrame();
    // Asked before deadTimer, so the two seconds set further down start counting only in the next
    // frame. Both timers rest at 0 until Die starts the first.
    if (countDown(deadTimerFinal, Clock::frameTime())) object().destroy();
    if (!countDown(deadTimer, Clock::frameTime())) return;
    for (Drawable& drawable : living(mesh)) drawable.setEnabled(false);
    deadTimerFinal = untilGone;
}

// --- Parts of somebody

void DamageDiversion::onStart() {
    Damageable::onStart();
    need(*this, target);
    playDefaultEnemyKillSound = false;
}

bool DamageDiversion::ReceiveDamage(const Hit& hit) {
    // IsInvul is also true without a target, so below this line there is one.
    if (IsInvul()) return false;
    logInfo("Hit");
    Hit passedOn = hit;
    // The target feels the same push from any hit: an explosion's force of 2 arrives as 1, while
    // damage and poise stay.
    passedOn.force = 1;
    target->ReceiveDamage(passedOn);
    return true;
}

void DamageDiversion::onTriggerEnter(Collider& other) {
    if (other.object().tag == "Player") target->HandleCollision(other, *this);
}

void DamageDiversion::onTriggerExit(Collider& other) {
    if (other.object().tag == "Player") target->HandleTriggerExit(other, *this);
}

void DamageDiversion::onCollisionEnter(const Collision& collision) {
    logInfo("Collision: ", collision.object().tag);
}

void DamageableLimb::onStart() {
    DamageDiversion::onStart();
    sparkOnHit = false;
}

bool DamageableLimb::ReceiveDamage(const Hit& hit) {
    // The answer is dropped: the effect shows and the hit counts even when the target refuses it.
    DamageDiversion::ReceiveDamage(hit);
    logInfo("HIT LIMB");
    if (impactEffectPrefab)
        spawn(impactEffectPrefab, hit.at, lookAlong(hit.at - hit.from))->setLocalScale(Vec3(1));
    return true;
}

// --- Only pushed

void DamageableBump::onStart() {
    Damageable::onStart();
    knockBack = object().get<CharacterKnockBack>();
}

bool DamageableBump::ReceiveDamage(const Hit& hit) {
    const Vec3 away = unit(object().position() - hit.from);
    if (knockBack) knockBack->ApplyExternalVelocity(away * bumpPower, bumpTime);
    return true;
}
