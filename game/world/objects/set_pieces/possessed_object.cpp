/*
 * Makes an object shake and then fly at the player. An open lock or a call to BecomePossessed
 * starts it, tremble counts up to maxShakeTime, and hurl throws; collisions hurt as long as
 * damaging is set, which onStep clears when the body slows to 5 or less.
 */
#include "game/world/objects/set_pieces/possessed_object.h"

#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/world/signals/base_lock.h"

COMPONENT(PossessedObject, Component,
          FIELDS(shakeRoot, maxShakeTime, shakePower, throwSpeed) CALLS(BecomePossessed))

void PossessedObject::onStart() {
    need(*this, body, shakeRoot);
    theLock = object().get<BaseLock>();
}

void PossessedObject::BecomePossessed() {
    // With a lock this stays set until the lock closes, so one opening gives one throw.
    if (std::exchange(didPossessionLock, true)) return;
    possesed = true;
    timer = 0;
}

void PossessedObject::onStep() {
    constexpr float harmless = 5;
    if (thrownTimer > 0) {
        countDown(thrownTimer, Clock::stepTime);
        // Holds the speed for 0.2 seconds against gravity and bumps, along the line fixed at the
        // throw.
        body->setVelocity(throwVector * throwSpeed);
    }
    if (possesed)
        tremble();
    else if (!theLock || theLock->IsLocked())
        didPossessionLock = false;
    else
        BecomePossessed();
    if (length(body->velocity()) <= harmless) damaging = false;
}

void PossessedObject::tremble() {
    const auto offset = [this] { return chance().range(-shakePower, shakePower); };
    timer += Clock::stepTime;
    const bool isOver = timer >= maxShakeTime;
    // The last step takes the tilt off before the throw.
    shakeRoot->setLocalRotation(isOver ? noTurn : fromEuler({offset(), offset(), offset()}));
    if (isOver) hurl();
}

void PossessedObject::hurl() {
    constexpr float heldTime = 0.2f;
    possesed = false;
    if (!PlayerGlobal::instance) return;
    dmgPlayer = false;
    damaging = true;
    thrownTimer = heldTime;
    throwVector = unit(PlayerGlobal::instance->object().position() - object().position());
    body->setVelocity(throwVector * throwSpeed);
}

void PossessedObject::onCollisionEnter(const Collision& collision) {
    constexpr float poiseDamage = 5;
    Damageable* struck = damaging ? Damageable::of(&collision.other) : nullptr;
    if (!struck) return;
    // The player is hurt once a throw, others at each collision while damaging lasts.
    if (struck->object().tag == "Player" && std::exchange(dmgPlayer, true)) return;
    struck->ReceiveDamage(
        {.poise = poiseDamage, .from = object().position(), .at = collision.contacts[0].point});
}
